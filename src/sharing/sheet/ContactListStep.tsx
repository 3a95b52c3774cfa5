/** Whom it goes to: somebody of the phone's contacts, or a number that is typed in. */

import { BottomSheetFlatList, type BottomSheetFlatListMethods } from '@gorhom/bottom-sheet';
import { type Dispatch, type SetStateAction, useDeferredValue, useEffect, useMemo, useRef, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { Service } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getPartyServices } from '@/core/services';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Header } from '@/shared/ui/headers/Header';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { AnnouncedText } from '@/shared/ui/primitives/Announced';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { SearchBar } from '@/shared/ui/search/SearchBar';
import { SCROLLVIEW_PROPS } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { type Contact, markSharedContacts, searchContacts, typedContact } from '../contacts/contacts';
import { isSelfShare } from '../rules';
import { ChosenContacts } from './ChosenContacts';
import { ContactRow } from './ContactRow';
import { ContactShapes } from './ContactShapes';
import { useContacts } from './useContacts';

const NOBODY: readonly Contact[] = [];

interface ContactListStepProps {
  readonly title: string;
  /** What they are to get. */
  readonly subject?: string;
  /** Numbers without a country code are read as ones of it. */
  readonly userCountry: string;
  /** In place of those of the phone. */
  readonly contacts?: readonly Contact[];
  /** Numbers of those who have it already. */
  readonly sharedNumbers?: readonly string[];
  readonly multiSelect?: boolean;
  readonly limit?: number;
  readonly selectedContacts?: readonly Contact[];
  readonly onSelectionChange?: Dispatch<SetStateAction<readonly Contact[]>>;
  /** A choice that the caller settles: of a single one, and of one of several numbers. */
  readonly onSelectContact: (contact: Contact) => unknown;
  readonly onClose: () => void;
  /** Shown while it is being sent; nobody can be chosen then. */
  readonly sendingLabel?: string;
  /** Kept free below the last row. */
  readonly footerInset?: number;
}

export function ContactListStep({
  title,
  subject,
  userCountry,
  contacts: given,
  sharedNumbers = [],
  multiSelect = false,
  limit = Number.POSITIVE_INFINITY,
  selectedContacts = NOBODY,
  onSelectionChange = () => undefined,
  onSelectContact,
  onClose,
  sendingLabel,
  footerInset,
}: ContactListStepProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const { hasFailed, reload, showMore, allow, ...phone } = useContacts(given === undefined);
  const contacts = useReceivers(given ?? phone.contacts, sharedNumbers);
  const [query, setQuery] = useState('');
  const wanted = useDeferredValue(query);
  const [typed, setTyped] = useState(NOBODY);
  const [isRefreshing, setRefreshing] = useState(false);
  const list = useRef<BottomSheetFlatListMethods>(null);

  const shown = useMemo(() => searchContacts(contacts ?? [], wanted, userCountry), [contacts, wanted, userCountry]);
  const shownTyped = searchContacts(typed, wanted, userCountry);
  const isFound = shown.length + shownTyped.length > 0;
  const stranger = wanted.trim() && !isFound ? typedContact(wanted, userCountry) : undefined;
  const isOneself = stranger !== undefined && isOwn(stranger.numbers[0]?.number);
  const strangers = stranger && !isOneself ? [stranger] : shownTyped;

  // Whoever thinks better of it looks from the beginning.
  const hasChosen = selectedContacts.length > 0;
  useEffect(() => {
    if (!hasChosen) list.current?.scrollToOffset({ offset: 0 });
  }, [hasChosen]);

  const pick = async (contact: Contact): Promise<void> => {
    const isSame = ({ id }: Contact): boolean => id === contact.id;
    if (selectedContacts.some(isSame)) {
      onSelectionChange((before) => before.filter((one) => !isSame(one)));
      return;
    }
    if (multiSelect && selectedContacts.length >= limit) {
      await showSystemDialog({ message: t('sharing.maxContacts', { count: limit }) });
      return;
    }
    if (!multiSelect || contact.numbers.length > 1) {
      await onSelectContact(contact);
      return;
    }
    onSelectionChange((before) => [...before.filter((one) => !isSame(one)), contact]);
    if (!contact.isTyped || typed.some(isSame)) return;
    setTyped([contact, ...typed]);
    setQuery('');
  };

  const refresh = async () => {
    setRefreshing(true);
    await reload();
    setRefreshing(false);
  };
  const isFull = multiSelect && selectedContacts.length >= limit;
  const row = (contact: Contact) => {
    // With the number that was chosen for them.
    const picked = selectedContacts.find(({ id }) => id === contact.id);
    return (
      <ContactRow
        key={contact.id}
        contact={picked ?? contact}
        country={userCountry}
        isChosen={multiSelect ? picked !== undefined : undefined}
        isFaded={isFull && !picked}
        onPress={pick}
      />
    );
  };
  const section = (text: string) => (
    <OrvikText
      size="caption1"
      color="secondary"
      accessibilityRole="header"
      style={{ paddingHorizontal: spacing.xl, paddingVertical: spacing.sm }}
    >
      {text}
    </OrvikText>
  );
  const isSending = sendingLabel !== undefined;
  return (
    <>
      <Header kind="sheet" title={title} onLeave={onClose}>
        <View style={{ paddingHorizontal: spacing.xl, paddingBottom: spacing.sm, gap: spacing.md }}>
          {subject ? (
            <OrvikText color="secondary" numberOfLines={2}>
              {subject}
            </OrvikText>
          ) : null}
          <SearchBar value={query} onChangeText={setQuery} placeholder={t('sharing.searchPlaceholder')} />
        </View>
      </Header>
      {isSending ? (
        <AnnouncedText style={{ paddingHorizontal: spacing.xl, paddingVertical: spacing.sm }}>
          {sendingLabel}
        </AnnouncedText>
      ) : (
        <ChosenContacts contacts={selectedContacts} onRemove={pick} />
      )}
      <View pointerEvents={isSending ? 'none' : 'auto'} style={[styles.fill, isSending && styles.resting]}>
        <BottomSheetFlatList
          {...SCROLLVIEW_PROPS}
          ref={list}
          data={shown}
          keyExtractor={({ id }: Contact) => id}
          extraData={selectedContacts}
          initialNumToRender={15}
          renderItem={({ item }: { item: Contact }) => row(item)}
          refreshing={isRefreshing}
          onRefresh={refresh}
          ListHeaderComponent={
            <>
              {showMore ? <Notice text={t('sharing.onlySome')} onPress={showMore} /> : null}
              {/* Of contacts that the app can't see it knows nothing. */}
              {strangers.length > 0 && !allow ? section(t('sharing.notInContacts')) : null}
              {strangers.map(row)}
              {shown.length > 0 ? section(t('sharing.contacts')) : null}
            </>
          }
          ListEmptyComponent={
            isOneself ? (
              <Empty text={errMessage(Service.SHARE.SHARE_TO_SELF)} />
            ) : strangers.length > 0 ? null : contacts === undefined && !hasFailed ? (
              <ContactShapes />
            ) : allow ? (
              <Empty text={t('sharing.noAccess')} action={t('sharing.enableContacts')} onPress={allow} />
            ) : hasFailed ? (
              <Empty text={t('sharing.contactsFailed')} action={t('buttons.retry')} onPress={reload} />
            ) : (
              <Empty text={t(wanted.trim() ? 'common.noMatch' : 'sharing.noContacts')} />
            )
          }
          contentContainerStyle={{ paddingBottom: footerInset }}
        />
      </View>
    </>
  );
}

const isOwn = (mobile = ''): boolean => isSelfShare({ mobile }, getPartyServices().personService.getPerson());

/** Nobody gives something to themselves; people keep their own number among their contacts, too. */
function useReceivers(contacts: readonly Contact[] | undefined, sharedNumbers: readonly string[]) {
  const others = useMemo(
    () =>
      contacts?.flatMap((contact) => {
        const numbers = contact.numbers.filter(({ number }) => !isOwn(number));
        if (numbers.length === contact.numbers.length) return contact;
        return numbers.length > 0 ? { ...contact, numbers } : [];
      }),
    [contacts],
  );
  const shared = sharedNumbers.join();
  return useMemo(() => others && markSharedContacts(others, shared.split(',')), [others, shared]);
}

function Notice({ text, onPress }: { readonly text: string; readonly onPress: () => unknown }) {
  const { spacing, size } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={[styles.notice, { minHeight: size.minHeight, gap: spacing.sm, paddingHorizontal: spacing.xl }]}
    >
      <OrvikIcon name="info" type="material" size="title1" color="secondary" accessible={false} aria-hidden />
      <OrvikText size="caption1" color="brand" style={styles.fill}>
        {text}
      </OrvikText>
    </Pressable>
  );
}

interface EmptyProps {
  readonly text: string;
  readonly action?: string;
  readonly onPress?: () => unknown;
}

function Empty({ text, action, onPress }: EmptyProps) {
  const { spacing, size } = useTheme();
  return (
    <View style={[styles.empty, { padding: spacing.xl, gap: spacing.md }]}>
      <OrvikIcon name="contacts" type="material" size={size.m40} color="tertiary" accessible={false} aria-hidden />
      <AnnouncedText color="secondary" style={styles.text}>
        {text}
      </AnnouncedText>
      {action ? <OrvikButton variant="outline" title={action} onPress={onPress} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  resting: { opacity: 0.4 },
  notice: { flexDirection: 'row', alignItems: 'center' },
  empty: { alignItems: 'center' },
  text: { textAlign: 'center' },
});
