/** Balances, vouchers and money that the staff takes: Orvik's own server settles them, without the person. */

import { Provider } from '@/core/providers/vocabulary';
import type { PlainObject } from '@/core/util/objects';
import { PaymentMethodType, STORED_VALUE_METHODS } from '@/settings/capabilities/paymentMethods';
import type { PaymentLeg, PaymentStatus } from '../payment';
import { BasePaymentProvider, type ProviderConfig, type RunningPayment } from './provider';

const METHODS = [...STORED_VALUE_METHODS, PaymentMethodType.VOUCHER, PaymentMethodType.MANUAL];
const CASH = { type: 'cash' } as const;

function intentOf({ method, key, capture, details = {} }: PaymentLeg): PlainObject | undefined {
  const { intent = {}, staffId, offerId = key } = details;
  const given = Object.keys(intent).length > 0 ? intent : undefined;
  const offer = key || offerId;
  if (method === 'voucher' && offer) return { ...CASH, offerId: offer };
  if (method === 'storedvalue' && key) return { ...CASH, cardId: key, ...given };
  // As the code of the staff says it.
  if (method === 'manual' && staffId && given) return given;
  if (method === 'manual' && capture === false) return CASH;
  return given || offer ? { ...given, ...(offer && { offerId: offer }) } : undefined;
}

export class RaderUroProvider extends BasePaymentProvider {
  constructor(config: ProviderConfig) {
    super(Provider.RADERURO, config);
  }

  getSupportedMethods(): readonly string[] {
    return METHODS;
  }

  requiresInteraction(): boolean {
    return false;
  }

  preparePayment(leg: PaymentLeg): PlainObject {
    const { method, amount, currency, capture, details } = leg;
    const intent = intentOf(leg);
    return {
      provider: this.name,
      method,
      amount,
      currency,
      ...(capture === false && { capture }),
      ...(details?.staffId && { staffId: details.staffId }),
      ...(intent && { intent }),
    };
  }

  protected async confirm(leg: PaymentLeg, payment: RunningPayment): Promise<PaymentStatus> {
    payment.announceOrder(leg);
    // The server finishes an order by itself, or with the part that the person pays.
    if (leg.capture !== false && !payment.isOrder) await payment.commit(leg);
    return 'completed';
  }
}
