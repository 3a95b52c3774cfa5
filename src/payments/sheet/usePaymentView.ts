import type { Payment, PaymentView } from './payment';
import { useShownState } from './shownState';

export const usePaymentView = (payment: Payment): PaymentView => useShownState(payment);
