/** What the bag costs, what is still in the way, and the button to order it. */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { listTexts, type Translate } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatCurrencyDisplay } from '@/core/money/money';
import { getText } from '@/core/util/objects';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Announced, AnnouncedText } from '@/shared/ui/primitives/Announced';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { BOTTOM_INSET_FALLBACK, getBottomInsetPadding } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Bag } from '../../bag';
import { LATENESS_TEXTS } from '../../fulfillment/summary';
import { type CheckoutPeriod, checkoutPeriodOf, type Obstacle } from '../../policy/obstacles';
import { translateFeeLabel } from '../texts';
import { COUNTDOWN_FROM_MS, describePeriod } from './checkoutPeriod';

const SECOND = 1000;
const NOTHING = {};

interface SummaryFooterProps {
  readonly bag: Bag;
  readonly obstacle?: Obstacle;
  /** Leads to a payment that the person has left open. Until that has ended nothing is ordered. */
  readonly onSeePayment?: () => unknown;
  readonly isBusy: boolean;
  /** Leads to the ways to get the order, as long as none is chosen. */
  readonly onChooseWay: () => unknown;
  readonly onCheckout: () => unknown;
}

/** Draws the footer each second while it counts down. */
function useSeconds({ deadline }: CheckoutPeriod): void {
  const [, redraw] = useState({});
  const remaining = deadline ? deadline.getTime() - Date.now() : 0;
  const isCounting = remaining > 0 && remaining <= COUNTDOWN_FROM_MS;
  useEffect(() => {
    if (!isCounting) return;
    const timer = setInterval(() => redraw({}), SECOND);
    return () => clearInterval(timer);
  }, [isCounting]);
}

function describeObstacle(
  obstacle: Obstacle,
  formatPrice: (amount: number) => string,
  t: Translate,
): string | undefined {
  switch (obstacle.reason) {
    // The period speaks for itself, and so does the button that leads to the ways.
    case 'period':
    case 'fulfillment':
      return undefined;
    case 'quantity':
      return obstacle.min === undefined
        ? t('form.selectMax', { count: obstacle.max })
        : t('form.selectMin', { count: obstacle.min });
    case 'total':
      return obstacle.min === undefined
        ? t('bag.mostTotal', { amount: formatPrice(obstacle.max ?? 0) })
        : t('bag.leastTotal', { amount: formatPrice(obstacle.min) });
    default:
      return t(
        (
          {
            inactive: 'bag.hasChanged',
            stock: 'bag.insufficientStock',
            choices: 'bag.choicesMissing',
            ...LATENESS_TEXTS,
            mismatch: 'bag.wrongWay',
            nomatch: 'bag.fulfillmentNotAvailable',
          } as const
        )[obstacle.reason],
      );
  }
}

export function SummaryFooter({ bag, obstacle, onSeePayment, isBusy, onChooseWay, onCheckout }: SummaryFooterProps) {
  const { t, tFromData, locale } = useTranslation();
  const { colors, spacing, borderWidth } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const period = checkoutPeriodOf(bag);
  useSeconds(period);
  const formatPrice = (amount: number) => formatCurrencyDisplay(amount, bag.currency, locale);
  const sum = formatPrice(bag.totalPrice);
  const taxName = getText(bag.taxes[0], 'name') ?? getText(bag.taxes[0], 'title');
  const tax = {
    amount: formatPrice(bag.totalTax),
    label: taxName ? translateFeeLabel(tFromData, taxName) : t('bag.gst'),
  };
  const periodNote = describePeriod(period, t);
  const notes = [onSeePayment && t('bag.paymentOpen'), obstacle && describeObstacle(obstacle, formatPrice, t)].filter(
    (note) => typeof note === 'string',
  );
  return (
    <View
      style={{
        backgroundColor: colors.background.primary,
        borderTopWidth: borderWidth.xxs,
        borderColor: colors.border.secondary,
        paddingHorizontal: spacing.xl,
        paddingTop: spacing.md,
        paddingBottom: getBottomInsetPadding(bottom, spacing[BOTTOM_INSET_FALLBACK]),
        gap: spacing.sm,
      }}
    >
      <Announced onlyChanges words={listTexts(t('bag.total'), sum)} style={[styles.line, { columnGap: spacing.md }]}>
        <View style={[styles.line, { columnGap: spacing.sm }]}>
          <OrvikText weight="bold">{t('bag.total')}</OrvikText>
          {bag.totalTax > 0 ? (
            <OrvikText size="caption1" color="secondary">
              {t(bag.taxIncluded ? 'bag.taxIncluded' : 'bag.taxAdded', tax)}
            </OrvikText>
          ) : null}
        </View>
        <OrvikText size="heading1" weight="bold" style={styles.sum}>
          {sum}
        </OrvikText>
      </Announced>
      {/* Nobody is told each second how many are left. */}
      {periodNote ? (
        <OrvikText size="caption1" color="secondary" style={styles.centred}>
          {periodNote}
        </OrvikText>
      ) : null}
      {notes.map((note) => (
        <AnnouncedText key={note} size="caption1" color="secondary" style={styles.centred}>
          {note}
        </AnnouncedText>
      ))}
      {onSeePayment ? (
        <OrvikButton size="lg" title={t('payment.open.see')} onPress={onSeePayment} />
      ) : obstacle?.reason === 'fulfillment' && !isBusy ? (
        <OrvikButton size="lg" title={t('bag.chooseHow')} onPress={onChooseWay} />
      ) : (
        <OrvikButton
          testID="bag-checkout-button"
          size="lg"
          title={t('bag.checkout')}
          disabled={obstacle !== undefined || bag.totalPrice < 0 || period.state !== 'active'}
          loading={isBusy ? NOTHING : null}
          onPress={onCheckout}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  // Large sums take a line of their own.
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline' },
  sum: { marginLeft: 'auto', fontVariant: ['tabular-nums'] },
  centred: { textAlign: 'center' },
});
