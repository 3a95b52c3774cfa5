/** What a place is called, with its floor, its state and its tag, for a row or at the head of all that is told of it. */
import { StyleSheet, View } from 'react-native';
import { formatUnitLevel } from '@/core/addresses/addresses';
import type { Place } from '@/data/records/places/place';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { extractTag, getPlaceCountry } from './placeFacts';

const NO_BREAK_SPACE = '\u00a0';

/** Floor and unit belong together, also where a line ends. */
function getUnitText(place: Place): string {
  const { level, unit } = place.addressList[0] ?? {};
  const text = formatUnitLevel(level ?? '', unit ?? '', getPlaceCountry(place)) ?? '';
  return text.replaceAll(' ', NO_BREAK_SPACE);
}

const LOOKS = {
  row: {
    title: { size: 'body2', weight: 'bold', numberOfLines: 2 },
    unit: 'caption1',
    status: { size: 'caption2', numberOfLines: 1 },
  },
  head: {
    title: {
      size: 'heading1',
      numberOfLines: 3,
      adjustsFontSizeToFit: true,
      minimumFontScale: 0.75,
      accessibilityRole: 'header',
    },
    unit: 'caption2',
    status: { size: 'body1', numberOfLines: 2 },
  },
} as const;

interface PlaceHeadingProps {
  readonly place: Place;
  readonly statusText?: string;
  /** Where it is, for a row. */
  readonly whereabouts?: string;
  readonly isHead?: boolean;
}

export function PlaceHeading({ place, statusText, whereabouts, isHead = false }: PlaceHeadingProps) {
  const { spacing } = useTheme();
  const { title, tag } = extractTag(place.name);
  const unit = whereabouts ? '' : getUnitText(place);
  const look = LOOKS[isHead ? 'head' : 'row'];
  return (
    <View style={[styles.fill, { gap: spacing.xxs }]}>
      <OrvikText {...look.title} ellipsizeMode="middle">
        {title}
        {unit ? (
          <OrvikText nested size={look.unit} weight="normal" color="secondary">
            {`  ${unit}`}
          </OrvikText>
        ) : null}
      </OrvikText>
      {whereabouts ? (
        <OrvikText {...look.status} numberOfLines={2} color="secondary">
          {whereabouts}
        </OrvikText>
      ) : null}
      {statusText || tag ? (
        <View style={[styles.line, { gap: spacing.sm }]}>
          {statusText ? (
            <OrvikText {...look.status} color="secondary" style={styles.shrinking}>
              {statusText}
            </OrvikText>
          ) : null}
          {tag ? <OrvikBadge size="xs" variant="outline" color="brand" content={tag} /> : null}
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center' },
  shrinking: { flexShrink: 1 },
});
