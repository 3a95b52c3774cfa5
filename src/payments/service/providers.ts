/** Finds the company behind a method, with what the app, the program and the card know of it. */
import { AppError } from '@/core/errors/appError';
import { PAYMENT } from '@/core/errors/codes';
import { Provider } from '@/core/providers/vocabulary';
import type { PlainObject } from '@/core/util/objects';
import { isObject } from '@/core/util/objects';
import { getAppPaymentCredentials } from '@/data/secure/appCredentials';
import { SecureStorageService } from '@/data/secure/secureStorage';
import type { RemoteService } from '@/remote/service';
import type { PaymentMethodConfig, PaymentSettings } from '../methods';
import { RaderUroProvider } from '../providers/ownPay';
import type { BasePaymentProvider } from '../providers/provider';
import { GenericPaymentProvider } from '../providers/template';
import { findTemplate } from '../redirects';
import { type ShowPage, StripeProvider } from '../stripe/stripeProvider';

interface Wanted {
  readonly provider: string;
  readonly method: string;
  readonly masterId?: string;
  readonly cardId?: string;
}

interface Surroundings {
  readonly remoteService: Pick<RemoteService, 'call'>;
  readonly showPage: ShowPage;
}

const KIND = 'payments';
const asCredentials = (value: unknown): PlainObject => (isObject(value) ? value : {});

const unconfigured = (message: string): AppError =>
  new AppError({ code: PAYMENT.PAYMENT_PROVIDER_CONFIG_ERROR, message });

export const getPaymentMethodConfig = (
  methods: PaymentSettings['config'],
  method: string,
): PaymentMethodConfig | undefined => (Object.hasOwn(methods, method) ? methods[method] : undefined);

type Credentials = Omit<Wanted, 'method'>;

const readCredentials = ({ provider, masterId, cardId }: Credentials) =>
  Promise.all([
    getAppPaymentCredentials(provider),
    masterId ? SecureStorageService.getMerchantCredential(masterId, KIND, provider) : null,
    cardId ? SecureStorageService.getCardCredential(cardId, KIND, provider) : null,
  ]);

/** What the card has goes before what its program has, and that before the app's. */
export async function resolvePaymentCredentials(wanted: Credentials): Promise<PlainObject> {
  const [ofApp, ofProgram, ofCard] = await readCredentials(wanted);
  return { ...ofApp, ...asCredentials(ofProgram), ...asCredentials(ofCard) };
}

export async function createPaymentProvider(
  { method, ...wanted }: Wanted,
  { config: methods, payee, intentTemplates }: PaymentSettings,
  { remoteService, showPage }: Surroundings,
): Promise<BasePaymentProvider> {
  const { provider } = wanted;
  const entry = getPaymentMethodConfig(methods, method);
  if (!entry) throw unconfigured(`No configuration for ${method}`);
  const [ofApp, ofProgram, ofCard] = await readCredentials(wanted);
  const config = {
    ...(payee && { payee }),
    ...ofApp,
    ...entry,
    ...asCredentials(ofProgram),
    ...asCredentials(ofCard),
  };
  if (provider === Provider.STRIPE) return new StripeProvider(config, remoteService, showPage);
  if (provider === Provider.RADERURO) return new RaderUroProvider(config);
  if (!findTemplate(intentTemplates, method, provider)) {
    throw unconfigured(`No intent template for ${method}: "${provider}" is not provisioned for this payment method`);
  }
  return new GenericPaymentProvider(provider, { ...config, intentTemplates });
}
