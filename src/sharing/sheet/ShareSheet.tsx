/** Whom it goes to: somebody of the phone's contacts, or a number that is typed in. */
import { BottomSheetFlatList, type BottomSheetFlatListMethods } from '@gorhom/bottom-sheet';
import { useCallback, useDeferredValue, useEffect, useMemo, useRef, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getPartyServices } from '@/core/services';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Header } from '@/shared/ui/headers/Header';
import type { Asking } from '@/shared/ui/modals/askInSheet';
import type { SheetOptions } from '@/shared/ui/modals/types';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { SearchBar } from '@/shared/ui/search/SearchBar';
import { SCROLLVIEW_PROPS } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { type Contact, searchContacts, typedContact } from '../contacts/contacts';
import type { Receipt, Recipient } from '../sharingService';
import { askForNumber } from './askForNumber';
import { ChosenContacts } from './ChosenContacts';
import { ContactRow } from './ContactRow';
import { ContactShapes } from './ContactShapes';
import { FooterButton, useFooterReserve } from './FooterButton';
import { useContacts } from './useContacts';

export const SHEET: SheetOptions = {
  snapPoints: ['100%'],
  enableDynamicSizing: false,
  contentScroll: false,
  hideHandle: false,
  backdropPressBehavior: 'close',
};

const CLOSE = { name: 'close', type: 'material' } as const;

interface ShareSheetProps extends Asking<readonly Receipt[]> {
  readonly heading: string;
  /** How many people; a single one is sent to at once. */
  readonly limit: number;
  /** Null when the sheet is to stay. */
  readonly onSend: (recipients: readonly Recipient[]) => Promise<readonly Receipt[] | null>;
}

const toRecipient = ({ name, numbers }: Contact): Recipient => ({ name, mobile: numbers[0]?.number ?? '' });

export function ShareSheet({ heading, limit, onSend, onAnswer, onClose, setFooter }: ShareSheetProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const country = useMemo(() => getPartyServices().contactService.getCountry(), []);
  const { contacts, hasFailed, reload, showMore } = useContacts();
  const [query, setQuery] = useState('');
  const wanted = useDeferredValue(query);
  const [typed, setTyped] = useState<readonly Contact[]>([]);
  const [chosen, setChosen] = useState<readonly Contact[]>([]);
  const [isSending, setSending] = useState(false);
  const [isRefreshing, setRefreshing] = useState(false);
  const isSeveral = limit > 1;
  const list = useRef<BottomSheetFlatListMethods>(null);

  const shown = useMemo(
    () => searchContacts([...typed, ...(contacts ?? [])], wanted, country),
    [typed, contacts, wanted, country],
  );
  const stranger = wanted.trim() && shown.length === 0 ? typedContact(wanted, country) : undefined;

  const send = useCallback(
    async (people: readonly Contact[]) => {
      setSending(true);
      const receipts = await onSend(people.map(toRecipient));
      if (receipts) onAnswer(receipts);
      else setSending(false);
    },
    [onSend, onAnswer],
  );

  const pick = async (contact: Contact): Promise<void> => {
    if (chosen.some(({ id }) => id === contact.id)) {
      setChosen((before) => before.filter(({ id }) => id !== contact.id));
      // Whoever thinks better of it looks from the beginning.
      if (chosen.length === 1) list.current?.scrollToOffset({ offset: 0 });
      return;
    }
    if (isSeveral && chosen.length >= limit) {
      await showSystemDialog({ message: t('sharing.maxContacts', { count: limit }) });
      return;
    }
    let picked = contact;
    if (!isSeveral || contact.numbers.length > 1) {
      const number = await askForNumber(contact, country);
      if (!number) return;
      picked = { ...contact, numbers: [number, ...contact.numbers.filter((other) => other !== number)] };
    }
    if (!isSeveral) return send([picked]);
    setChosen((before) => [...before.filter(({ id }) => id !== picked.id), picked]);
    if (!contact.isTyped || typed.some(({ id }) => id === contact.id)) return;
    setTyped([contact, ...typed]);
    setQuery('');
  };

  const footerReserve = useFooterReserve();
  const hasFooter = isSeveral && chosen.length > 0;
  const title = t('sharing.shareSelected', { count: chosen.length });
  useEffect(() => {
    const button = <FooterButton title={title} loading={isSending ? {} : null} onPress={() => send(chosen)} />;
    setFooter(hasFooter ? button : null);
  }, [setFooter, hasFooter, title, isSending, send, chosen]);

  const refresh = async () => {
    setRefreshing(true);
    await reload();
    setRefreshing(false);
  };
  const isFull = isSeveral && chosen.length >= limit;
  const row = (contact: Contact) => {
    // With the number that was chosen for them.
    const picked = chosen.find(({ id }) => id === contact.id);
    const isChosen = picked !== undefined;
    return (
      <ContactRow
        contact={picked ?? contact}
        country={country}
        isChosen={isSeveral ? isChosen : undefined}
        isFaded={isFull && !isChosen}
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
  return (
    <>
      <Header
        variant="bottomSheet"
        largeTitle
        title={heading}
        leftButton={null}
        rightButton={{ icon: CLOSE, onPress: onClose }}
      >
        <View style={{ paddingHorizontal: spacing.xl, paddingVertical: spacing.sm }}>
          <SearchBar value={query} onChangeText={setQuery} placeholder={t('sharing.searchPlaceholder')} />
        </View>
      </Header>
      {isSending ? (
        <OrvikText aria-live="polite" style={{ paddingHorizontal: spacing.xl, paddingVertical: spacing.sm }}>
          {t('sharing.sending')}
        </OrvikText>
      ) : (
        <ChosenContacts contacts={chosen} onRemove={pick} />
      )}
      <View pointerEvents={isSending ? 'none' : 'auto'} style={[styles.fill, isSending && styles.resting]}>
        <BottomSheetFlatList
          {...SCROLLVIEW_PROPS}
          ref={list}
          data={shown}
          keyExtractor={({ id }: Contact) => id}
          extraData={chosen}
          initialNumToRender={15}
          renderItem={({ item }: { item: Contact }) => row(item)}
          refreshing={isRefreshing}
          onRefresh={refresh}
          ListHeaderComponent={
            <>
              {showMore ? <Notice text={t('sharing.onlySome')} onPress={showMore} /> : null}
              {stranger ? section(t('sharing.notInContacts')) : null}
              {stranger ? row(stranger) : null}
              {shown.length > 0 ? section(t('sharing.contacts')) : null}
            </>
          }
          ListEmptyComponent={
            stranger ? null : contacts === undefined && !hasFailed ? (
              <ContactShapes />
            ) : (
              <Empty
                text={t(hasFailed ? 'sharing.contactsFailed' : wanted.trim() ? 'common.noMatch' : 'sharing.noContacts')}
                onRetry={hasFailed ? reload : undefined}
              />
            )
          }
          contentContainerStyle={{ paddingBottom: footerReserve }}
        />
      </View>
    </>
  );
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

function Empty({ text, onRetry }: { readonly text: string; readonly onRetry?: () => unknown }) {
  const { t } = useTranslation();
  const { spacing, size } = useTheme();
  return (
    <View style={[styles.empty, { padding: spacing.xl, gap: spacing.md }]}>
      <OrvikIcon name="contacts" type="material" size={size.m40} color="tertiary" accessible={false} aria-hidden />
      <OrvikText color="secondary" aria-live="polite" style={styles.text}>
        {text}
      </OrvikText>
      {onRetry ? <OrvikButton variant="outline" title={t('buttons.retry')} onPress={onRetry} /> : null}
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
