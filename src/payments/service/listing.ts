/** The ways in which somebody can pay for something: what the phone and the shop have in common, and what they hold. */

import { getCardThumbnail } from '@/cards/cardThumbnail';
import { translate, translateFromData } from '@/core/i18n/translate';
import { translateEntity } from '@/core/i18n/translateEntity';
import { notationFor, requireCurrency } from '@/core/money/money';
import { Provider } from '@/core/providers/vocabulary';
import { addZero } from '@/core/time/hourMinute';
import { getField, getText, type PlainObject } from '@/core/util/objects';
import { type Card, holdsMoney, isCardTaken, isCardUsable, stepOf } from '@/data/records/cards/card';
import { type CardMaster, StepType } from '@/data/records/cards/cardMaster';
import type { Offer } from '@/data/records/offers/offer';
import { isOfferShown } from '@/data/records/offers/offerQuery';
import { isSpendable } from '@/data/records/offers/offerState';
import { DiscountKind } from '@/data/records/offers/offerVocabulary';
import { PAYMENT_AUTHORIZATION_DEFAULTS, type PaymentMethodType } from '@/settings/capabilities/paymentMethods';
import type { PaymentBrand, PaymentMethod, PaymentMethodConfig } from '../methods';
import type { SavedPaymentMethod } from '../payment';
import { getPaymentMethodIcon } from '../paymentIcons';

export const brandOf = (master: CardMaster | null): PaymentBrand | undefined => {
  const { short, long, color, logos, style } = master?.brand ?? {};
  if (!short && !long) return undefined;
  return {
    short: short ?? undefined,
    long: long ?? undefined,
    color: color ?? undefined,
    logos: logos?.map(({ front, standard, thumbnail }) => ({ front, standard, thumbnail })),
    style: style ? { font: style.font, light: { ...style.light }, dark: { ...style.dark } } : undefined,
  };
};

const nameOf = (type: string): string => translateFromData(`payment.types.${type}`, { defaultValue: type });

interface Configured {
  readonly type: PaymentMethodType;
  readonly config: PaymentMethodConfig;
  readonly currency: string;
  readonly master: CardMaster | null;
  readonly payee?: string;
}

export function toConfiguredMethod({ type, config, currency, master, payee }: Configured): PaymentMethod {
  const { provider = '', authorize, increment, min, max } = config;
  const { symbol, precision } = notationFor(currency, {
    code: getText(master?.payments, 'currency.code'),
    symbol: getText(master?.payments, 'currency.symbol'),
    precision: getField(master?.payments, 'currency.precision', 'number'),
  });
  return {
    key: `${type}-${provider}`,
    type,
    provider,
    name: nameOf(type),
    icon: getPaymentMethodIcon(type),
    amount: 0,
    currency,
    currencySymbol: symbol,
    currencyPrecision: precision,
    authorize: authorize ?? PAYMENT_AUTHORIZATION_DEFAULTS[type],
    isPart: false,
    brandInfo: brandOf(master),
    payee,
    increment,
    min,
    max,
  };
}

/** As it stands on the card. */
export function expiryDateOf({ expiryMonth: month, expiryYear: year }: SavedPaymentMethod): string | undefined {
  return month && year ? `${addZero(Number(month))}/${String(year).slice(-2)}` : undefined;
}

/** Of two cards with the same last digits, what tells them apart. */
export const findDifference = (card: SavedPaymentMethod, cards: readonly SavedPaymentMethod[]): string | undefined =>
  cards.some(({ id, lastFourDigits }) => id !== card.id && lastFourDigits === card.lastFourDigits)
    ? expiryDateOf(card)
    : undefined;

export function toSavedCardMethod(
  method: PaymentMethod,
  saved: SavedPaymentMethod,
  all: readonly SavedPaymentMethod[],
): PaymentMethod {
  const { id, provider, brand, displayName, lastFourDigits: last4, paymentMethodId, customerId } = saved;
  return {
    ...method,
    last4,
    paymentMethodId,
    customerId,
    brand,
    expiry: findDifference(saved, all),
    key: `card-${provider}-${id}`,
    name: last4 ? `${brand ?? nameOf('card')} •••• ${last4}` : displayName || nameOf('card'),
  };
}

export function isPayingVoucher(offer: Offer): boolean {
  const { value, kind } = offer.discount ?? {};
  const now = new Date();
  return (
    isOfferShown(offer, now) &&
    isSpendable(offer, now) &&
    Boolean(offer.options?.payment) &&
    (value ?? 0) > 0 &&
    kind === DiscountKind.FIXED
  );
}

export function toVoucherMethod(offer: Offer, { increment, min, max }: PaymentMethodConfig, brandInfo?: PaymentBrand) {
  const picture = offer.images[0]?.url;
  const method: PaymentMethod = {
    key: offer.id,
    type: 'voucher',
    provider: Provider.RADERURO,
    name: translateEntity(offer, 'title') || nameOf('voucher'),
    icon: picture ? { uri: picture } : getPaymentMethodIcon('voucher'),
    amount: offer.discount?.value ?? 0,
    currency: requireCurrency(offer.discount?.currency, `PaymentService.getVoucherMethods offer=${offer.id}`),
    isPart: true,
    singleUse: offer.redemption?.limit === 1,
    endTime: offer.endTime ?? undefined,
    brandInfo,
    increment,
    min,
    max,
  };
  return method;
}

/** Ready to be used, and worth something. */
export function isPayingCard(card: Card): boolean {
  const isReady = stepOf(card) === StepType.DONE && isCardTaken(card);
  return isCardUsable(card) && isReady && holdsMoney(card);
}

const KINDS = {
  giftcard: 'payment.balances.giftcard',
  storecredits: 'payment.balances.storecredits',
  crypto: 'payment.balances.crypto',
  wallet: 'payment.balances.wallet',
} as const;
const isKind = (kind: string): kind is keyof typeof KINDS => Object.hasOwn(KINDS, kind);

const kindName = (kind: string): string => translate(isKind(kind) ? KINDS[kind] : 'payment.balances.other');

export function toBalanceMethod(card: Card, master: CardMaster | null, config: PaymentMethodConfig): PaymentMethod {
  const { increment, min, max } = config;
  const { kind, name, singleUse = false, currency: usual } = master?.storedValue ?? {};
  const currency = card.storedValue?.currency ?? usual;
  const thumbnail = getCardThumbnail(card, master);
  const brandInfo = brandOf(master);
  return {
    key: card.id,
    cardId: card.id,
    type: 'storedvalue',
    provider: Provider.RADERURO,
    name: name || card.displayName || kindName(kind ?? ''),
    icon: thumbnail ? { uri: thumbnail } : getPaymentMethodIcon('storedvalue'),
    amount: card.storedValue?.balance ?? 0,
    currency: requireCurrency(currency?.code, `PaymentService.getStoredValueMethods card=${card.id}`),
    currencySymbol: currency?.symbol || undefined,
    currencyPrecision: currency?.precision ?? 2,
    isPart: !singleUse,
    singleUse,
    storedValueKind: kind ?? undefined,
    endTime: card.endTime ?? undefined,
    last4: (card.number || card.id).slice(-4),
    brand: brandInfo?.long ?? brandInfo?.short,
    brandInfo,
    increment,
    min,
    max,
  };
}

/** Money that the person has at a brand, on a card or as a voucher. */
export const isHeld = ({ type }: PaymentMethod): boolean => type === 'voucher' || type === 'storedvalue';

/** Parts first, those that end soonest before those that end later; who has no end keeps their place. */
export function inOrder(ready: readonly PaymentMethod[], toSetUp: readonly PaymentMethod[]): PaymentMethod[] {
  const held = ready.filter(isHeld);
  const dated = held
    .filter(({ endTime }) => endTime)
    .sort((first, second) => Number(first.endTime) - Number(second.endTime));
  const sorted = held.map((method) => (method.endTime ? (dated.shift() ?? method) : method));
  return [...sorted, ...ready.filter((method) => !isHeld(method)), ...toSetUp];
}

/**
 * What an action says of the methods: it leaves out those that it doesn't name, and may ask for more before they
 * are used. Whoever wrote it can't take a question away.
 */
export function narrow(methods: readonly PaymentMethod[], explicit: PlainObject | undefined): readonly PaymentMethod[] {
  const wanted = getField(explicit, 'methods', 'object');
  if (!wanted) return methods;
  return methods
    .filter(({ type }) => Object.hasOwn(wanted, type) && wanted[type])
    .map((method) => {
      const authorize = getText(wanted[method.type], 'authorize');
      const isMore = (method.authorize ?? 'none') === 'none' && (authorize === 'biometric' || authorize === 'scan');
      return isMore ? { ...method, authorize } : method;
    });
}
