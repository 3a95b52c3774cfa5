/**
 * The person adds a card. The processor keeps it with the first permission that they give; what is kept of it on
 * the phone, the second one tells.
 */
import { AppError, toAppError } from '@/core/errors/appError';
import { PAYMENT, Service } from '@/core/errors/codes';
import { getText } from '@/core/util/objects';
import { stripe } from '@/platform/stripe';
import type { StripeCard, StripeMerchant, StripeSession } from '@/platform/stripe/types';
import type { RemoteService } from '@/remote/service';
import type { SetupRequest, SetupResult } from '../payment';
import { DEFAULT_RETURN_URL } from '../redirects';
import { createPaymentMethod } from '../serverCalls';
import { fromStripe } from './failures';

interface Surroundings {
  readonly merchant: StripeMerchant;
  readonly merchantName: string;
  readonly remoteService: Pick<RemoteService, 'call'>;
}

const METHOD = { type: 'card', provider: 'stripe' } as const;
/** Big enough for the sheet to look like one of the app's. */
const LOOK = { fontScale: 1.3, buttonHeight: 56, buttonRadius: 10 };

const missing = (step: string, reason: string): AppError =>
  new AppError({ code: PAYMENT.PAYMENT_PROCESSING_ERROR, message: reason, details: { step, reason } });

function toSavedCard(card: StripeCard, customerId: string): NonNullable<SetupResult['paymentMethod']> {
  const { paymentMethodId, brand, last4, expMonth, expYear, funding, country, threeDSecureSupported } = card;
  return {
    ...METHOD,
    displayName: `${brand} ****${last4}`,
    brand,
    lastFourDigits: last4,
    expiryMonth: expMonth,
    expiryYear: expYear,
    funding,
    country,
    threeDSecureSupported,
    paymentMethodId,
    customerId,
    isDefault: false,
  };
}

/** Fails only when the person closes the sheet; everything else is a result. */
export async function addCard(
  { masterId, personId, saveMethod }: SetupRequest,
  { merchant, merchantName, remoteService }: Surroundings,
): Promise<SetupResult> {
  const options = saveMethod ? { saveMethod } : undefined;
  const askPermission = () => createPaymentMethod(remoteService, { masterId, personId, method: METHOD, options });
  const use = <Answer>(step: string, work: (session: StripeSession) => Promise<Answer>): Promise<Answer> =>
    stripe.use(merchant, work).catch((cause: unknown) => {
      throw fromStripe(cause, { step });
    });
  try {
    const first = await askPermission();
    const [clientSecret, customerId] = ['clientSecret', 'customerId'].map((name) => getText(first, `intent.${name}`));
    if (!clientSecret || !customerId) throw missing('createSetupIntent', 'missing_client_secret_or_customer_id');
    const sheet = { merchantName, returnURL: DEFAULT_RETURN_URL, ...LOOK };
    const entered = await use('enterCard', (session) => session.enterCard(clientSecret, sheet));
    if (!entered) throw missing('retrieveSetupIntent', 'no_payment_method_id_in_setup_intent');
    const secondSecret = getText(await askPermission(), 'intent.clientSecret');
    if (!secondSecret) throw missing('createSetupIntent', 'no_client_secret');
    const card = await use('confirmSetupIntent', (session) => session.keepCard(secondSecret, entered));
    if (!card) throw missing('retrievePaymentMethod', 'no_payment_method_in_result');
    return { success: true, paymentMethod: toSavedCard(card, customerId) };
  } catch (cause) {
    const error = toAppError(cause);
    if (error.code === Service.PAYMENT.PAYMENT_CANCELED) throw error;
    return { success: false, error: { code: error.code, message: error.message || error.code } };
  }
}
