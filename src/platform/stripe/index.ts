import {
  confirmPayment,
  confirmPlatformPayPayment,
  confirmSetupIntent,
  createPlatformPayPaymentMethod,
  handleNextAction,
  handleURLCallback,
  initPaymentSheet,
  initStripe,
  PlatformPay,
  presentPaymentSheet,
  retrieveSetupIntent,
} from '@stripe/stripe-react-native';
import { Linking } from 'react-native';
import { inTurn } from './turns';
import { type Stripe, StripeFailure, type StripePaymentType, type StripeSession, type WalletSheet } from './types';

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

/** Each phone reads its own part. */
const inWallets = ({ price: amount, ...googlePay }: WalletSheet) => {
  const { merchantName: label, merchantCountryCode, currencyCode } = googlePay;
  const cartItems = [{ paymentType: PlatformPay.PaymentType.Immediate as const, label, amount }];
  return { googlePay, applePay: { merchantCountryCode, currencyCode, cartItems } };
};

const session: StripeSession = {
  confirm: async (clientSecret, type, paymentMethodId) => {
    const { paymentIntent } = await succeeded(confirmPayment(clientSecret, methodOf(type, paymentMethodId)));
    return plain(paymentIntent?.status);
  },
  runNextAction: async (clientSecret) => {
    const { paymentIntent } = await succeeded(handleNextAction(clientSecret));
    return plain(paymentIntent?.status);
  },
  confirmInWallet: async (clientSecret, sheet) => {
    await succeeded(confirmPlatformPayPayment(clientSecret, inWallets(sheet)));
  },
  chooseInWallet: async (sheet) => {
    const { paymentMethod } = await succeeded(createPlatformPayPaymentMethod(inWallets(sheet)));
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

/** As in app.json: an iPhone pays nobody whom the build doesn't name. */
const APPLE_MERCHANT = 'merchant.me.orvik';

export const stripe: Stripe = {
  use: ({ publishableKey, stripeAccount: stripeAccountId, merchantIdentifier = APPLE_MERCHANT }, work) =>
    inTurn(async () => {
      const back = { urlScheme: 'orvik', setReturnUrlSchemeOnAndroid: true };
      await initStripe({ publishableKey, stripeAccountId, merchantIdentifier, ...back });
      // On an iPhone the library must be told that somebody has come back from their bank.
      const returns = Linking.addEventListener('url', ({ url }) => void handleURLCallback(url));
      try {
        return await work(session);
      } finally {
        returns.remove();
      }
    }),
};
