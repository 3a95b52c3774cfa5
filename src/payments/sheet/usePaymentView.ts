import { useSyncExternalStore } from 'react';
import type { Payment, PaymentView } from './payment';

export const usePaymentView = ({ follow, read }: Payment): PaymentView => useSyncExternalStore(follow, read, read);
