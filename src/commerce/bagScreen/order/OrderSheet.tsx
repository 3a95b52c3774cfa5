/** Asks once more before an order that costs nothing is sent, and shows what becomes of it. */
import { useCallback, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { formatCurrencyDisplay } from '@/core/money/money';
import { useLongWait } from '@/core/util/useLongWait';
import { lock, release } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { SheetPanel } from '@/shared/ui/modals/SheetPanel';
import { OrvikLoading } from '@/shared/ui/primitives/OrvikLoading';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import type { Spoken } from '@/shared/ui/primitives/Speaker';
import { useReadingTime } from '@/shared/ui/primitives/tapGuard';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { BagCurrency } from '../../bagRecord';

const EMITTER = 'OrderProcessModal';
const log = logger(EMITTER);
const HOLD = 'order-process';
/** The tick is drawn and seen. */
const SUCCESS_SHOWN_MS = 2000;

/** Who waits for longer can leave. */
const PATIENCE_MS = 10_000;

type Phase = 'asking' | 'sending' | 'done' | 'failed';
/** "left": it is on its way, and the person is told how it ends. */
export type OrderOutcome = 'success' | 'failed' | 'cancelled' | 'left';

interface OrderRequest extends Spoken {
  readonly totalPrice: number;
  readonly currency: BagCurrency;
  readonly brandName: string;
  /** What is ordered, where no bag lies behind the sheet to show it. */
  readonly content?: string;
  /** There would be something to pay, if the bag cost anything. */
  readonly isZeroTotal: boolean;
  /** Fails with an error whose message people can read. */
  readonly onConfirm: () => Promise<void>;
}

interface OrderSheetProps extends Omit<OrderRequest, 'speaker'> {
  readonly onOutcome: (outcome: OrderOutcome) => void;
  readonly back: { current: () => void };
}

function useHold(): void {
  useEffect(() => {
    store.dispatch(lock(HOLD));
    return () => {
      store.dispatch(release(HOLD));
      globalEventEmitter.emit(Events.DND_RELEASED, { dndContext: HOLD }, EMITTER);
    };
  }, []);
}

function OrderSheet({ totalPrice, currency, brandName, content, ...request }: OrderSheetProps) {
  const { isZeroTotal, onConfirm, onOutcome, back } = request;
  const { t, locale } = useTranslation();
  const { spacing } = useTheme();
  const [phase, setPhase] = useState<Phase>('asking');
  const [failure, setFailure] = useState('');
  const isSlow = useLongWait(phase === 'sending', PATIENCE_MS);
  // Whoever comes from their bag knows what they order.
  const isRead = useReadingTime(content !== undefined);
  useHold();

  const leave = useCallback(() => {
    if (phase === 'asking') onOutcome('cancelled');
    else if (phase === 'failed') onOutcome('failed');
    else if (isSlow) onOutcome('left');
  }, [phase, isSlow, onOutcome]);
  useEffect(() => {
    back.current = leave;
  }, [back, leave]);
  useEffect(() => {
    if (phase !== 'done') return;
    const timer = setTimeout(() => onOutcome('success'), SUCCESS_SHOWN_MS);
    return () => clearTimeout(timer);
  }, [phase, onOutcome]);

  const confirm = async () => {
    setPhase('sending');
    try {
      await onConfirm();
      setPhase('done');
    } catch (cause) {
      log.warn('onConfirm failed', {}, cause);
      setFailure((cause instanceof Error && cause.message) || t('bag.checkoutFailed'));
      setPhase('failed');
    }
  };
  const titles = {
    asking: t(isZeroTotal ? 'bag.confirmOrder' : 'bag.submitOrder'),
    sending: t('bag.orderOnItsWay'),
    done: t('bag.orderSent'),
    failed: t('bag.orderFailed'),
  };
  const isAsking = phase === 'asking';
  const messages: Partial<Record<Phase, string>> = {
    asking: t('bag.submitOrderMessage'),
    sending: isSlow ? t('payment.stillProcessing') : undefined,
    failed: failure,
  };
  const message = messages[phase];
  const buttons = isAsking ? (
    <View style={[styles.buttons, { gap: spacing.md }]}>
      <OrvikButton size="lg" color="secondary" title={t('buttons.cancel')} onPress={leave} style={styles.button} />
      <OrvikButton
        disableAutoDisabledStyle
        disabled={!isRead}
        size="lg"
        title={t('buttons.confirm')}
        onPress={confirm}
        style={styles.button}
      />
    </View>
  ) : phase === 'failed' || isSlow ? (
    <OrvikButton size="lg" title={t('buttons.ok')} onPress={leave} />
  ) : null;
  return (
    <SheetPanel hasNews title={titles[phase]} message={message} onClose={null} footer={buttons}>
      <View style={{ gap: spacing.lg }}>
        <View style={[styles.centred, { gap: spacing.xs }]}>
          <OrvikText color="secondary">{brandName}</OrvikText>
          <OrvikText size="display2" weight="bold" numberOfLines={1} adjustsFontSizeToFit style={styles.figures}>
            {formatCurrencyDisplay(totalPrice, currency, locale)}
          </OrvikText>
          {content ? (
            <OrvikText numberOfLines={8} style={styles.text}>
              {content}
            </OrvikText>
          ) : null}
        </View>
        {isAsking ? null : (
          <OrvikLoading
            size="lg"
            result={phase === 'sending' ? null : phase === 'done'}
            style={styles.sign}
            playHaptic
          />
        )}
      </View>
    </SheetPanel>
  );
}

/** Settles when the sheet is done with, whatever has closed it. */
export function showOrderSheet({ speaker, ...request }: OrderRequest): Promise<OrderOutcome> {
  return new Promise((resolve, reject) => {
    const back = { current: (): void => undefined };
    let id: string | undefined;
    let outcome: OrderOutcome | undefined;
    const end = (next: OrderOutcome) => {
      if (outcome) return;
      outcome = next;
      if (id) ModalManager.hideModal(id);
      resolve(next);
    };
    ModalManager.showModal({
      component: OrderSheet,
      props: { ...request, onOutcome: end, back },
      position: 'bottom',
      speaker,
      animationType: 'slide',
      backdropDismiss: false,
      onBack: () => back.current(),
      // The screen below has gone, and this with it.
      onClose: () => end('cancelled'),
    }).then((shown) => {
      id = shown;
      if (outcome) ModalManager.hideModal(shown);
    }, reject);
  });
}

const styles = StyleSheet.create({
  centred: { alignItems: 'center' },
  text: { textAlign: 'center' },
  sign: { alignSelf: 'center' },
  buttons: { flexDirection: 'row' },
  // Two beside each other on a narrow phone.
  button: { flex: 1, paddingHorizontal: 0 },
  figures: { fontVariant: ['tabular-nums'] },
});
