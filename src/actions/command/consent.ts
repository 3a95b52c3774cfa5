/**
 * Questions before a page, or a code or a link that anybody can have written, does something for the person that they
 * wouldn't see, or couldn't take back. They name what it is about as the phone's own records have it.
 */
import { Events } from '@/core/events/catalogue';
import { listTexts, translate } from '@/core/i18n/translate';
import { formatCurrencyDisplay } from '@/core/money/money';
import type { PlainObject } from '@/core/util/objects';
import { onOneLine, truncate } from '@/core/util/text';
import { getRealmInstance } from '@/data/database/handle';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { confirmPerson } from '@/data/secure/confirmPerson';
import type { Asker } from '../asker';

export interface Question {
  readonly title: string;
  readonly message?: string;
  /** After a yes the phone asks who it is: a server takes what follows for the person's own wish. */
  readonly isForOwner?: true;
}

type Ask = (event: typeof Events.UI_DIALOG_SHOW, request: PlainObject) => Promise<PlainObject>;

const MOST_QUOTED = 100;
const QUOTES = /["“”„‟«»「」『』＂]/g;

/** Words from outside among the app's own: short, on one line, and unable to end the quotes in which they stand. */
export function quotable(text: string): string {
  return truncate(onOneLine(text).replace(QUOTES, "'"), MOST_QUOTED);
}

export const quote = (text: string): string => translate('actions.questions.quote', { text: quotable(text) });

interface Named {
  readonly brand?: { readonly short?: string | null; readonly long?: string | null } | null;
  readonly name?: string | null;
}

const nameOf = ({ brand, name }: Named = {}): string | null | undefined => brand?.short || brand?.long || name;

/** Of a program, or of a place. */
export const brandNameOf = (named?: Named): string => nameOf(named) || 'Orvik';

/** Above what others than the product say: a brand without a name would speak as the product. */
export const speakerNameOf = (program: Named | undefined): string =>
  nameOf(program) || translate('actions.unknownPage');

/** Every question about money says this, whichever verb moves it. */
export const askForMoney = (amount: number, currency: string, recipient: string): Question => ({
  title: translate('payment.send.title', { amount: formatCurrencyDisplay(amount, currency) }),
  message: translate('payment.send.message', { recipient }),
});

/** For a request of which nobody here can tell what it does. */
export const askToAct = (
  asker: Asker | undefined,
  program: Partial<CardMaster> | undefined,
  host: string,
): Question => ({
  title: translate(`actions.questions.act.${asker?.open ?? 'page'}`, { brand: brandNameOf(program) }),
  message: translate('actions.questions.act.message', { host }),
  isForOwner: true,
});

interface Recipient {
  readonly toCardId?: string;
  readonly toMobile?: string;
}

/** The person's own by what is printed on it. Of any other nobody here can say more than that it is none of theirs. */
function nameCard(id: string): string {
  const database = getRealmInstance();
  const own = database.objectForPrimaryKey<Card>('Card', id);
  if (!own || own.deletedAt) return translate('payment.send.toCard');
  const program = database.objectForPrimaryKey<CardMaster>('CardMaster', own.masterId) ?? undefined;
  const name = [brandNameOf(program), own.number?.slice(-4)].filter(Boolean).join(' ');
  return translate('payment.send.toOwnCard', { name });
}

/** Everybody who might get it. Of a number only its digits: a text could call it "your savings". */
export const nameRecipient = ({ toCardId, toMobile }: Recipient): string =>
  listTexts(toMobile?.replace(/[^\d+]/g, ''), toCardId && nameCard(toCardId));

export async function isWanted({ isForOwner, ...texts }: Question, ask: Ask): Promise<boolean> {
  const { buttonIndex } = await ask(Events.UI_DIALOG_SHOW, {
    ...texts,
    buttons: [
      { text: translate('buttons.cancel'), style: 'cancel' },
      { text: translate('buttons.confirm'), isToBeRead: true },
    ],
    custom: true,
    isForOthers: true,
  });
  if (buttonIndex !== 1) return false;
  return !isForOwner || confirmPerson({ promptMessage: translate('actions.inYourName.prompt') });
}
