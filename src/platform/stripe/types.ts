/** Whose money it is. A brand has an account of its own under the app's key. */
export interface StripeMerchant {
  /** By which Apple knows who takes the money. */
  readonly merchantIdentifier?: string;
  readonly publishableKey: string;
  readonly stripeAccount?: string;
}

/** What the phone's wallet shows. */
export interface WalletSheet {
  readonly testEnv: boolean;
  readonly merchantName: string;
  readonly merchantCountryCode: string;
  readonly currencyCode: string;
  /** In the currency's smallest unit, as Google wants it. */
  readonly amount: number;
  /** The same as Apple does, such as "12.50". */
  readonly price: string;
}

interface CardSheet {
  readonly merchantName: string;
  readonly returnURL: string;
  readonly fontScale: number;
  readonly buttonHeight: number;
  readonly buttonRadius: number;
}

export interface StripeCard {
  readonly paymentMethodId: string;
  readonly brand?: string;
  readonly last4?: string;
  readonly expMonth?: number;
  readonly expYear?: number;
  readonly funding?: string;
  readonly country?: string;
  readonly threeDSecureSupported?: boolean;
}

interface FailureFacts {
  readonly code?: string;
  readonly type?: string;
  readonly declineCode?: string;
  readonly stripeErrorCode?: string;
  readonly localizedMessage?: string;
  readonly message?: string;
}

/** The processor quotes what it was asked about, and whoever knows a client secret can go on with the payment. */
const withoutSecrets = (text = ''): string => text.replace(/_secret_\w+/g, '_secret');

/** The code is "Canceled" when the person has closed a sheet, "Timeout" when nobody has answered. */
export class StripeFailure extends Error {
  override readonly name = 'StripeFailure';
  readonly code: string | undefined;
  readonly type: string | undefined;
  readonly declineCode: string | undefined;
  readonly stripeErrorCode: string | undefined;
  readonly localizedMessage: string;

  constructor({ code, type, declineCode, stripeErrorCode, localizedMessage, message }: FailureFacts) {
    super(withoutSecrets(message));
    this.code = code;
    this.type = type;
    this.declineCode = declineCode;
    this.stripeErrorCode = stripeErrorCode;
    this.localizedMessage = withoutSecrets(localizedMessage);
  }
}

export type StripePaymentType = 'Card' | 'Alipay' | 'GrabPay';

/** Statuses come in lower case without separators, such as "requirescapture". Failures are `StripeFailure`s. */
export interface StripeSession {
  /** Goes to the bank's page or the wallet's app where it has to, and comes back. */
  confirm(clientSecret: string, type: StripePaymentType, paymentMethodId?: string): Promise<string>;
  /** Asks the person to prove at their bank that it is them. */
  runNextAction(clientSecret: string): Promise<string>;
  confirmInWallet(clientSecret: string, sheet: WalletSheet): Promise<void>;
  /** The person chooses a card in the wallet, and nothing is taken yet. */
  chooseInWallet(sheet: WalletSheet): Promise<string | undefined>;
  /** The person enters a card; the id by which it is known. */
  enterCard(clientSecret: string, sheet: CardSheet): Promise<string | undefined>;
  keepCard(clientSecret: string, paymentMethodId: string): Promise<StripeCard | undefined>;
}

export interface Stripe {
  /**
   * Works for one merchant. The library knows a single one at a time, also while the person is at their bank,
   * so whoever comes meanwhile waits.
   */
  use<Answer>(merchant: StripeMerchant, work: (session: StripeSession) => Promise<Answer>): Promise<Answer>;
}
