/** What the person has given to somebody who has yet to take it: a card, an offer, a ticket. */
import { useEffect, useState } from 'react';
import { getPartyServices } from '@/core/services';
import { ShareMode, type Sharing } from '@/data/records/person/sharing';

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

/** As the phone's own contacts show the person, where the app may read them. */
export function useContactPhoto(mobile: string | null | undefined): string | undefined {
  const [found, setFound] = useState<{ readonly mobile: string; readonly imageUrl?: string }>();
  useEffect(() => {
    if (!mobile) return undefined;
    let isWanted = true;
    getPartyServices()
      .contactService.getContactByMobile(mobile)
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
