import type { CardPayments } from '@/cards/purchase/payments';
import { AppError } from '@/core/errors/appError';
import { PAYMENT } from '@/core/errors/codes';
import { PaymentService } from '@/payments/paymentService';
import { PaymentWidget } from '@/payments/paymentWidget';
import { PayWidget } from '@/payments/payWidget';
import { forgetPendingPayments, PendingPayments } from '@/payments/pendingPayments';
import { showBrowser } from '@/shared/ui/browser/showBrowser';
import { modal } from '../../navigation/routeOptions';
import type { Area } from './area';
import { ComingCommand, refuse } from './coming/refusals';

async function refuseToPay(): Promise<never> {
  throw new AppError({ code: PAYMENT.PAYMENT_METHOD_NOT_FOUND });
}

/** There is no way to pay yet, and whoever sells says so. */
const cardPayments: CardPayments = { getAvailableMethods: async () => [], show: () => refuse() };

export const payments = {
  services: {
    cardPayments: () => cardPayments,
    paymentSheet: () => ({ show: refuseToPay }),
    paymentService: (services) => new PaymentService(services, (url, signal) => showBrowser({ url, signal })),
    pendingPayments: (services) => new PendingPayments(services),
  },
  // Not before somebody can be told.
  begin: { settled: ({ pendingPayments }) => void pendingPayments.resume() },
  forget: () => forgetPendingPayments(),
  commands: { machine: (object) => new ComingCommand(object), pay: (object) => new ComingCommand(object) },
  widgets: { pay: () => PayWidget, payment: () => PaymentWidget },
  routes: {
    PaymentManagement: { options: (look) => modal(look, 'payment.management.title', { fogGradient: true }) },
  },
} satisfies Area;
