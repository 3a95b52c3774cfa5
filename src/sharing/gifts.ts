/** What the person has given to somebody who has yet to take it: a card, an offer, a ticket. */
import { useEffect, useState } from 'react';
import { getPartyServices } from '@/core/services';
import { useRealmQuery } from '@/data/hooks/live';
import { ShareMode, type Sharing, SharingQuery } from '@/data/records/person/sharing';
import type { Results } from '@/platform/database/types';

const timeOf = ({ createdAt }: Sharing): number => createdAt.getTime();

/** The gift that it is now, among older invitations and gifts that were taken back. */
export const findTransfer = (sharings: readonly Sharing[]): Sharing | undefined =>
  sharings
    .filter(
      ({ mode, when, deletedAt }) => mode === ShareMode.TRANSFER && !when?.cancelled && !when?.declined && !deletedAt,
    )
    .sort((one, other) => timeOf(other) - timeOf(one))[0];

/** With whom a card or an offer is shared, in the order of sharing; nothing without an id. */
export const useSharings = (entityId: string | undefined): Results<Sharing> =>
  useRealmQuery<Sharing>(
    'Sharing',
    (all) =>
      entityId
        ? all.filtered(`${SharingQuery.ofEntity} && deletedAt == null`, entityId).sorted('createdAt')
        : all.filtered('FALSEPREDICATE'),
    [entityId],
  );

/** Absent also when it was sent from another phone and has not arrived here yet. */
export const useTransfer = (entityId: string | undefined): Sharing | undefined =>
  findTransfer([...useSharings(entityId)]);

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
