/** The words with which the person tells somebody of a gift, in whatever app they like. */
import { translate } from '@/core/i18n/translate';
import { getPartyServices } from '@/core/services';
import { ShareMode } from '@/data/records/person/sharing';
import { shareOut } from '@/platform/share';
import { getInitials } from '@/settings/person/names';
import { buildInstallLink } from './links';
import type { GivenThing } from './sharingService';

interface Invitation {
  readonly name: string;
  readonly cardMasterId: string;
  readonly mode: ShareMode;
  readonly recipientName: string;
}

/** Whoever closes the phone's share sheet has changed their mind; the gift stands. */
export async function inviteByMessage({ name, cardMasterId, mode, recipientName }: Invitation): Promise<void> {
  const url = buildInstallLink(cardMasterId);
  // Nobody is greeted by their number.
  const transfer = getInitials(recipientName) ? 'transfer.item' : 'transfer.unnamed';
  const key = mode === ShareMode.TRANSFER ? transfer : mode;
  const message = translate(`sharing.messages.${key}`, { recipientName, name, url });
  await shareOut({ title: translate('sharing.title'), message }).catch(() => undefined);
}

/** Lets the person write once more to somebody who has yet to look. */
export async function remindOfGift(thing: GivenThing, mode: string, recipientName: string): Promise<void> {
  const gift = await getPartyServices().sharingService.findGift(thing);
  const known = Object.values(ShareMode).find((one) => one === mode) ?? ShareMode.INVITE;
  if (gift) await inviteByMessage({ ...gift, mode: known, recipientName });
}
