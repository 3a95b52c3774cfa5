/** Makes a message ready that a notification or a link names, before the person gets there. */
import { getPartyServices, hasPartyServices } from '@/core/services';
import { delay } from '@/core/util/timing';
import { getRealmInstance } from '@/data/database/handle';
import { type Message, MessageKind } from '@/data/records/message';
import { messageHTMLCache } from './pageCache';

const POLL_MS = 100;

interface PrefetchOptions {
  readonly serviceTimeoutMs?: number;
  readonly messageTimeoutMs?: number;
}

/** The message, as soon as it has come; null when the time is up. */
function awaitMessage(id: string, timeoutMs: number): Promise<Message | null> {
  const database = getRealmInstance();
  const read = () => database.objectForPrimaryKey<Message>('Message', id);
  const found = read();
  if (found) return Promise.resolve(found);
  return new Promise((resolve) => {
    const finish = (message: Message | null) => {
      stop();
      clearTimeout(timer);
      resolve(message);
    };
    const stop = database.watchRecord('Message', id, () => {
      const message = read();
      if (message) finish(message);
    });
    const timer = setTimeout(() => finish(null), timeoutMs);
  });
}

/** Never fails, and opens nothing. */
export async function prefetchMessageResources(
  messageId: string,
  { serviceTimeoutMs = 10_000, messageTimeoutMs = 8000 }: PrefetchOptions = {},
): Promise<void> {
  try {
    // A notification can start the app.
    for (let waited = 0; !hasPartyServices() && waited < serviceTimeoutMs; waited += POLL_MS) await delay(POLL_MS);
    const message = hasPartyServices() ? await awaitMessage(messageId, messageTimeoutMs) : null;
    if (!message || message.kind === MessageKind.DISCOVER) return;
    await getPartyServices().messageResourceService.fetchResources([message]);
    await messageHTMLCache.prefetchBody(message);
  } catch {
    // The message is fetched when it is opened.
  }
}
