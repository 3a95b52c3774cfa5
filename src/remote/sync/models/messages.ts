/** A Discover feed that is made for the person, with its pages. */
import { getPartyServices, hasPartyServices } from '@/core/services';
import { isObject, type PlainObject } from '@/core/util/objects';
import { getRealmInstance } from '@/data/database/handle';
import { type Message, MessageKind } from '@/data/records/message';
import { inBackground } from '../engine/pacing';
import type { SyncReply } from '../engine/transport';

/** Services of higher floors, as far as they are used here. */
interface MessageServices {
  messageRepository: { findByIds(ids: readonly string[]): Promise<readonly object[]> };
  messageResourceService: { fetchResources(messages: readonly object[]): Promise<unknown> };
  locationService: { getCurrentPosition(): Promise<{ lat: number; lng: number } | null> };
}
const services = (): Partial<MessageServices> => getPartyServices();

/** What the feed consists of, while it is read from its beginning. */
let feed: Set<unknown> | null = null;

/** For other countries there is another feed. The old one stays until all of the new is here. */
function dropOldFeed({ objects, since, partial }: SyncReply): void {
  if (since === 0) feed = new Set();
  if (!feed) return;
  for (const { id } of objects) feed.add(id);
  if (partial) return;
  const [whole, database] = [feed, getRealmInstance()];
  feed = null;
  const left = database.objects<Message>('Message').filtered('kind == $0', MessageKind.DISCOVER);
  const old = [...left].filter(({ id }) => !whole.has(id));
  if (old.length > 0) database.write(() => database.delete(old));
}

/** The feed shows whole pages, so those that are new are fetched at once. */
export function handleDiscoverMessageAfterSync(reply: SyncReply): void {
  dropOldFeed(reply);
  const { objects } = reply;
  inBackground(async () => {
    const changed = objects.filter(({ when }) => isObject(when) && when.rsrcUpdated).map(({ id }) => String(id));
    const { messageRepository, messageResourceService } = services();
    const messages = (changed.length > 0 && (await messageRepository?.findByIds(changed))) || [];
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
