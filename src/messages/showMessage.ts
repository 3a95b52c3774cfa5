/** What people do with a message that they see: open it, like it, send it to somebody. */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { feel } from '@/core/events/feel';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { delay } from '@/core/util/timing';
import type { Message } from '@/data/records/message';
import type { Stored } from '@/platform/database/types';
import { shareOut } from '@/platform/share';
import type { Frame } from '@/shared/ui/motion/useTouchFeedback';
import { buildMessageShareLink } from '@/sharing/links';
import { messageHTMLCache } from './pageCache';

const EMITTER = 'Messages';
const log = logger(EMITTER);
/** A page that takes longer comes while the screen is open. */
const PATIENCE_MS = 500;

let latest: object | null = null;

/** The message grows out of the frame, where one is given. Of two that are tapped in a hurry the last one opens. */
export async function showMessage(message: Stored<Message>, sourceFrame?: Frame): Promise<void> {
  const { id: messageId } = message;
  const own = {};
  latest = own;
  await Promise.race([messageHTMLCache.prefetchBody(message), delay(PATIENCE_MS)]);
  if (latest !== own) return;
  getPartyServices()
    .messageRepository.markAsViewed(messageId)
    .catch((cause: unknown) => log.warn('A message stays unread', { messageId }, cause));
  globalEventEmitter.emit(
    Events.NAVIGATION_REQUESTED,
    { route: 'MessageScreen', params: { messageId, sourceFrame } },
    EMITTER,
  );
}

const isTrue = (mark: boolean | null): boolean => mark === true;

/** Takes the like back when there is one. What somebody dislikes stays as it is. */
export function toggleLike({ id, _liked, _disliked }: Message): void {
  feel('impactLight', 'message_like');
  if (isTrue(_disliked)) return;
  getPartyServices()
    .messageRepository.setLiked(id, !isTrue(_liked))
    .catch((cause: unknown) => log.error('The like was not kept', { messageId: id }, cause));
}

export function shareMessage({ templateId }: Message): void {
  if (!templateId) return;
  feel('impactLight', 'message_share');
  const url = buildMessageShareLink(templateId);
  // Whoever closes the sheet has changed their mind.
  shareOut({ url, message: url }).catch(() => undefined);
}
