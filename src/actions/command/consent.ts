/**
 * The question before a code or a link that anybody can have written does something in the person's name. The
 * server takes it for the person's own wish, and can't tell that a sticker on a lamp post wanted it.
 */
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import type { PlainObject } from '@/core/util/objects';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { confirmPerson } from '@/data/secure/confirmPerson';
import type { ActionCommand, ResolvedActionContext } from '../types';

export type Purpose = 'read' | 'change' | 'pay';
type Ask = (event: string, request: PlainObject) => Promise<PlainObject>;

const nameOf = ({ brand, name }: Partial<CardMaster> = {}): string => brand?.short || brand?.long || name || 'Orvik';

/** Says who asks and what for, as far as that can be told. */
export async function isWanted(
  purpose: Purpose,
  { context }: ActionCommand,
  { cardMaster }: ResolvedActionContext,
  ask: Ask,
): Promise<boolean> {
  const isLink = context?.asker?.open === 'link';
  const { buttonIndex } = await ask(Events.UI_DIALOG_SHOW, {
    title: translate(isLink ? 'actions.inYourName.link' : 'actions.inYourName.code'),
    message: translate(`actions.inYourName.${purpose}`, { name: nameOf(cardMaster) }),
    buttons: [{ text: translate('buttons.cancel'), style: 'cancel' }, { text: translate('buttons.confirm') }],
    custom: true,
  });
  return buttonIndex === 1 && confirmPerson({ promptMessage: translate('actions.inYourName.prompt') });
}
