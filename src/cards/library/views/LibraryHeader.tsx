import { useMemo } from 'react';
import { isOfferedIn, useCatalogue } from '@/cards/search/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatNumber } from '@/core/money/money';
import { Header } from '@/shared/ui/headers/Header';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface LibraryHeaderProps {
  readonly regions: readonly string[];
  /** Absent where the tab bar leads away. */
  readonly onBack?: () => void;
}

/** Tells how much there is to choose from. */
export function LibraryHeader({ regions, onBack }: LibraryHeaderProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const catalogue = useCatalogue();
  const total = useMemo(() => catalogue?.filter((entry) => isOfferedIn(entry, regions)).length, [catalogue, regions]);
  return (
    <Header
      contentStyle={{ paddingHorizontal: spacing.lg }}
      leftButton={
        onBack ? { icon: { name: 'arrow_back_ios_new', type: 'material', color: 'secondary' }, onPress: onBack } : null
      }
      title={
        <OrvikText size="caption2" color="secondary">
          {total ? t('discover.cardsAvailable', { total: formatNumber(total) }) : ''}
        </OrvikText>
      }
    />
  );
}
