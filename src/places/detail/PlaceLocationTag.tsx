/** A small box beside a place's name: how far it is, or what stands in brackets after the name. */
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { extractTag } from '../placeFacts';
import { formatDistance } from '../travelTexts';

interface PlaceLocationTagProps {
  readonly placeName: string | null | undefined;
  /** Metres. */
  readonly distance?: number;
  readonly showDistance?: boolean;
}

export function PlaceLocationTag({ placeName, distance, showDistance = false }: PlaceLocationTagProps) {
  const { t } = useTranslation();
  const text = showDistance && distance !== undefined ? formatDistance(distance, t) : extractTag(placeName).tag;
  return text ? <OrvikBadge size="xs" variant="outline" color="brand" content={text} /> : null;
}
