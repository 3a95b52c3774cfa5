import { Pressable, StyleSheet, View } from 'react-native';
import { usePriceFormat } from '@/cards/purchase/usePriceFormat';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { SelectMark } from '@/shared/ui/controls/SelectMark';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { getFontScale } from '@/shared/ui/theme/fontScale';
import { chosenColor } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { PlanOption } from './presentment/plans';
import { formatTenurePeriod } from './tenure';

interface PlanCardsProps {
  readonly plans: readonly PlanOption[];
  readonly selectedIndex: number;
  readonly onSelect: (index: number) => void;
}

/** A figure's width, drawn as small as a price may get, and what is around it. */
const PRICE = { figure: 8, margins: 20, leastWidth: 84 };

export function PlanCards({ plans, selectedIndex, onSelect }: PlanCardsProps) {
  const { spacing } = useTheme();
  const formatPrice = usePriceFormat();
  const figures = Math.max(...plans.map(({ charge }) => formatPrice(charge.amount, charge.currency).length));
  // No price is cut: plans that don't fit beside the others begin a new row.
  const minWidth = Math.max(PRICE.leastWidth, figures * PRICE.figure + PRICE.margins) * getFontScale();
  return (
    <View accessibilityRole="radiogroup" style={[styles.row, { columnGap: spacing.sm, rowGap: spacing.lg }]}>
      {plans.map((plan, index) => (
        <PlanCard
          key={plan.pricing.sku ?? index}
          plan={plan}
          minWidth={minWidth}
          isSelected={index === selectedIndex}
          onPress={() => onSelect(index)}
        />
      ))}
    </View>
  );
}

interface PlanCardProps {
  readonly plan: PlanOption;
  readonly minWidth: number;
  readonly isSelected: boolean;
  readonly onPress: () => void;
}

/** What stands beside the price: its share for a year, or how long it lasts. */
function usePeriod({ pricing, perYearPrice, charge }: PlanOption): string {
  const { t } = useTranslation();
  const formatPrice = usePriceFormat();
  if (perYearPrice === undefined) return formatTenurePeriod(pricing.tenure, t);
  return t('cardLibrary.membership.perYearBreakdown', { price: formatPrice(perYearPrice, charge.currency) });
}

function PlanCard({ plan, minWidth, isSelected, onPress }: PlanCardProps) {
  const { t } = useTranslation();
  const { colors, spacing, borderRadius, borderWidth } = useTheme();
  const formatPrice = usePriceFormat();
  const { charge, pricing, savingsPercent } = plan;
  const title = pricing.title || t('cardLibrary.membership.newMember');
  const price = formatPrice(charge.amount, charge.currency);
  const usual = charge.originalAmount && formatPrice(charge.originalAmount, charge.currency);
  const period = usePeriod(plan);
  const savings = savingsPercent && t('common.savingsPercent', { percent: savingsPercent });
  const box = {
    minWidth,
    paddingHorizontal: spacing.sm,
    paddingTop: spacing.lg,
    paddingBottom: spacing.md,
    gap: spacing.xxs,
    borderRadius: borderRadius.lg,
    borderWidth: borderWidth.md,
    borderColor: isSelected ? chosenColor(colors) : colors.border.primary,
    backgroundColor: colors.background.elevated,
  };
  return (
    <Pressable
      accessibilityRole="radio"
      aria-checked={isSelected}
      accessibilityLabel={listTexts(title, price, period, savings)}
      onPress={onPress}
      style={[styles.card, box]}
    >
      {savings ? (
        <OrvikBadge size="sm" color="success" content={savings} style={[styles.savings, { right: spacing.sm }]} />
      ) : null}
      <OrvikText size="caption1" weight="bold" color="secondary" numberOfLines={2}>
        {title}
      </OrvikText>
      <OrvikText size="title2" weight="bold" numberOfLines={1} adjustsFontSizeToFit minimumFontScale={0.6}>
        {price}
      </OrvikText>
      <OrvikText size="caption1" color="secondary" numberOfLines={2}>
        {period}
      </OrvikText>
      {usual ? (
        <OrvikText size="caption1" color="secondary" numberOfLines={1} style={styles.usual}>
          {usual}
        </OrvikText>
      ) : null}
      {isSelected ? (
        <View style={[styles.mark, { right: spacing.sm }]}>
          <SelectMark type="circleCheck" color="primary" isSelected animateOnMount />
        </View>
      ) : null}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap' },
  card: { flexGrow: 1, flexBasis: 0 },
  savings: { position: 'absolute', top: -12 },
  mark: { position: 'absolute', bottom: -10 },
  usual: { textDecorationLine: 'line-through' },
});
