/**
 * What calls of the catalogue take from the person and give to others, in the words in which the person is asked. The
 * sums are read as the server will read them; a call that doesn't say them clearly gets no question, and isn't made.
 */
import { listTexts, translate } from '@/core/i18n/translate';
import type { CallPath } from '@/core/settings/endpoints';
import type { Card } from '@/data/records/cards/card';
import { type CardMaster, currencyCodeOf } from '@/data/records/cards/cardMaster';
import type { Offer } from '@/data/records/offers/offer';
import { askForMoney, brandNameOf, nameRecipient, type Question } from '../../command/consent';
import { currencyIn } from '../../command/currency';
import { asWritten, type CommandData, numberIn, recordsIn, textIn } from '../../command/data';

/** What the call's path names, as far as the phone knows it. */
export interface Named {
  readonly program?: CardMaster;
  readonly card?: Card;
  readonly offer?: Offer;
}

type Read = (body: CommandData | undefined, named: Named) => Question | undefined;

/** Not the call's own word first: five hundred yen look like less than five hundred dollars. */
const currencyOf = (body: CommandData | undefined, { card, program }: Named): string =>
  card?.storedValue?.currency?.code ??
  program?.storedValue?.currency?.code ??
  (program && currencyCodeOf(program)) ??
  currencyIn(body, 'order.currency') ??
  '';

/** A sum without a currency says nothing. */
const asMoney = (amount: number, currency: string, recipient: string): Question | undefined =>
  amount > 0 && currency && recipient ? askForMoney(amount, currency, recipient) : undefined;

const transfer: Read = (body, named) => {
  const recipient = nameRecipient({ toCardId: textIn(body, 'toCardId'), toMobile: textIn(body, 'toMobile') });
  return asMoney(numberIn(body, 'amount') ?? 0, currencyOf(body, named), recipient);
};

const payment: Read = (body, named) => {
  const parts = recordsIn(body, 'payments').map((part) =>
    'amount' in asWritten(part) ? (numberIn(part, 'amount') ?? Number.NaN) : 0,
  );
  const paid = parts.every((part) => part >= 0) ? parts.reduce((sum, part) => sum + part, 0) : Number.NaN;
  // Servers go by one of them or another, and none takes more than is shown.
  const amount = Math.max(paid, numberIn(body, 'order.totalPrice') ?? 0, numberIn(body, 'request.amount') ?? 0);
  return asMoney(amount, currencyOf(body, named), brandNameOf(named.program));
};

const share: Read = (body, { card, offer, program }) => {
  const names = recordsIn(body, 'recipients').map((one) => nameRecipient({ toMobile: textIn(one, 'mobile') }));
  if (names.length === 0 || !names.every(Boolean)) return undefined;
  const name = listTexts(...names);
  const { balance, currency } = card?.storedValue ?? {};
  if (balance && textIn(body, 'mode') === 'transfer') return asMoney(balance, currency?.code ?? '', name);
  return { title: translate('sharing.sendTo', { name }), message: offer?.title || brandNameOf(program) };
};

const GIVEN_AWAY: Readonly<Partial<Record<string, Read>>> = {
  'Cards.paySend': transfer,
  'Cards.pay': payment,
  'Cards.payIntent': payment,
  'Cards.orderPay': payment,
  'CardMaster.orderCreateWithPayment': payment,
  'Cards.shareToMany': share,
  'Offer.shareToMany': share,
} satisfies Partial<Record<CallPath, Read>>;

/** Nothing where something is given away, and the call doesn't say clearly what and to whom; "unsaid" for all others. */
export function purposeOf(name = '', body: CommandData | undefined, named: Named): Question | 'unsaid' | undefined {
  const isPaidOrder = name === 'Cards.order' && recordsIn(body, 'payments').length > 0;
  const read = isPaidOrder ? payment : GIVEN_AWAY[name];
  if (!read) return 'unsaid';
  const question = read(body, named);
  return (
    question && {
      ...question,
      message: `${question.message}\n${translate('actions.inYourName.trust')}`,
      isForOwner: true,
    }
  );
}
