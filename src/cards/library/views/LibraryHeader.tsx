import { useMemo } from 'react';
import { isOfferedIn, useCatalogue } from '@/cards/search/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatNumber } from '@/core/money/money';
import { useRegions } from '@/settings/installation/hooks/useRegions';
import { Header } from '@/shared/ui/headers/Header';

interface LibraryHeaderProps {
  /** Absent where the tab bar leads away. */
  readonly onBack?: () => void;
}

/** How much there is to choose from in the person's regions, also by a search only. */
function useOfferedCount(): number {
  const catalogue = useCatalogue();
  const regions = useRegions();
  return useMemo(() => catalogue?.filter((entry) => isOfferedIn(entry, regions)).length ?? 0, [catalogue, regions]);
}

export function LibraryHeader({ onBack }: LibraryHeaderProps) {
  const { t } = useTranslation();
  const total = useOfferedCount();
  return (
    <Header
      kind={onBack ? 'deeper' : 'tab'}
      title={t('card.add')}
      badge={total ? formatNumber(total) : null}
      badgeName={t('card.list.count', { count: total })}
      onLeave={onBack}
    />
  );
}
