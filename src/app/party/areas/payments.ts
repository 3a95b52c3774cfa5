import { welcomeBoughtCards } from '@/cards/purchase/boughtCards';
import { translate } from '@/core/i18n/translate';
import { getPartyServices } from '@/core/services';
import { MachinePayActionCommand } from '@/payments/machineCommand';
import { PaymentManagementScreen } from '@/payments/management/PaymentManagementScreen';
import { PayActionCommand } from '@/payments/payCommand';
import { PaymentService } from '@/payments/paymentService';
import { PaymentSheet } from '@/payments/paymentSheet';
import { PaymentWidget } from '@/payments/paymentWidget';
import { PayWidget } from '@/payments/payWidget';
import { forgetPendingPayments, PendingPayments } from '@/payments/pendingPayments';
import { addressOf } from '@/platform/address';
import { showBrowser } from '@/shared/ui/browser/showBrowser';
import { modal } from '../../navigation/routeOptions';
import type { Area } from './area';

export const payments = {
  services: {
    cardPayments: (services) => ({
      getAvailableMethods: ({ masterId: cardMasterId, allowedMethodTypes: types, ...query }) =>
        services.paymentService.getAvailableMethods({ ...query, cardMasterId, types }),
      show: (request) => services.paymentSheet.show(request),
    }),
    paymentService: (services) =>
      new PaymentService(services, (url, signal) => showBrowser({ url: addressOf(url), signal })),
    paymentSheet: (services) =>
      new PaymentSheet(services, (result, { masterId, personId, payee }) => {
        const brand = { name: payee ?? translate('card.one') };
        const registration = { cardId: masterId, masterId, personId, brand, mode: 'issued' } as const;
        welcomeBoughtCards(result, { registration: { ...registration, trigger: 'cold_start_recovery' } });
      }),
    pendingPayments: (services) => new PendingPayments(services),
  },
  begin: {
    beforeScreens: ({ paymentSheet }) => paymentSheet.listen(),
    // Not before somebody can be told.
    settled: ({ paymentService, pendingPayments }) => {
      void paymentService.cancelLeftHolds();
      pendingPayments.followLeft();
    },
  },
  forget: () => forgetPendingPayments(),
  commands: {
    machine: () => new MachinePayActionCommand(getPartyServices),
    pay: () => new PayActionCommand(getPartyServices),
  },
  widgets: { pay: () => PayWidget, payment: () => PaymentWidget },
  routes: {
    PaymentManagement: {
      screen: () => PaymentManagementScreen,
      options: (look) => modal(look, 'payment.management.title'),
      takes: [],
    },
  },
} satisfies Area;
