import { useMemo, useState } from 'react';
import { useRealmQuery } from '@/data/hooks/live';
import { type Message, MessageKind } from '@/data/records/message';

/** Messages that have begun and are not over, newest first. Without a card those of all cards, without kinds all. */
export function useListedMessages(cardId: string | undefined, kinds: readonly string[]): readonly string[] {
  const [shownAt] = useState(() => new Date());
  const listed = useRealmQuery<Message>(
    'Message',
    (all) => {
      const active = all
        .filtered('deletedAt == null && visible != false')
        .filtered('activeTime == null || activeTime <= $0', shownAt)
        .filtered('purgeTime == null || purgeTime > $0', shownAt);
      const ofCard = cardId ? active.filtered('cardId == $0', cardId) : active;
      // Old messages name no kind.
      const ofKinds = kinds.includes(MessageKind.MESSAGE) ? 'kind == null || kind IN $0' : 'kind IN $0';
      return (kinds.length > 0 ? ofCard.filtered(ofKinds, [...kinds]) : ofCard).sorted('createdAt', true);
    },
    [cardId, kinds.join()],
    ['id', 'kind', 'deletedAt'],
  );
  return useMemo(() => listed.map(({ id }) => id), [listed]);
}
