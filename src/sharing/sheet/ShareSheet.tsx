/** Lets the person choose who gets it, and sends it. */
import { useCallback, useEffect, useMemo, useState } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getPartyServices } from '@/core/services';
import type { Asking } from '@/shared/ui/modals/askInSheet';
import type { SheetOptions } from '@/shared/ui/modals/types';
import type { Contact } from '../contacts/contacts';
import { useSharings } from '../gifts';
import { type Gift, outlineOf, type Receipt, type Recipient } from '../sharingService';
import { ContactConfirmationDialog } from './ContactConfirmationDialog';
import { ContactListStep } from './ContactListStep';
import { FooterButton, useFooterReserve } from './FooterButton';

export const SHEET: SheetOptions = {
  snapPoints: ['100%'],
  enableDynamicSizing: false,
  contentScroll: false,
  hideHandle: false,
  backdropPressBehavior: 'close',
};

interface ShareSheetProps extends Asking<readonly Receipt[]> {
  readonly heading: string;
  readonly gift: Gift;
  /** How many people; a single one is sent to at once. */
  readonly limit: number;
  /** `seen` outlines the gifts that were shown then. Null when the sheet is to stay. */
  readonly onSend: (recipients: readonly Recipient[], seen: string) => Promise<readonly Receipt[] | null>;
}

const toRecipient = ({ name, numbers }: Contact): Recipient => ({ name, mobile: numbers[0]?.number ?? '' });

export function ShareSheet({ heading, gift, limit, onSend, onAnswer, onClose, setFooter }: ShareSheetProps) {
  const { t } = useTranslation();
  const userCountry = useMemo(() => getPartyServices().contactService.getCountry(), []);
  const [chosen, setChosen] = useState<readonly Contact[]>([]);
  const [isSending, setSending] = useState(false);
  const isSeveral = limit > 1;
  const sharings = useSharings(gift.id);
  const seen = outlineOf(sharings);
  const sharedNumbers = sharings.flatMap(({ when, recipient }) =>
    when?.cancelled || when?.declined ? [] : (recipient?.mobile ?? []),
  );

  const send = useCallback(
    async (people: readonly Contact[]) => {
      setSending(true);
      const receipts = await onSend(people.map(toRecipient), seen);
      if (receipts) onAnswer(receipts);
      else setSending(false);
    },
    [onSend, onAnswer, seen],
  );

  const confirm = async (contact: Contact): Promise<void> => {
    const answer = await ContactConfirmationDialog.show(contact, { userCountry, isChoice: isSeveral });
    if (!answer.confirmed) return;
    const { phone } = answer;
    const picked = { ...contact, numbers: [phone, ...contact.numbers.filter((other) => other !== phone)] };
    if (isSeveral) setChosen((before) => [...before.filter(({ id }) => id !== picked.id), picked]);
    else await send([picked]);
  };

  const hasFooter = isSeveral && chosen.length > 0;
  const title = t('sharing.shareSelected', { count: chosen.length });
  useEffect(() => {
    const button = <FooterButton title={title} loading={isSending ? {} : null} onPress={() => send(chosen)} />;
    setFooter(hasFooter ? button : null);
  }, [setFooter, hasFooter, title, isSending, send, chosen]);

  return (
    <ContactListStep
      title={heading}
      subject={gift.name}
      userCountry={userCountry}
      sharedNumbers={sharedNumbers}
      multiSelect={isSeveral}
      limit={limit}
      selectedContacts={chosen}
      onSelectionChange={setChosen}
      onSelectContact={confirm}
      onClose={onClose}
      sendingLabel={isSending ? t('sharing.sending') : undefined}
      footerInset={useFooterReserve()}
    />
  );
}
