/** What is left on a card, as its owner knows it. */
import { useEffect, useState } from 'react';
import { Keyboard, StyleSheet } from 'react-native';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { precisionOf, roundToCurrency } from '@/core/money/money';
import { getPartyServices } from '@/core/services';
import { StepperControls } from '@/forms/inputs/stepper/StepperControls';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { SheetContent } from '@/shared/ui/modals/SheetContent';
import type { GivenToContent } from '@/shared/ui/modals/types';

interface BalanceEditorProps extends Pick<GivenToContent, 'onClose' | 'safeAreaBottomInset'> {
  readonly cardId: string;
  readonly currentBalance: number;
  readonly currencyCode: string;
  /** The brand's own. */
  readonly symbol?: string;
  readonly precision?: number;
}

/** Whole and broken part together. */
const MOST_DIGITS = 7;

export function BalanceEditor({ cardId, currentBalance, currencyCode, symbol, onClose, ...given }: BalanceEditorProps) {
  const { t } = useTranslation();
  const [balance, setBalance] = useState(currentBalance);
  const precision = precisionOf({ code: currencyCode, ...given });
  const most = 10 ** (MOST_DIGITS - precision) - 1;
  useEffect(() => setBalance(currentBalance), [currentBalance]);

  const change = (value: number | null) =>
    setBalance(Math.max(0, Math.min(roundToCurrency(value ?? 0, { code: currencyCode, precision }), most)));
  const close = () => {
    Keyboard.dismiss();
    onClose();
  };
  const save = () => {
    getPartyServices().cardRepository.updateStoredValue(cardId, {
      balance,
      currency: { code: currencyCode, symbol: null, precision },
    });
    emitSystemEvent(Events.CARD_STORED_VALUE_UPDATED, { cardId });
    close();
  };

  return (
    <SheetContent title={t('card.updateBalance')} safeAreaBottomInset={given.safeAreaBottomInset} onClose={close}>
      <StepperControls
        value={balance}
        onDecrement={() => change(balance - 1)}
        onIncrement={() => change(balance + 1)}
        decrementDisabled={balance <= 0}
        incrementDisabled={balance >= most}
        continuousPress
        editable
        onValueChange={change}
        min={0}
        max={most}
        name={t('widgets.balance')}
        {...{ currency: currencyCode, symbol, precision }}
        size="lg"
        style={styles.stepper}
        valueStyle={styles.amount}
      />
      <OrvikButton size="lg" title={t('buttons.save')} disabled={balance === currentBalance} onPress={save} />
    </SheetContent>
  );
}

const styles = StyleSheet.create({
  stepper: { justifyContent: 'space-between' },
  amount: { fontSize: 34, lineHeight: 42, fontVariant: ['tabular-nums'] },
});
