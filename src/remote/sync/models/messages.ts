/** What messages need around their synchronisation: fresh pages, and a Discover feed made for the person. */
import { getPartyServices, hasPartyServices } from '@/core/services';
import { isObject, type PlainObject } from '@/core/util/objects';
import { inBackground } from '../engine/pacing';
import type { SyncReply } from '../engine/transport';

/** Services of higher floors, as far as they are used here. */
interface MessageServices {
  messageRepository: { findByIds(ids: readonly string[]): Promise<readonly object[]> };
  messageResourceService: {
    removeMessageResources(messageId: string): Promise<unknown>;
    fetchResources(messages: readonly object[]): Promise<unknown>;
  };
  locationService: { getCurrentPosition(): Promise<{ lat: number; lng: number } | null> };
}
const services = (): Partial<MessageServices> => getPartyServices();

/** Removes the files of messages whose page the server has changed, and answers their ids. */
async function removeOutdatedPages({ objects }: SyncReply): Promise<string[]> {
  const outdated = objects.filter(({ when }) => isObject(when) && when.rsrcUpdated).map(({ id }) => String(id));
  if (outdated.length === 0) return outdated;
  const { messageResourceService } = services();
  await Promise.allSettled(outdated.map((id) => messageResourceService?.removeMessageResources(id)));
  return outdated;
}

/** A page that is missing then is fetched when it is shown. */
export function handleMessageAfterSync(reply: SyncReply): void {
  inBackground(() => removeOutdatedPages(reply));
}

/** The feed shows whole pages, so theirs are fetched at once. */
export function handleDiscoverMessageAfterSync(reply: SyncReply): void {
  inBackground(async () => {
    const outdated = await removeOutdatedPages(reply);
    const { messageRepository, messageResourceService } = services();
    const messages = (outdated.length > 0 && (await messageRepository?.findByIds(outdated))) || [];
    if (messages.length > 0) await messageResourceService?.fetchResources(messages);
  });
}

async function currentPosition(): Promise<PlainObject> {
  try {
    const position = await services().locationService?.getCurrentPosition();
    return position ? { location: { lat: position.lat, lng: position.lng } } : {};
  } catch {
    return {};
  }
}

/** What the server chooses the feed by: the person's tastes, place and time. */
export async function getDiscoverSyncOptions(): Promise<{ contexts?: PlainObject; signals?: PlainObject }> {
  try {
    if (!hasPartyServices()) return {};
    const { personRepository } = getPartyServices();
    const person = personRepository.getPerson();
    if (!person) return {};
    const personId = person.id;
    const [contexts, location] = await Promise.all([personRepository.getPersonContexts(personId), currentPosition()]);
    return {
      contexts: {
        personId,
        contexts: contexts.map(({ contextType, contextData }) => ({ type: contextType, data: contextData ?? {} })),
      },
      signals: { ...location, timestamp: Date.now() },
    };
  } catch {
    return {};
  }
}
