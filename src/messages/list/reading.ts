/** What becomes of the messages that people look at in a list, and of those that they will look at next. */
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { getRealmInstance } from '@/data/database/handle';
import type { Message } from '@/data/records/message';
import type { Stored } from '@/platform/database/types';
import { messageHTMLCache } from '../pageCache';
import { preloadPictures } from '../preloadPictures';

const log = logger('MessageListScreen');

const find = (id: string): Stored<Message> | null => getRealmInstance().objectForPrimaryKey<Message>('Message', id);

/** Makes cover and page ready; what fails is made when it is shown. */
export function prepareMessage(id: string, width: number): void {
  const message = find(id);
  if (!message) return;
  void messageHTMLCache.prefetchCover(message, width);
  void messageHTMLCache.prefetchBody(message);
}

/** The first ones before the others. */
export function preparePictures(ids: readonly string[], urgent: number): void {
  const messages = ids.flatMap((id) => find(id) ?? []);
  preloadPictures(messages.slice(0, urgent), 'high');
  preloadPictures(messages.slice(urgent));
}

/** Somebody has looked at the cover. Where there is nothing behind it, that was all there is to read. */
export async function readCover(id: string): Promise<void> {
  const message = find(id);
  if (!message || message.when?.viewed) return;
  const hasBody = Boolean(message.body?.html);
  const { messageRepository } = getPartyServices();
  try {
    if (!message.when?.seen) await messageRepository.markAsRead(id);
    if (!hasBody) await messageRepository.markAsViewed(id);
  } catch (cause) {
    log.warn('Failed to mark message as read', { messageId: id }, cause);
  }
}
