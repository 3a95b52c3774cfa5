import type { EventBus } from '@/core/events/bus';
import { showUndisturbed } from '../undisturbed';
import { PaymentContent } from './PaymentContent';
import type { Payment } from './payment';

/** Resolves once the sheet has closed, in whatever way. */
export const openPaymentSheet = (
  payment: Payment,
  onTopUp: (() => void) | undefined,
  eventEmitter: EventBus,
  onShown?: (handle: string) => void,
): Promise<void> => showUndisturbed({ component: PaymentContent, props: { payment, onTopUp } }, eventEmitter, onShown);
