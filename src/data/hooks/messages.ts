import { useEffect, useState } from 'react';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useBuilt } from '@/core/util/useBuilt';
import { type Message, MessageInstance, MessageQuery } from '@/data/records/message';
import type { Results, Stored } from '@/platform/database/types';
import { useInstances, useRecord, useRecords, useRecordsOfCards } from './recordHooks';

export function useMessages(query?: string): Results<Message> {
  return useRecords<Message>('Message', query);
}

export function useMessage(id?: string | null, keyPaths?: readonly string[]): Stored<Message> | null {
  return useRecord<Message>('Message', id, keyPaths);
}

/** Deleted and purged messages included. */
export function useMessagesForCards(cardIds: readonly string[], keyPaths?: readonly string[]): Results<Message> {
  return useRecordsOfCards<Message>('Message', cardIds, { keyPaths });
}

export function useMessageInstances(query?: string): MessageInstance[] {
  return useInstances(useMessages(query), MessageInstance);
}

export function useMessagesByCard(cardId: string): Results<Message> {
  return useRecordsOfCards<Message>('Message', [cardId], { condition: MessageQuery.shown });
}

export function useMessageInstancesByCard(cardId: string): MessageInstance[] {
  const messages = useMessagesByCard(cardId);
  const [fetches, setFetches] = useState(0);
  useEffect(
    () =>
      globalEventEmitter.on(Events.SYNC_FETCH_COMPLETED, ({ model, success }) => {
        if (model === 'Message' && success) setFetches((count) => count + 1);
      }),
    [],
  );
  // Views compute from the current time, too: a fetch is the moment to look again.
  return useBuilt([messages, fetches], () => messages.map((message) => new MessageInstance(message)));
}
