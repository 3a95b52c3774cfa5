/**
 * Calls that speak in the person's name. The server takes them for the person's own, so it can't tell that a
 * code on a lamp post wanted them.
 */
import { Events } from '@/core/events/catalogue';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { translate } from '@/core/i18n/translate';
import { isObject, type PlainObject } from '@/core/util/objects';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { confirmPerson } from '@/data/secure/confirmPerson';
import type { CommandRun } from '../../command/baseCommand';

const ID = /\b[\da-f]{24}\b/gi;
const ABOUT_MONEY = /(^|\/)(orders|paid|pay|payments|transfers)(\/|$)/i;

function idsIn(value: unknown): string[] {
  if (typeof value === 'string') return value.match(ID) ?? [];
  if (Array.isArray(value)) return value.flatMap(idsIn);
  return isObject(value) ? Object.values(value).flatMap(idsIn) : [];
}

/** Whatever in a request may name a card, also in the middle of an address. */
export const namedIn = (request: unknown): readonly string[] => [...new Set(idsIn(request))];

function purposeOf(address: string, method: string | undefined): TranslationKey {
  if (method?.toUpperCase() === 'GET') return 'actions.inYourName.read';
  return ABOUT_MONEY.test(address.replace(/[?#].*/, '')) ? 'actions.inYourName.pay' : 'actions.inYourName.change';
}

const nameOf = ({ brand, name }: Partial<CardMaster> = {}): string => brand?.short || brand?.long || name || 'Orvik';

/** Says who asks and what for, as far as that can be told. */
export async function isWanted(
  { address, method }: { readonly address: string; readonly method?: string },
  { command, context }: CommandRun,
  ask: (event: string, request: PlainObject) => Promise<PlainObject>,
): Promise<boolean> {
  const isLink = command.context?.asker?.open === 'link';
  const { buttonIndex } = await ask(Events.UI_DIALOG_SHOW, {
    title: translate(isLink ? 'actions.inYourName.link' : 'actions.inYourName.code'),
    message: translate(purposeOf(address, method), { name: nameOf(context.cardMaster) }),
    buttons: [{ text: translate('buttons.cancel'), style: 'cancel' }, { text: translate('buttons.confirm') }],
    custom: true,
  });
  return buttonIndex === 1 && confirmPerson({ promptMessage: translate('actions.inYourName.prompt') });
}
