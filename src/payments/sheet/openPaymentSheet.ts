import type { EventBus } from '@/core/events/bus';
import { stepBehindAppleSheet } from './behindAppleSheet';
import { PaymentContent } from './PaymentContent';
import type { Payment } from './payment';
import { showUndisturbed } from './undisturbed';

/** Resolves once the sheet has closed, in whatever way. */
export async function openPaymentSheet(
  payment: Payment,
  onTopUp: (() => void) | undefined,
  eventEmitter: EventBus,
  onShown?: (handle: string) => void,
): Promise<void> {
  let stop: (() => void) | undefined;
  try {
    const { speaker } = payment.request.config;
    const sheet = { component: PaymentContent, props: { payment, onTopUp }, speaker };
    await showUndisturbed(sheet, eventEmitter, (handle) => {
      stop = stepBehindAppleSheet(payment, handle, eventEmitter);
      onShown?.(handle);
    });
  } finally {
    stop?.();
  }
}
