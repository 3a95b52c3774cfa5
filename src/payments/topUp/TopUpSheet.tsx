/** Puts money on a card: one of the brand's amounts, or any between its bounds. */

import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { errMessage } from '@/core/errors/userMessage';
import { feel } from '@/core/events/feel';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { formatCurrencyDisplay, roundToCurrency } from '@/core/money/money';
import { useCard } from '@/data/hooks/cards';
import { LinkedLabel } from '@/forms/inputs/agreement/LinkedLabel';
import { pageAddress } from '@/shared/ui/browser/pageAddress';
import { showBrowser } from '@/shared/ui/browser/showBrowser';
import { useDoNotDisturb } from '@/shared/ui/browser/useDoNotDisturb';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { SelectMark } from '@/shared/ui/controls/SelectMark';
import { type Asking, askInSheet } from '@/shared/ui/modals/askInSheet';
import { SheetContent } from '@/shared/ui/modals/SheetContent';
import { Announced } from '@/shared/ui/primitives/Announced';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import type { Spoken } from '@/shared/ui/primitives/Speaker';
import { chosenColor } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { PaymentResult } from '../payment';
import type { LeftOutcome } from '../untilLeft';
import { AmountEntry } from './AmountEntry';
import type { Tier } from './tiers';

export interface TopUpChoice {
  readonly sku: string;
  readonly title?: string;
  readonly images?: readonly string[];
  readonly amount: number;
}

interface TopUp {
  readonly cardId: string;
  readonly masterId: string;
  /** The code. */
  readonly currency: string;
  /** Fixed amounts; without them any between the bounds. */
  readonly tiers: readonly Tier[];
  readonly custom?: { readonly min: number; readonly max: number; readonly sku: string; readonly title?: string };
  readonly terms?: { readonly url: string; readonly title: string };
  /** Whoever leaves a payment that goes on is done here, too. */
  readonly pay: (choice: TopUpChoice) => Promise<LeftOutcome>;
  readonly onComplete?: (result: PaymentResult) => void;
  /** Before anything was paid. */
  readonly onCancel?: () => void;
}

/** Nobody is told about an amount that they are still typing. */
const AFTER_LAST_KEY_MS = 600;

const log = logger('TopUpSheet');

function TierTile({ tier, currency, isChosen, onPress }: TileProps) {
  const { t, locale } = useTranslation();
  const { colors, spacing, borderRadius, borderWidth, isNarrow } = useTheme();
  const price = formatCurrencyDisplay(tier.price, currency, locale);
  return (
    <Pressable
      accessibilityRole="radio"
      aria-checked={isChosen}
      onPress={onPress}
      style={[
        styles.tile,
        isNarrow && styles.whole,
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

interface TopUpContentProps extends TopUp, Asking<true> {
  /** A brand's page has written the words, and can have named any address. */
  readonly isLent: boolean;
}

function TopUpContent(props: TopUpContentProps) {
  const { cardId, masterId, currency, tiers, custom, terms, isLent, onAnswer, onClose, safeAreaBottomInset } = props;
  const { t, locale } = useTranslation();
  const { spacing } = useTheme();
  useDoNotDisturb();
  const balance = useCard(cardId)?.storedValue?.balance ?? 0;
  const [tier, setTier] = useState(tiers[0]);
  const [typed, setTyped] = useState(custom ? String(Math.ceil(custom.min)) : '');
  const [settled, setSettled] = useState(typed);
  const [isAgreed, setAgreed] = useState(true);
  const [isBusy, setBusy] = useState(false);
  const [problem, setProblem] = useState('');

  const amount = roundToCurrency(custom ? Number(typed || 0) : (tier?.price ?? 0), currency);
  const format = (value: number) => formatCurrencyDisplay(value, currency, locale);
  const isTooLittle = custom !== undefined && amount < custom.min;
  const isTooMuch = custom !== undefined && amount > custom.max;
  const isReady = amount > 0 && !isTooLittle && !isTooMuch && isAgreed;

  useEffect(() => {
    const timer = setTimeout(() => setSettled(typed), AFTER_LAST_KEY_MS);
    return () => clearTimeout(timer);
  }, [typed]);

  const submit = async () => {
    const chosen = custom ?? tier;
    if (!chosen || !isReady || isBusy) return;
    setBusy(true);
    setProblem('');
    try {
      const { status, result } = await props.pay({ ...chosen, amount });
      if (status === 'success' || status === 'left') onAnswer(true);
      if (status === 'success') props.onComplete?.(result);
    } catch (cause) {
      log.error('A card can’t be topped up', { cardId }, cause);
      setProblem(errMessage(cause));
    } finally {
      setBusy(false);
    }
  };
  const close = () => {
    props.onCancel?.();
    onClose();
  };
  const isWrong = settled === typed && amount > 0 && (isTooLittle || isTooMuch);
  const hint = () => {
    if (isWrong && isTooMuch) return t('payment.addMoney.maxAmountError', { max: format(custom.max) });
    if (isWrong && isTooLittle) return t('payment.addMoney.minAmountError', { min: format(custom.min) });
    return amount > 0 ? t('payment.addMoney.newBalance', { amount: format(balance + amount) }) : ' ';
  };
  const openTerms = () => {
    if (terms)
      void showBrowser({
        ...terms,
        url: pageAddress(terms.url),
        brandMasterId: masterId,
        namedBy: isLent ? 'brand' : undefined,
      });
  };
  return (
    <SheetContent
      title={t('payment.addMoney.title')}
      safeAreaBottomInset={safeAreaBottomInset}
      onClose={isBusy ? null : close}
    >
      {custom ? (
        <AmountEntry
          label={t('payment.authorize.amount', { currency })}
          amount={formatCurrencyDisplay(amount, currency, locale, { precision: 0 })}
          digits={typed}
          precision={0}
          mostDigits={String(Math.floor(custom.max)).length}
          onChange={(digits) => {
            setTyped(digits);
            setProblem('');
          }}
        >
          <Announced onlyChanges words={settled === typed && hint()}>
            <OrvikText color={isWrong ? 'error' : 'secondary'} style={styles.text}>
              {hint()}
            </OrvikText>
          </Announced>
        </AmountEntry>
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
                setProblem('');
              }}
            />
          ))}
        </View>
      )}
      {problem ? (
        <Announced role="alert" words={problem}>
          <OrvikText color="error" style={styles.text}>
            {problem}
          </OrvikText>
        </Announced>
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
          <View style={styles.fill}>
            <LinkedLabel
              color="primary"
              template={t('payment.addMoney.agreement', { terms: '{{terms}}' })}
              links={[{ key: 'terms', text: terms.title, color: 'primary', onPress: openTerms }]}
            />
          </View>
        </View>
      ) : null}
      <OrvikButton
        size="lg"
        title={amount > 0 ? t('payment.payAmount', { amount: format(amount) }) : t('payment.addMoney.title')}
        disabled={!isReady}
        loading={isBusy ? {} : undefined}
        onPress={submit}
      />
    </SheetContent>
  );
}

/** Resolves once it has closed. */
export const showTopUp = ({ speaker, ...topUp }: TopUp & Spoken): Promise<unknown> =>
  askInSheet(TopUpContent, { ...topUp, isLent: speaker !== undefined }, { contentScroll: true, speaker });

const styles = StyleSheet.create({
  tiles: { flexDirection: 'row', flexWrap: 'wrap' },
  tile: { flexGrow: 1, flexBasis: '40%', minHeight: 64, alignItems: 'center', justifyContent: 'center' },
  whole: { flexBasis: '100%' },
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
  text: { textAlign: 'center' },
});
