import type { EventBus } from '@/core/events/bus';
import { showUndisturbed } from '../undisturbed';
import { PaymentContent } from './PaymentContent';
import type { Payment } from './payment';

/** Resolves once the sheet has closed, in whatever way. */
export async function openPaymentSheet(
  payment: Payment,
  onTopUp: (() => void) | undefined,
  eventEmitter: EventBus,
): Promise<void> {
  try {
    await showUndisturbed({ component: PaymentContent, props: { payment, onTopUp } }, eventEmitter);
  } finally {
    payment.request.config.onDismiss?.();
  }
}
