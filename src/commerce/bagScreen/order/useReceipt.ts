import { useRealmQuery, useRecordTime } from '@/data/hooks/live';
import { type Message, MessageKind, MessageQuery } from '@/data/records/message';

/** Id of the newest receipt among what people find on a card. */
export function useReceipt(cardId: string): string | undefined {
  const now = useRecordTime();
  const [newest] = useRealmQuery<Message>(
    'Message',
    (all) =>
      all
        .filtered(MessageQuery.shown, now)
        .filtered('cardId == $0 && kind == $1', cardId, MessageKind.RECEIPT)
        .sorted('createdAt', true),
    [now, cardId],
    ['id'],
  );
  return newest?.id;
}
