/** What a server's word for the state of a payment or an order comes to. Each of them has words of its own. */
export type PaymentState = 'accepted' | 'cancelled' | 'open';

const STATES: Readonly<Record<string, Exclude<PaymentState, 'open'>>> = {
  completed: 'accepted',
  succeeded: 'accepted',
  paid: 'accepted',
  // The money is held: the shop takes it later.
  authorized: 'accepted',
  requires_capture: 'accepted',
  cancelled: 'cancelled',
  canceled: 'cancelled',
};

export const paymentStateOf = (status: string): PaymentState =>
  (Object.hasOwn(STATES, status) && STATES[status]) || 'open';
