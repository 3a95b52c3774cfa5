import { useShownState } from '../shownState';
import type { Payment, PaymentView } from './payment';

export const usePaymentView = (payment: Payment): PaymentView => useShownState(payment);
