/** What the person has given to somebody who has yet to take it: a card, an offer, a ticket. */
import { useEffect, useState } from 'react';
import { translate } from '@/core/i18n/translate';
import { getPartyServices } from '@/core/services';
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { ShareMode, type Sharing } from '@/data/records/person/sharing';
import { shareOut } from '@/platform/share';

const timeOf = ({ createdAt }: Sharing): number => createdAt.getTime();

/**
 * The gift that it is now, among older invitations and gifts that were taken back. Absent also when it
 * was sent from another phone and has not arrived here yet.
 */
export function findTransfer({ sharings }: { readonly sharings: readonly Sharing[] }): Sharing | undefined {
  return [...sharings]
    .filter(
      ({ mode, when, deletedAt }) => mode === ShareMode.TRANSFER && !when?.cancelled && !when?.declined && !deletedAt,
    )
    .sort((one, other) => timeOf(other) - timeOf(one))[0];
}

/** Lets the person write to the recipient, with the link by which the brand's card is taken. */
export async function remindOfGift(recipientName: string, name: string, cardMasterId: string): Promise<void> {
  const url = `${BASE_SETTINGS.App.installLink.baseUrl}/${cardMasterId.slice(-6)}`;
  const message = translate('sharing.messages.transfer.item', { recipientName, name, url });
  // Whoever closes the sheet has changed their mind.
  await shareOut({ title: translate('sharing.title'), message }).catch(() => undefined);
}

/** As the phone's own contacts show the person, where the app may read them. */
export function useContactPhoto(mobile: string | null | undefined): string | undefined {
  const [found, setFound] = useState<{ readonly mobile: string; readonly imageUrl?: string }>();
  useEffect(() => {
    if (!mobile) return undefined;
    let isWanted = true;
    getPartyServices()
      .cardSharing.getContactByMobile(mobile)
      .then(
        (contact) => isWanted && setFound({ mobile, imageUrl: contact?.imageUrl }),
        () => undefined,
      );
    return () => {
      isWanted = false;
    };
  }, [mobile]);
  return found?.mobile === mobile ? found?.imageUrl : undefined;
}
