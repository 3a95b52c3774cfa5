/** Ways to pay as people choose among them, and the settings that they come from. */
import type { PlainObject } from '@/core/util/objects';
import {
  isPartial,
  type PaymentAuthorizationType,
  type PaymentMethodType,
} from '@/settings/capabilities/paymentMethods';

/** How a program, a place or the app offers one method. Providers read further fields, such as keys. */
export type PaymentMethodConfig = PlainObject & {
  readonly provider?: string;
  /** Lower first; for the app's own candidates. */
  readonly priority?: number;
  readonly countries?: readonly string[];
  readonly currencyCode?: string;
  readonly authorize?: PaymentAuthorizationType;
  /** Any way to hand the goods over without it. */
  readonly fulfillments?: readonly string[];
  readonly increment?: number;
  readonly min?: number;
  readonly max?: number;
  /** Names of the balances that may pay; all without it. */
  readonly wallets?: readonly string[];
  readonly excludeCardMasterIds?: readonly string[];
};

/** In major units. */
export interface PaymentLimits {
  /** The smallest amount that is collected. */
  readonly min?: number;
  /** The most that vouchers and balances may cover together. */
  readonly max?: number;
  /** The most vouchers and balances in one payment; 9 without it. */
  readonly maxMethods?: number;
}

export type MethodConfigs = Readonly<Partial<Record<string, PaymentMethodConfig>>>;

export interface PaymentSettings {
  /** To whom the money goes. */
  readonly payee?: string;
  readonly config: MethodConfigs;
  readonly limits?: PaymentLimits;
  /** What providers without code of their own send and read, by method and provider ("alipay:mypay") or method. */
  readonly intentTemplates?: PlainObject;
}

export interface ResolvedPaymentConfiguration {
  readonly settings: PaymentSettings;
  readonly selectedTier: 'place' | 'cardmaster' | 'app';
}

/** One line of the choice: a way to pay, a saved card, a voucher or a card with a balance. */
export interface PaymentMethod {
  /** A voucher's offer or the id of the card that holds the balance; else made of type, provider and saved method. */
  readonly key: string;
  readonly type: PaymentMethodType;
  readonly provider: string;
  readonly name: string;
  /** A picture of the app, or the address of one. */
  readonly icon: number | { readonly uri: string };
  /** Balance or face value; 0 where the amount is open. */
  readonly amount: number;
  readonly currency: string;
  readonly currencySymbol?: string;
  readonly currencyPrecision?: number;
  readonly authorize?: PaymentAuthorizationType;
  /** Pays a part, beside another method. */
  readonly isPart: boolean;
  /** What it doesn't cover is lost. */
  readonly singleUse?: boolean;
  /** A card has to be added first. */
  readonly requiresSetup?: boolean;
  readonly payee?: string;
  readonly brandInfo?: PaymentBrand;
  readonly increment?: number;
  readonly min?: number;
  readonly max?: number;
  readonly endTime?: Date;
  /** Of a saved card, or of the card that holds the balance. */
  readonly last4?: string;
  readonly brand?: string;
  /** Of a saved card, where another one ends in the same digits. */
  readonly expiry?: string;
  readonly paymentMethodId?: string;
  readonly customerId?: string;
  /** The card that holds the balance. */
  readonly cardId?: string;
  readonly storedValueKind?: string;
}

/**
 * Whether it pays for money on a card. Balances and vouchers don't: where such money is sold for less than it is worth,
 * a card would top up the next one, and that one the first.
 */
export const paysForMoney = ({ type }: Pick<PaymentMethod, 'type'>): boolean => !isPartial(type);

export interface PaymentBrand {
  readonly short?: string;
  readonly long?: string;
  readonly color?: string;
  readonly logos?: readonly PlainObject[];
  readonly style?: PlainObject;
}

export interface PaymentMethodQuery {
  /** The card that is paid with or for. Without one its program is needed. */
  readonly cardId?: string;
  readonly cardMasterId?: string;
  readonly placeId?: string;
  readonly country?: string;
  /** The card's holder without it; "guest" for somebody without an account. */
  readonly personId?: string;
  readonly currency?: string;
  readonly fulfillmentType?: string;
  /**
   * Settings that an action brings, in the form of a program's `payments`. They choose among the methods
   * that there are, and may ask for more authorisation, never for less.
   */
  readonly explicitPayments?: PlainObject;
  /** Any without them. */
  readonly types?: readonly string[];
}
