/** Why something can't be sold to a person. The texts are codes for logs; people read translations. */
import { toAppError } from '@/core/errors/appError';
import { SYSTEM } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';

const log = logger('CardPurchase');

export const SaleRefusal = {
  NO_METHODS: 'No payment methods available',
  NO_PRICING: 'No pricing information available for this card',
  NOT_FOR_SALE: 'Pricing not configured for this membership program',
  NO_CURRENCY: 'Card pricing is not properly configured',
  TWO_CURRENCIES: 'Different currencies in one order',
  NO_TARGET: 'Renewals and upgrades need an existing card',
  PAID_ELSEWHERE: 'Paid on another phone meanwhile',
  SIGNED_OUT: 'Please sign in to complete payment',
} as const;
export type SaleRefusal = (typeof SaleRefusal)[keyof typeof SaleRefusal];

const TEXTS: Readonly<Record<SaleRefusal, TranslationKey>> = {
  [SaleRefusal.NO_METHODS]: 'payment.refusals.noMethods',
  [SaleRefusal.NO_PRICING]: 'payment.refusals.noPricing',
  [SaleRefusal.NOT_FOR_SALE]: 'payment.refusals.notForSale',
  [SaleRefusal.NO_CURRENCY]: 'payment.refusals.noCurrency',
  [SaleRefusal.TWO_CURRENCIES]: 'payment.refusals.twoCurrencies',
  [SaleRefusal.NO_TARGET]: 'payment.refusals.noTarget',
  [SaleRefusal.PAID_ELSEWHERE]: 'payment.refusals.paidElsewhere',
  [SaleRefusal.SIGNED_OUT]: 'payment.refusals.signedOut',
};

export const saleRefusalText = (reason: SaleRefusal): string => translate(TEXTS[reason]);

export class SaleRefused extends Error {
  constructor(readonly reason: SaleRefusal) {
    super(reason);
  }
}

/** Notes the failure down, and gives what the person reads of it. */
export function explainSaleFailure(cause: unknown, masterId: string): string {
  if (cause instanceof SaleRefused) {
    log.warn(cause.reason, { masterId });
    return saleRefusalText(cause.reason);
  }
  log.error('Payment failed', { masterId }, cause);
  return errMessage(toAppError(cause, { defaultCode: SYSTEM.SYSTEM_PAYMENT_ERROR }));
}
