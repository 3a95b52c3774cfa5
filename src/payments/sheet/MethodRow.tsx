/** One way to pay, as people choose it. */
import { Pressable, StyleSheet, View } from 'react-native';
import { feel } from '@/core/events/feel';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatCurrencyDisplay } from '@/core/money/money';
import { formatDateTime } from '@/core/time/formatDateTime';
import { StepperControls } from '@/forms/inputs/stepper/StepperControls';
import { SelectMark } from '@/shared/ui/controls/SelectMark';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikLoading } from '@/shared/ui/primitives/OrvikLoading';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { PaymentMethod } from '../methods';
import { getPaymentMethodIcon, pictureOfMethod, scalePaymentIcon } from '../paymentIcons';
import { constraintsOf, isAdjustable, isPart } from '../selection/choice';
import { getDisplayLabel, getKnownName } from '../selection/displayLabel';

const ICON = scalePaymentIcon(30);

interface MethodRowProps {
  readonly method: PaymentMethod;
  /** What it pays; undefined when it isn't chosen. */
  readonly amount?: number;
  /** Another one pays as well, so people want to know how much this one does. */
  readonly isShared: boolean;
  /** It is chosen in place of the others, also where it could pay a part. */
  readonly isAlone?: boolean;
  readonly disabled: boolean;
  readonly isBusy: boolean;
  readonly onPress: () => void;
  /** What makes it pay so much more, or less; nothing where it can't. */
  readonly adjustBy: (delta: number) => (() => void) | undefined;
}

/** What there is on it, and until when. A voucher's worth stands beside its name. */
function useDetail(method: PaymentMethod, format: (amount: number) => string): string {
  const { t } = useTranslation();
  const { amount, endTime, type, singleUse, expiry } = method;
  const hasBalance = isPart(method) && type !== 'voucher' && amount > 0;
  const balance = hasBalance ? t('payment.selection.balance', { amount: format(amount) }) : '';
  const end = endTime ? t('payment.selection.until', { date: formatDateTime(endTime).format('lyx') }) : '';
  const once = singleUse ? t('payment.selection.singleUse') : '';
  const valid = expiry ? t('payment.management.validThru', { date: expiry }) : '';
  return [balance, once, end, valid].filter(Boolean).join(' · ');
}

export function MethodRow({
  method,
  amount,
  isShared,
  isAlone = false,
  disabled,
  isBusy,
  onPress,
  adjustBy,
}: MethodRowProps) {
  const { t, locale } = useTranslation();
  const { spacing, size, borderRadius, isNarrow } = useTheme();
  const isChosen = amount !== undefined;
  const { currency, currencySymbol: symbol, currencyPrecision: precision, requiresSetup } = method;
  const format = (value: number) => formatCurrencyDisplay(value, { code: currency, symbol, precision }, locale);
  const detail = useDetail(method, format);
  const name = requiresSetup ? t('payment.selection.addCard') : getKnownName(method);
  // Its sign says the brand.
  const shownName = method.type === 'card' && method.last4 ? getDisplayLabel(method, t) : name;
  const worth = method.type === 'voucher' ? method.amount : undefined;
  const paid = isChosen && isShared ? amount : worth;
  const share = paid === undefined ? undefined : format(paid);
  const isAdjusted = isChosen && !isAlone && isAdjustable(method);
  const { increment } = constraintsOf(method);
  const [payLess, payMore] = isAdjusted ? [adjustBy(-increment), adjustBy(increment)] : [];
  const isOneOfMany = !isAlone && isPart(method);
  return (
    <View style={[styles.row, styles.wrapping, { paddingRight: spacing.lg }, disabled && styles.faint]}>
      <Pressable
        accessibilityRole={requiresSetup ? 'button' : isOneOfMany ? 'checkbox' : 'radio'}
        accessibilityLabel={listTexts(name, detail, share)}
        aria-checked={requiresSetup ? undefined : isChosen}
        aria-busy={isBusy}
        disabled={disabled || isBusy}
        onPress={() => {
          feel('impactLight', 'payment_method_select');
          onPress();
        }}
        style={({ pressed }) => [
          styles.row,
          styles.choice,
          { gap: spacing.md, paddingLeft: spacing.lg, paddingVertical: spacing.sm, minHeight: size.m60 },
          pressed && styles.faint,
        ]}
      >
        {/* Beside its picture a narrow window would break a name within its words. */}
        <View style={[styles.fill, isNarrow ? { gap: spacing.xs } : [styles.row, { gap: spacing.md }]]}>
          <CachedImage
            source={pictureOfMethod(method)}
            placeholder={getPaymentMethodIcon(method.type)}
            cacheProfile="immutable"
            style={[ICON, { borderRadius: borderRadius.xxs }]}
          />
          <View style={[styles.row, styles.wrapping, !isNarrow && styles.fill, { columnGap: spacing.md }]}>
            <View style={styles.name}>
              <OrvikText weight={isChosen ? '600' : undefined} numberOfLines={3}>
                {shownName}
              </OrvikText>
              {detail ? (
                <OrvikText size="caption1" color="secondary">
                  {detail}
                </OrvikText>
              ) : null}
            </View>
            {share && !isAdjusted ? (
              <OrvikText weight="600" color={isChosen ? 'primary' : 'secondary'} style={styles.figures}>
                {share}
              </OrvikText>
            ) : null}
          </View>
        </View>
        {isAdjusted ? null : isBusy ? (
          <OrvikLoading size="xs" />
        ) : requiresSetup ? (
          <OrvikIcon name="add" type="material" size="heading1" color="secondary" />
        ) : (
          <SelectMark
            type={isOneOfMany ? 'circleCheck' : 'radio'}
            isSelected={isChosen}
            size="heading1"
            color="primary"
          />
        )}
      </Pressable>
      {isAdjusted ? (
        <StepperControls
          value={amount}
          currency={currency}
          symbol={symbol}
          precision={precision}
          locale={locale}
          name={name}
          textPosition="center"
          continuousPress
          style={styles.stepper}
          valueStyle={styles.adjusted}
          step={increment}
          onDecrement={() => payLess?.()}
          onIncrement={() => payMore?.()}
          decrementDisabled={!payLess}
          incrementDisabled={!payMore}
        />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  // On a narrow phone the stepper finds its place below the name.
  wrapping: { flexWrap: 'wrap' },
  choice: { flexGrow: 1, flexShrink: 1, flexBasis: 160 },
  stepper: { marginLeft: 'auto' },
  fill: { flex: 1 },
  // Wide enough for the last digits of a card; a sum that has no room beside them goes below.
  name: { flexGrow: 1, flexShrink: 1, flexBasis: 88 },
  faint: { opacity: 0.5 },
  // So that "less" stays under the finger from 10 down to 1.
  adjusted: { minWidth: 58, textAlign: 'center', fontVariant: ['tabular-nums'] },
  figures: { fontVariant: ['tabular-nums'] },
});
