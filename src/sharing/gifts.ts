/** What the person has given to somebody who has yet to take it: a card, an offer, a ticket. */
import { useEffect, useState } from 'react';
import { getPartyServices } from '@/core/services';
import { useRealmQuery } from '@/data/hooks/live';
import { ShareMode, type Sharing, SharingQuery } from '@/data/records/person/sharing';
import type { Results } from '@/platform/database/types';
import type { Contact } from './contacts/contacts';

const timeOf = ({ createdAt }: Sharing): number => createdAt.getTime();

/** The gift that it is now, among older invitations and gifts that were taken back. */
export const findTransfer = (sharings: readonly Sharing[]): Sharing | undefined =>
  sharings
    .filter(
      ({ mode, when, deletedAt }) => mode === ShareMode.TRANSFER && !when?.cancelled && !when?.declined && !deletedAt,
    )
    .sort((one, other) => timeOf(other) - timeOf(one))[0];

/** Who has declined it last; nobody once it is on its way to somebody else. */
export function findDecliner(sharings: readonly Sharing[]): string | undefined {
  const gifts = sharings.filter(({ mode }) => mode === ShareMode.TRANSFER);
  const last = gifts.sort((one, other) => timeOf(other) - timeOf(one))[0];
  return (last?.when?.declined && last.recipient?.name) || undefined;
}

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

/**
 * As the phone's own contacts show the person, where the app may read them; else as they show themselves to others.
 * Nothing for no number.
 */
export function useReceiver(mobile: string | null | undefined): Partial<Pick<Contact, 'name' | 'imageUrl'>> {
  const [found, setFound] = useState<{ readonly mobile: string; readonly contact: Contact }>();
  useEffect(() => {
    if (!mobile) return undefined;
    let isWanted = true;
    lookUp(mobile).then(
      (contact) => isWanted && setFound({ mobile, contact }),
      () => undefined,
    );
    return () => {
      isWanted = false;
    };
  }, [mobile]);
  return found && found.mobile === mobile ? found.contact : {};
}

async function lookUp(mobile: string): Promise<Contact> {
  const { contactService } = getPartyServices();
  const known = await contactService.getContactByMobile(mobile).catch(() => undefined);
  const stranger = { id: mobile, name: '', numbers: [{ label: '', number: mobile }], isTyped: true };
  return known?.imageUrl ? known : contactService.resolveContactProfile(known ?? stranger);
}
