import {
  confirmPayment,
  confirmPlatformPayPayment,
  confirmSetupIntent,
  createPlatformPayPaymentMethod,
  handleNextAction,
  initPaymentSheet,
  initStripe,
  presentPaymentSheet,
  retrieveSetupIntent,
} from '@stripe/stripe-react-native';
import { inTurn } from './turns';
import { type Stripe, StripeFailure, type StripePaymentType, type StripeSession } from './types';

type Refusable = { readonly error?: ConstructorParameters<typeof StripeFailure>[0] };

/** The library answers failures beside values. */
async function succeeded<Answer extends Refusable>(answer: Promise<Answer>): Promise<Answer> {
  const { error, ...value } = await answer;
  if (error) throw new StripeFailure(error);
  return value as Answer;
}

const plain = (status = ''): string => status.toLowerCase().replace(/[^a-z]/g, '');

function methodOf(type: StripePaymentType, paymentMethodId: string | undefined): Parameters<typeof confirmPayment>[1] {
  if (type === 'Alipay') return { paymentMethodType: type };
  if (type === 'GrabPay') return { paymentMethodType: type };
  return paymentMethodId
    ? { paymentMethodType: type, paymentMethodData: { paymentMethodId } }
    : { paymentMethodType: type };
}

const session: StripeSession = {
  confirm: async (clientSecret, type, paymentMethodId) => {
    const { paymentIntent } = await succeeded(confirmPayment(clientSecret, methodOf(type, paymentMethodId)));
    return plain(paymentIntent?.status);
  },
  runNextAction: async (clientSecret) => {
    const { paymentIntent } = await succeeded(handleNextAction(clientSecret));
    return plain(paymentIntent?.status);
  },
  confirmInWallet: async (clientSecret, googlePay) => {
    await succeeded(confirmPlatformPayPayment(clientSecret, { googlePay }));
  },
  chooseInWallet: async (googlePay) => {
    const { paymentMethod } = await succeeded(createPlatformPayPaymentMethod({ googlePay }));
    return paymentMethod?.id;
  },
  enterCard: async (clientSecret, { merchantName, returnURL, fontScale, buttonHeight, buttonRadius }) => {
    const appearance = {
      font: { scale: fontScale },
      primaryButton: { shapes: { height: buttonHeight, borderRadius: buttonRadius } },
    };
    await succeeded(
      initPaymentSheet({
        setupIntentClientSecret: clientSecret,
        merchantDisplayName: merchantName,
        returnURL,
        appearance,
      }),
    );
    await succeeded(presentPaymentSheet());
    const { setupIntent } = await succeeded(retrieveSetupIntent(clientSecret));
    return setupIntent?.paymentMethodId ?? undefined;
  },
  keepCard: async (clientSecret, paymentMethodId) => {
    const method = { paymentMethodType: 'Card', paymentMethodData: { paymentMethodId } } as const;
    const { setupIntent } = await succeeded(confirmSetupIntent(clientSecret, method));
    const { id, Card: card } = setupIntent?.paymentMethod ?? {};
    return id
      ? { ...card, paymentMethodId: id, threeDSecureSupported: card?.threeDSecureUsage?.isSupported }
      : undefined;
  },
};

export const stripe: Stripe = {
  use: ({ publishableKey, stripeAccount: stripeAccountId }, work) =>
    inTurn(async () => {
      await initStripe({ publishableKey, stripeAccountId, urlScheme: 'orvik', setReturnUrlSchemeOnAndroid: true });
      return work(session);
    }),
};
