/** Puts money on a card: one of the brand's amounts, or any between its bounds. */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { errMessage } from '@/core/errors/userMessage';
import { feel } from '@/core/events/feel';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { formatCurrencyDisplay, roundToCurrency } from '@/core/money/money';
import { useCard } from '@/data/hooks/cards';
import { showBrowser } from '@/shared/ui/browser/showBrowser';
import { useDoNotDisturb } from '@/shared/ui/browser/useDoNotDisturb';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { SelectMark } from '@/shared/ui/controls/SelectMark';
import { Header } from '@/shared/ui/headers/Header';
import { type Asking, askInSheet } from '@/shared/ui/modals/askInSheet';
import { AdaptiveTextInput } from '@/shared/ui/primitives/AdaptiveTextInput';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { chosenColor } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Tier } from './tiers';

export interface TopUpChoice {
  readonly sku: string;
  readonly title?: string;
  readonly images?: readonly string[];
  readonly amount: number;
}

export interface TopUp {
  readonly cardId: string;
  readonly masterId: string;
  /** The code. */
  readonly currency: string;
  /** Fixed amounts; without them any between the bounds. */
  readonly tiers: readonly Tier[];
  readonly custom?: { readonly min: number; readonly max: number; readonly sku: string; readonly title: string };
  readonly terms?: { readonly url: string; readonly title: string };
  /** True once it is paid. */
  readonly pay: (choice: TopUpChoice) => Promise<boolean>;
}

const log = logger('TopUpSheet');

function TierTile({ tier, currency, isChosen, onPress }: TileProps) {
  const { t, locale } = useTranslation();
  const { colors, spacing, borderRadius, borderWidth } = useTheme();
  const price = formatCurrencyDisplay(tier.price, currency, locale);
  return (
    <Pressable
      accessibilityRole="radio"
      aria-checked={isChosen}
      onPress={onPress}
      style={[
        styles.tile,
        {
          padding: spacing.md,
          borderRadius: borderRadius.lg,
          borderWidth: borderWidth.md,
          borderColor: isChosen ? chosenColor(colors) : 'transparent',
          backgroundColor: colors.background.elevated,
        },
      ]}
    >
      <OrvikText size="title2" weight="bold" numberOfLines={1} adjustsFontSizeToFit>
        {price}
      </OrvikText>
      {tier.title && tier.title !== price ? (
        <OrvikText size="caption1" color="secondary" numberOfLines={2} style={styles.text}>
          {tier.title}
        </OrvikText>
      ) : null}
      {tier.savings > 0 ? (
        <OrvikText size="caption1" weight="600" color="success">
          {t('common.savingsPercent', { percent: tier.savings })}
        </OrvikText>
      ) : null}
    </Pressable>
  );
}

interface TileProps {
  readonly tier: Tier;
  readonly currency: string;
  readonly isChosen: boolean;
  readonly onPress: () => void;
}

function TopUpContent(props: TopUp & Asking<true>) {
  const { cardId, masterId, currency, tiers, custom, terms, pay, onAnswer, onClose, safeAreaBottomInset } = props;
  const { t, locale } = useTranslation();
  const { spacing, colors, borderRadius, fontSize } = useTheme();
  useDoNotDisturb();
  const balance = useCard(cardId)?.storedValue?.balance ?? 0;
  const [tier, setTier] = useState<Tier>();
  const [typed, setTyped] = useState(custom ? String(Math.ceil(custom.min)) : '');
  const [isAgreed, setAgreed] = useState(true);
  const [isBusy, setBusy] = useState(false);
  const [problem, setProblem] = useState('');

  const amount = roundToCurrency(custom ? Number(typed || 0) : (tier?.price ?? 0), currency);
  const format = (value: number) => formatCurrencyDisplay(value, currency, locale);
  const isTooLittle = custom !== undefined && amount < custom.min;
  const isTooMuch = custom !== undefined && amount > custom.max;
  const isReady = amount > 0 && !isTooLittle && !isTooMuch && isAgreed;

  const submit = async () => {
    const chosen = custom ?? tier;
    if (!chosen || !isReady || isBusy) return;
    setBusy(true);
    setProblem('');
    try {
      if (await pay({ ...chosen, amount })) onAnswer(true);
    } catch (cause) {
      log.error('A card can’t be topped up', { cardId }, cause);
      setProblem(errMessage(cause));
    } finally {
      setBusy(false);
    }
  };
  const hint = isTooMuch
    ? t('payment.addMoney.maxAmountError', { max: format(custom.max) })
    : isTooLittle
      ? t('payment.addMoney.minAmountError', { min: format(custom.min) })
      : amount > 0
        ? t('payment.addMoney.newBalance', { amount: format(balance + amount) })
        : ' ';
  return (
    <View>
      <Header
        variant="bottomSheet"
        largeTitle
        title={t('payment.addMoney.title')}
        leftButton={null}
        rightButton={isBusy ? undefined : { icon: { name: 'close', type: 'material' }, onPress: onClose }}
      />
      <View style={{ gap: spacing.lg, padding: spacing.xl, paddingTop: spacing.sm }}>
        {custom ? (
          <AdaptiveTextInput
            value={typed}
            onChangeText={(text) => setTyped(text.replace(/\D/g, '').slice(0, String(Math.floor(custom.max)).length))}
            keyboardType="number-pad"
            accessibilityLabel={listTexts(t('payment.addMoney.amount'), currency)}
            style={[
              styles.entry,
              { color: colors.text.primary, fontSize: fontSize.display2, padding: spacing.md },
              { backgroundColor: colors.background.elevated, borderRadius: borderRadius.lg },
            ]}
          />
        ) : (
          <View role="radiogroup" style={[styles.tiles, { gap: spacing.md }]}>
            {tiers.map((each) => (
              <TierTile
                key={`${each.sku}:${each.price}`}
                {...{ tier: each, currency }}
                isChosen={tier === each}
                onPress={() => {
                  feel('selection', 'pricing_select');
                  setTier(each);
                }}
              />
            ))}
          </View>
        )}
        {custom ? (
          <OrvikText color={isTooLittle || isTooMuch ? 'error' : 'secondary'} style={styles.text}>
            {hint}
          </OrvikText>
        ) : null}
        {problem ? (
          <View accessibilityRole="alert">
            <OrvikText color="error" style={styles.text}>
              {problem}
            </OrvikText>
          </View>
        ) : null}
        {terms ? (
          <View style={[styles.row, { gap: spacing.md }]}>
            <Pressable
              accessibilityRole="checkbox"
              accessibilityLabel={t('payment.addMoney.agreement', { terms: terms.title })}
              aria-checked={isAgreed}
              hitSlop={12}
              onPress={() => setAgreed(!isAgreed)}
            >
              <SelectMark type="checkbox" isSelected={isAgreed} color="primary" size="heading1" />
            </Pressable>
            <OrvikText
              accessibilityRole="link"
              style={styles.fill}
              onPress={() => void showBrowser({ ...terms, brandMasterId: masterId })}
            >
              {t('payment.addMoney.agreement', { terms: terms.title })}
            </OrvikText>
          </View>
        ) : null}
        <OrvikButton
          size="lg"
          title={amount > 0 ? t('payment.payAmount', { amount: format(amount) }) : t('payment.addMoney.title')}
          disabled={!isReady}
          loading={isBusy ? {} : undefined}
          onPress={submit}
          style={{ marginBottom: safeAreaBottomInset }}
        />
      </View>
    </View>
  );
}

/** Resolves once it has closed. */
export const showTopUp = (topUp: TopUp): Promise<unknown> => askInSheet(TopUpContent, topUp, { contentScroll: true });

const styles = StyleSheet.create({
  tiles: { flexDirection: 'row', flexWrap: 'wrap' },
  tile: { flexGrow: 1, flexBasis: '40%', minHeight: 64, alignItems: 'center', justifyContent: 'center' },
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
  text: { textAlign: 'center' },
  entry: { textAlign: 'center', fontWeight: 'bold' },
});
