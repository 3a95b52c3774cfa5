/** An offer as its holder gets it, whether the world begins with it or a call issues it. */
import { isObject, type PlainObject } from '@/core/util/objects';
import type { Row } from '../records';
import { iso, worldId } from './ids';

export interface Discount {
  kind: 'percentage' | 'fixed';
  value: number;
  /** What it is taken off, and when: conditions on the bag and on its items. */
  qualifiers?: PlainObject;
  /** One piece for nothing, rather than all of them. */
  entitled?: PlainObject;
}

/** Off everything at once, and together with others. */
const USUAL = {
  use: 'combine',
  targetType: 'item',
  targetSelection: 'all',
  allocation: { method: 'across', limit: 1 },
  qualifiers: {},
};

export const isDiscount = (value: unknown): value is Discount =>
  isObject(value) && typeof value.value === 'number' && (value.kind === 'percentage' || value.kind === 'fixed');

/** By language, what the brand says of the voucher there. */
export type Translations = Readonly<Record<string, { readonly title: string; readonly description: string }>>;

const translated = (translations: Translations) =>
  Object.fromEntries(
    Object.entries(translations).map(([language, words]) => [language, { ...words, name: words.title }]),
  );

export interface Voucher {
  id: string;
  masterId: string;
  merchantId: string;
  /** The brand's name. */
  brand: string;
  personId: string;
  cardId: string;
  image: string;
  kind: string;
  title: string;
  description: string;
  issuedAt: number;
  startsAt: number;
  endsAt: number;
  discount?: Discount;
  translations?: Translations;
}

export function voucherRow({ image, title, issuedAt, startsAt, endsAt, discount, ...given }: Voucher): Row {
  const { translations = {}, ...voucher } = given;
  const code = worldId('code', voucher.id).slice(0, 10).toUpperCase();
  const issued = iso(issuedAt);
  return {
    ...voucher,
    _model: 'offer',
    name: title,
    title,
    images: [{ url: image }],
    globalize: { default: 'en', t: translated(translations) },
    visible: true,
    terms: 'One use for each member. Not together with other offers.',
    state: 'active',
    startTime: iso(startsAt),
    endTime: iso(endsAt),
    barcode: code,
    barcodeType: 'CODE128',
    code: { store: code, instore: code, online: code },
    redemption: { limit: 1, remain: 1, multiple: false, channels: ['store', 'orvik'] },
    when: { issued, received: issued },
    shareModes: voucher.kind === 'voucher' ? ['transfer'] : [],
    ...(discount && {
      discount: { id: worldId('discount', voucher.id), name: title, currency: 'SGD', ...USUAL, ...discount, style: {} },
    }),
  };
}
