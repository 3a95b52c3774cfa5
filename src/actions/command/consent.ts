/**
 * The question before a page, or a code or a link that anybody can have written, does something in the person's
 * name. The server takes it for the person's own wish, and can't tell that a sticker on a lamp post wanted it.
 */
import { Events } from '@/core/events/catalogue';
import { listTexts, translate } from '@/core/i18n/translate';
import { formatCurrencyDisplay } from '@/core/money/money';
import type { PlainObject } from '@/core/util/objects';
import { getRealmInstance } from '@/data/database/handle';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { confirmPerson } from '@/data/secure/confirmPerson';
import type { ActionCommand } from '../types';

/** In words of its own: who gives something away is told what, and to whom. */
export interface Question {
  readonly title: string;
  readonly message: string;
}
export type Purpose = 'read' | 'change' | Question;
type Ask = (event: string, request: PlainObject) => Promise<PlainObject>;

/** Every question about money says this, whichever verb moves it. */
export const askForMoney = (amount: number, currency: string, recipient: string): Question => ({
  title: translate('payment.send.title', { amount: formatCurrencyDisplay(amount, currency) }),
  message: translate('payment.send.message', { recipient }),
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

export const brandNameOf = ({ brand, name }: Partial<CardMaster> = {}): string =>
  brand?.short || brand?.long || name || 'Orvik';

/** Says who asks and what for, as far as that can be told. */
export const isWanted = (
  purpose: Purpose,
  program: Partial<CardMaster> | undefined,
  command: ActionCommand,
  ask: Ask,
): Promise<boolean> =>
  isAgreed(
    typeof purpose === 'object'
      ? { ...purpose, message: `${purpose.message}\n${translate('actions.inYourName.trust')}` }
      : {
          title: titleOf(command),
          message: translate(`actions.inYourName.${purpose}`, { name: brandNameOf(program) }),
        },
    ask,
  );

const titleOf = ({ context }: ActionCommand): string =>
  translate(`actions.inYourName.${context?.asker?.open ?? 'page'}`);

async function isAgreed(question: Question, ask: Ask): Promise<boolean> {
  const { buttonIndex } = await ask(Events.UI_DIALOG_SHOW, {
    ...question,
    buttons: [{ text: translate('buttons.cancel'), style: 'cancel' }, { text: translate('buttons.confirm') }],
    custom: true,
  });
  return buttonIndex === 1 && confirmPerson({ promptMessage: translate('actions.inYourName.prompt') });
}
