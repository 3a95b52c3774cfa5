/** The words with which the person tells somebody of a gift, in whatever app they like. */
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { getPartyServices } from '@/core/services';
import { ShareMode } from '@/data/records/person/sharing';
import { shareOut } from '@/platform/share';
import { buildInstallLink } from './links';
import type { GivenThing } from './sharingService';

interface Invitation {
  readonly id: string;
  readonly name: string;
  readonly cardMasterId: string;
  readonly mode: ShareMode;
  /** Whom it greets, if it is a present. */
  readonly mobile?: string;
}

/** Friends are greeted as the phone's contacts call them; nobody by their number or by what is noted behind a name. */
async function greetingNameOf(mobile: string | undefined): Promise<string | undefined> {
  if (!mobile) return undefined;
  const contact = await getPartyServices()
    .contactService.getContactByMobile(mobile)
    .catch(() => undefined);
  return contact?.givenName;
}

/** Whoever closes the phone's share sheet has changed their mind; the gift stands. */
export async function inviteByMessage({ id, name, cardMasterId, mode, mobile }: Invitation): Promise<void> {
  const { eventEmitter, sharingService } = getPartyServices();
  const url = buildInstallLink(cardMasterId);
  const recipientName = mode === ShareMode.TRANSFER ? await greetingNameOf(mobile) : undefined;
  const present = recipientName ? 'transfer.item' : 'transfer.unnamed';
  const message = translate(`sharing.messages.${mode === ShareMode.TRANSFER ? present : mode}`, {
    recipientName,
    name,
    url,
  });
  const isSent = await shareOut({ title: translate('sharing.title'), message }).then(
    () => true,
    () => false,
  );
  if (!isSent || sharingService.isOver) return;
  const [sharing] = await sharingService.getExistingSharesForRecipient(id, { mobile });
  eventEmitter.emit(Events.SHARING_NOTIFICATION_SENT, { sharing }, 'invitation');
}

/** Lets the person write once more to somebody who has yet to look. */
export async function remindOfGift(thing: GivenThing, mode: string, mobile?: string): Promise<void> {
  const gift = await getPartyServices().sharingService.findGift(thing);
  const known = Object.values(ShareMode).find((one) => one === mode) ?? ShareMode.INVITE;
  if (gift) await inviteByMessage({ ...gift, mode: known, mobile });
}
