import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { PaymentMethodType } from '@/settings/capabilities/paymentMethods';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import type { Payment } from './payment';

/** Until Apple's sheet has come up. */
const COVERED_MS = 1500;
/** The screen below shows its empty bag by then. */
const BAG_CLEARED_MS = 300;
const LONGEST_MS = 8000;

/**
 * Apple's own sheet covers the app and says by itself that it is paid. Meanwhile the payment sheet steps back, or
 * people would see it flash up in between. Returns the function that ends it.
 */
export function stepBehindAppleSheet(
  payment: Pick<Payment, 'read' | 'follow' | 'request'>,
  handle: string,
  bus: EventBus,
): () => void {
  const timers = new Set<ReturnType<typeof setTimeout>>();
  /** Apple's sheet has said "paid": the payment sheet has nothing more to say. */
  let isDone = false;

  const after = (ms: number, work: () => void): void => void timers.add(setTimeout(work, ms));
  const stop = (): void => {
    for (const timer of timers) clearTimeout(timer);
    timers.clear();
  };
  const show = (visibility: number): void => ModalManager.setBottomSheetVisibility(handle, visibility);
  const hide = (): void => {
    if (isDone) ModalManager.setBottomSheetHidden(handle, true);
    isDone = false;
  };
  const comeBack = (): void => {
    stop();
    isDone = false;
    show(1);
  };
  const isApple = ({ method }: { readonly method: string }): boolean => method === PaymentMethodType.APPLEPAY;

  const releases = [
    bus.on(Events.PAYMENT_NATIVE_SHEET_STARTED, (sheet) => {
      if (!isApple(sheet) || sheet.holdOpen) return;
      stop();
      after(COVERED_MS, () => show(0));
    }),
    bus.on(Events.PAYMENT_NATIVE_SHEET_CONFIRMED, (sheet) => {
      if (!isApple(sheet)) return;
      stop();
      if (sheet.holdOpen) show(0);
      isDone = true;
      after(LONGEST_MS, hide);
    }),
    bus.on(Events.PAYMENT_NATIVE_SHEET_FAILED, (sheet) => isApple(sheet) && comeBack()),
    bus.on(Events.BAG_CLEARED, ({ cardId }) => {
      if (cardId && cardId === payment.request.context.payerCardId) after(BAG_CLEARED_MS, hide);
    }),
    payment.follow(() => {
      const { stage } = payment.read();
      if (stage === 'paid' || stage === 'over') hide();
      if (stage === 'refused') comeBack();
    }),
    stop,
  ];
  return () => {
    for (const release of releases) release();
  };
}
