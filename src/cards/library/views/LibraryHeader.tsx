import { useTranslation } from '@/core/i18n/useTranslation';
import { formatNumber } from '@/core/money/money';
import { Header } from '@/shared/ui/headers/Header';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface LibraryHeaderProps {
  /** How much there is to choose from, once that is known. */
  readonly total: number | undefined;
  /** Absent where the tab bar leads away. */
  readonly onBack?: () => void;
}

export function LibraryHeader({ total, onBack }: LibraryHeaderProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  return (
    <Header
      contentStyle={{ paddingHorizontal: spacing.lg }}
      leftButton={
        onBack ? { icon: { name: 'arrow_back_ios_new', type: 'material', color: 'secondary' }, onPress: onBack } : null
      }
      title={
        <OrvikText accessibilityRole="header" size="caption2" color="secondary">
          {total ? t('discover.cardsAvailable', { total: formatNumber(total) }) : ''}
        </OrvikText>
      }
    />
  );
}
