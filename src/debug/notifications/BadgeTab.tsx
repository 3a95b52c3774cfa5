/** Whether the number on the app's icon is what the records say, and which card it comes from. */
import { useState } from 'react';
import { useCardBadge } from '@/cards/useCardBadge';
import { useCardMaster } from '@/data/hooks/cardMasters';
import { useEffectiveCards } from '@/data/hooks/cards';
import type { Card } from '@/data/records/cards/card';
import { useNotification } from '@/notifications/useNotification';
import { AdaptiveTextInput } from '@/shared/ui/primitives/AdaptiveTextInput';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import {
  BADGE_EXCL_DELETED_CARD,
  BADGE_FILTER_MESSAGE,
  BADGE_FILTER_OFFER,
  BADGE_FILTER_REWARD,
  countUnseen,
  totalOf,
  type Unseen,
  useUnseen,
} from '@/widgets/unseen';
import { ActionRow, DebugList, DebugSection, KeyValueRow, MONOSPACE, Note, StatRow } from '../parts/frame';

const FILTERS = {
  offers: BADGE_FILTER_OFFER,
  rewards: BADGE_FILTER_REWARD,
  messages: BADGE_FILTER_MESSAGE,
  widgets: `deletedAt == null AND (${BADGE_EXCL_DELETED_CARD})`,
};

export function BadgeTab() {
  const unseen = useUnseen();
  const cards = useEffectiveCards();
  return (
    <DebugList
      items={cards}
      keyOf={({ id }) => id}
      renderItem={(card) => <CardBadgeRow card={card} />}
      empty="No cards found"
      header={
        <>
          <Total unseen={unseen} />
          <Note text={`Cards (${cards.length})`} />
        </>
      }
    />
  );
}

function describeDrift(drift: number): string {
  const units = Math.abs(drift);
  const direction = drift > 0 ? 'higher' : 'lower';
  return `Native badge is ${units} ${units === 1 ? 'unit' : 'units'} ${direction} than Realm data suggests.`;
}

function Total({ unseen }: { readonly unseen: Unseen }) {
  const { colors, size } = useTheme();
  const [text, setText] = useState('');
  // The app sets it anew with each change of the records.
  const { badgeCount, isInitialized, setBadgeCount, clearBadge, error } = useNotification();
  const counts = countUnseen(unseen);
  const drift = isInitialized ? badgeCount - totalOf(counts) : 0;
  const typed = Number.parseInt(text, 10);

  const setTyped = async () => {
    if (!(typed >= 0)) return;
    await setBadgeCount(typed);
    setText('');
  };

  return (
    <DebugSection
      defaultExpanded
      title="App icon badge"
      badge={drift === 0 ? 'IN SYNC' : `DRIFT ${drift > 0 ? '+' : ''}${drift}`}
    >
      <StatRow
        stats={[
          {
            label: 'On the icon',
            value: isInitialized ? badgeCount : undefined,
            variant: drift === 0 ? 'success' : 'error',
          },
          { label: 'By the records', value: totalOf(counts) },
        ]}
      />
      {drift === 0 ? null : <Note color="error" text={describeDrift(drift)} />}
      {error ? <Note color="error" text={error} /> : null}
      <Counts counts={counts} />
      {Object.entries(FILTERS).map(([kind, filter]) => (
        <Note key={kind} selectable size="tip2" fontFamily={MONOSPACE} text={`${kind}: ${filter}`} />
      ))}
      <AdaptiveTextInput
        value={text}
        onChangeText={setText}
        onSubmitEditing={setTyped}
        placeholder="Enter count…"
        accessibilityLabel="Count"
        inputMode="numeric"
        returnKeyType="done"
        style={{ minHeight: size.minHeight, borderBottomWidth: 1, borderBottomColor: colors.border.primary }}
      />
      <ActionRow
        actions={[
          { label: 'Set', run: setTyped },
          { label: 'Clear', run: clearBadge },
        ]}
      />
    </DebugSection>
  );
}

const Counts = ({ counts }: { readonly counts: ReturnType<typeof countUnseen> }) =>
  Object.entries(counts).map(([kind, count]) => <KeyValueRow key={kind} label={kind} value={count} />);

interface CardBadgeRowProps {
  readonly card: Pick<Card, 'id' | 'masterId' | 'displayName'>;
}

function CardBadgeRow({ card: { id, masterId, displayName } }: CardBadgeRowProps) {
  const master = useCardMaster(masterId);
  const { cardId: _cardId, total, ...counts } = useCardBadge(id);
  const names = [master?.brand?.short || master?.brand?.long, master?.name || displayName].filter(Boolean);
  const told = [total.unread > 0 && `${total.unread} unread`, total.valid > 0 && `${total.valid} valid`];
  return (
    <DebugSection title={names.join(' · ') || id} badge={told.filter(Boolean).join(', ') || '—'}>
      {names.length > 0 ? <Note size="tip2" fontFamily={MONOSPACE} numberOfLines={1} text={id} /> : null}
      {Object.entries({ ...counts, total }).map(([kind, { unread, valid }]) =>
        unread + valid > 0 ? <KeyValueRow key={kind} label={kind} value={`${unread} unread, ${valid} of use`} /> : null,
      )}
    </DebugSection>
  );
}
