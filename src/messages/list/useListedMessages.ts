import { useMemo } from 'react';
import { onHeldCards, useHeldCardIds } from '@/data/hooks/cards';
import { useRealmQuery, useRecordTime } from '@/data/hooks/live';
import { type Message, MessageQuery, ofMessageKinds } from '@/data/records/message';

/** Messages that have begun and are not over, newest first. Without a card those of all cards, without kinds all. */
export function useListedMessages(cardId: string | undefined, kinds: readonly string[]): readonly string[] {
  const now = useRecordTime();
  const cardIds = useHeldCardIds();
  const listed = useRealmQuery<Message>(
    'Message',
    (all) => {
      const shown = all.filtered(MessageQuery.shown, now).filtered(onHeldCards(), cardIds).sorted('createdAt', true);
      const ofCard = cardId ? shown.filtered('cardId == $0', cardId) : shown;
      return kinds.length > 0 ? ofCard.filtered(ofMessageKinds(kinds), kinds) : ofCard;
    },
    [now, cardIds, cardId, kinds.join()],
    ['id', 'kind', 'deletedAt'],
  );
  return useMemo(() => listed.map(({ id }) => id), [listed]);
}
