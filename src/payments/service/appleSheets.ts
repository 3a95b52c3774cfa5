/**
 * Apple's sheet stays open while the server takes the order, and then shows how that went. Only companies that take
 * its payment data themselves have one here: Stripe's library sees to its own.
 */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { PaymentMethodType } from '@/settings/capabilities/paymentMethods';
import type { PaymentLeg } from '../payment';
import { completeApplePaySheet } from '../providers/walletSheets';

const EMITTER = 'PaymentService';

function sheetsOf(legs: readonly PaymentLeg[]) {
  return legs.flatMap(({ method, provider, credentials }) => {
    const id = method === PaymentMethodType.APPLEPAY && credentials?.__applePayTxId;
    return id ? [{ id, method, provider }] : [];
  });
}

export function emitNativeSheetConfirmed(bus: EventBus, legs: readonly PaymentLeg[], paymentId: string): void {
  for (const { method, provider } of sheetsOf(legs)) {
    bus.emit(Events.PAYMENT_NATIVE_SHEET_CONFIRMED, { method, provider, paymentId, holdOpen: true }, EMITTER);
  }
}

/** Never fails: a sheet that can't be closed closes itself after a while. */
export async function completeApplePaySheets(
  bus: EventBus,
  legs: readonly PaymentLeg[],
  success: boolean,
): Promise<void> {
  for (const { id, method, provider } of sheetsOf(legs)) {
    if (!success) bus.emit(Events.PAYMENT_NATIVE_SHEET_FAILED, { method, provider, paymentId: '' }, EMITTER);
    await completeApplePaySheet(id, success).catch(() => undefined);
  }
}

/** What lies under the sheet is to be there when it goes; but nobody waits for that longer than the limit. */
export function waitForBagCleared(bus: EventBus, cardId: string | undefined, limit: number): Promise<void> {
  if (!cardId) return Promise.resolve();
  return new Promise((resolve) => {
    const end = (): void => {
      stop();
      clearTimeout(timer);
      resolve();
    };
    const timer = setTimeout(end, limit);
    const stop = bus.on(Events.BAG_CLEARED, (cleared) => {
      if (cleared.cardId === cardId) end();
    });
  });
}
