import type { TranslationKey } from '@/core/i18n/tables/en/table';
import type { Translate } from '@/core/i18n/translate';
import type { PaymentMethod } from '../methods';

const KINDS: Readonly<Partial<Record<string, TranslationKey>>> = {
  storedvalue: 'payment.types.storedvalue',
  voucher: 'payment.types.voucher',
  card: 'payment.types.card',
  alipay: 'payment.types.alipay',
  manual: 'payment.types.manual',
};

type Labelled = Pick<PaymentMethod, 'type' | 'name' | 'last4' | 'storedValueKind'>;

/** A balance is known by whose card it lies on: the card itself bears its holder's name. */
export const getKnownName = ({ cardId, brandInfo, name }: PaymentMethod): string =>
  (cardId && brandInfo?.short) || name;

/** What a method is, in a word: not whose, nor what it is worth. */
export function getDisplayLabel({ type, name, last4, storedValueKind }: Labelled, translate: Translate): string {
  if (type === 'card' && last4) return translate('payment.cardDisplay.maskedNumber', { last4 });
  if (storedValueKind === 'giftcard') return translate('payment.balances.giftcard');
  const kind = KINDS[type];
  return kind ? translate(kind) : name;
}
