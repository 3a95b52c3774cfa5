import { AppError, toAppError } from '@/core/errors/appError';
import { PAYMENT, Service } from '@/core/errors/codes';
import type { PaymentMethod, PaymentMethodQuery } from '../methods';
import type { SetupRequest } from '../payment';
import type { PaymentService } from '../paymentService';

type Setup = Pick<SetupRequest, 'source' | 'saveMethod'> & { readonly method: PaymentMethod };

/** The way to one more of a kind that the person has already. */
export const toNewMethod = (saved: PaymentMethod): PaymentMethod => ({
  ...saved,
  brand: undefined,
  last4: undefined,
  paymentMethodId: undefined,
  customerId: undefined,
  key: `new-${saved.type}-${saved.provider}`,
  requiresSetup: true,
});

/**
 * Lets the person add a card, and answers it as it is offered from now on; nothing when they would rather not.
 * Fails when it can't be added, or can't pay here.
 */
export async function addMethod(
  { method, ...how }: Setup,
  query: PaymentMethodQuery,
  paymentService: Pick<PaymentService, 'setupPaymentMethod' | 'getAvailableMethods'>,
): Promise<PaymentMethod | undefined> {
  const { type, provider } = method;
  const { personId, placeId, cardId, cardMasterId: masterId } = query;
  try {
    const result = await paymentService.setupPaymentMethod({
      type,
      provider,
      masterId,
      personId,
      placeId,
      cardId,
      ...how,
    });
    if (!result.success) throw toAppError(result.error, { defaultCode: PAYMENT.PAYMENT_PROCESSING_ERROR });
    const id = result.paymentMethod?.paymentMethodId;
    const listed = await paymentService.getAvailableMethods(query);
    const added = listed.find(({ paymentMethodId }) => paymentMethodId && paymentMethodId === id);
    if (!added) throw new AppError({ code: PAYMENT.PAYMENT_METHOD_NOT_SUPPORTED });
    return added;
  } catch (cause) {
    if (AppError.is(cause, Service.PAYMENT.PAYMENT_CANCELED)) return undefined;
    throw cause;
  }
}
