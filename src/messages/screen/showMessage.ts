/** What people do with a message that they see: open it, like it, send it to somebody. */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { feel } from '@/core/events/feel';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { delay } from '@/core/util/timing';
import { useMessage } from '@/data/hooks/messages';
import type { Message } from '@/data/records/message';
import type { Stored } from '@/platform/database/types';
import { shareOut } from '@/platform/share';
import type { Frame } from '@/shared/ui/motion/useTouchFeedback';
import { buildMessageShareLink } from '@/sharing/links';
import { messageHTMLCache } from '../pageCache';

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

const isTrue = (mark: boolean | null | undefined): boolean => mark === true;

interface ReactionOptions {
  /** A like is being set. */
  readonly onLikeAnimation?: () => void;
}

/** What somebody thinks of a message: each reaction is taken back by the same tap that gives it. */
export function useMessageReactions(messageId: string, { onLikeAnimation }: ReactionOptions = {}) {
  const message = useMessage(messageId, ['_liked', '_disliked']);
  const [isLiked, isDisliked] = [isTrue(message?._liked), isTrue(message?._disliked)];
  const keep = (kept: Promise<unknown>) =>
    kept.catch((cause: unknown) => log.error('A reaction was not kept', { messageId }, cause));

  /** What somebody dislikes stays as it is. */
  const handleLike = () => {
    feel('impactLight', 'message_like');
    if (isDisliked) return;
    if (!isLiked) onLikeAnimation?.();
    void keep(getPartyServices().messageRepository.setLiked(messageId, !isLiked));
  };
  const handleDislike = () => {
    feel('impactMedium', 'message_dislike');
    const { messageRepository } = getPartyServices();
    // Who follows likes hears that this one is gone.
    if (isLiked) void keep(messageRepository.setLiked(messageId, false));
    void keep(messageRepository.setDisliked(messageId, !isDisliked));
  };
  return { isLiked, isDisliked, handleLike, handleDislike };
}

export function shareMessage({ templateId }: Message): void {
  if (!templateId) return;
  feel('impactLight', 'message_share');
  const url = buildMessageShareLink(templateId);
  // Whoever closes the sheet has changed their mind.
  shareOut({ url, message: url }).catch(() => undefined);
}
