/** Whether the number on the app's icon is what the records say, and which card it comes from. */
import { useState } from 'react';
import { useCardBadge } from '@/cards/useCardBadge';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { getPartyServices } from '@/core/services';
import { useCardMaster } from '@/data/hooks/cardMasters';
import { useEffectiveCards } from '@/data/hooks/cards';
import type { Card } from '@/data/records/cards/card';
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
import { attempt } from '../parts/acts';
import { ActionRow, DebugList, DebugSection, KeyValueRow, MONOSPACE, Note, StatRow } from '../parts/frame';
import { useLoaded } from '../parts/useLoaded';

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
      header={<Total unseen={unseen} />}
    />
  );
}

const readOnIcon = () => getPartyServices().notificationManager.getBadgeCount();

function Total({ unseen }: { readonly unseen: Unseen }) {
  const { colors, size } = useTheme();
  const [text, setText] = useState('');
  const [onIcon, refresh] = useLoaded(readOnIcon);
  // The app sets it anew with each change of the records.
  useEventSubscription(Events.NOTIFICATION_BADGE_UPDATED, () => void refresh());
  const counts = countUnseen(unseen);
  const drift = onIcon === undefined ? 0 : onIcon - totalOf(counts);
  const typed = Number.parseInt(text, 10);

  const set = (count: number) =>
    attempt(
      () => getPartyServices().notificationManager.setBadgeCount(count),
      'Error',
      () => 'Failed to set badge count',
    );
  const setTyped = async () => {
    if (!(typed >= 0)) return;
    await set(typed);
    setText('');
  };

  return (
    <DebugSection title="App icon badge" badge={drift === 0 ? 'IN SYNC' : `DRIFT ${drift > 0 ? '+' : ''}${drift}`}>
      <StatRow
        stats={[
          { label: 'On the icon', value: onIcon, color: drift === 0 ? 'success' : 'error' },
          { label: 'By the records', value: totalOf(counts) },
        ]}
      />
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
          { label: 'Clear', run: () => set(0) },
          { label: 'Refresh', run: refresh },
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
  return (
    <DebugSection title={names.join(' · ') || id} badge={total.unread > 0 ? `${total.unread} unread` : '—'}>
      {Object.entries(counts).map(([kind, { unread, valid }]) =>
        unread + valid > 0 ? <KeyValueRow key={kind} label={kind} value={`${unread} unread, ${valid} of use`} /> : null,
      )}
    </DebugSection>
  );
}
