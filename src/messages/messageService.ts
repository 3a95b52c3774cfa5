/** What the phone does with the server about messages, and what becomes of messages that have served their time. */
import type { EventBus, EventPayloads } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getField, getText, objectsIn, type PlainObject } from '@/core/util/objects';
import type { Message } from '@/data/records/message';
import type { Stored } from '@/platform/database/types';
import type { RemoteService } from '@/remote/service';
import type { MessageRepositoryService } from './messageRepository';
import type { MessageResourceService } from './pages/resourceService';
import type { MessageStats } from './store/messageFinders';
import { MessageOutbox } from './store/outbox';

const log = logger('MessageService');

interface MessageChanges {
  when?: { seen?: Date; viewed?: Date };
  localStates?: PlainObject;
  deletedAt?: Date;
}

type Resources = Pick<MessageResourceService, 'fetchResources' | 'removeMessageResources' | 'sweepOrphanResources'>;

/** What the phone changes on a message, which the server has to hear of. */
const CHANGES = [
  Events.MESSAGE_SEEN,
  Events.MESSAGE_VIEWED,
  Events.MESSAGE_LOCAL_STATES_CHANGED,
] as const satisfies ReadonlyArray<keyof EventPayloads>;

export class MessageService {
  private readonly outbox: MessageOutbox;
  private readonly releases: ReadonlyArray<() => void>;

  constructor(
    private readonly messageRepository: MessageRepositoryService,
    private readonly remoteService: Pick<RemoteService, 'call'>,
    eventEmitter: EventBus,
    private readonly resourceService: Resources,
  ) {
    this.outbox = new MessageOutbox(messageRepository, remoteService);
    this.releases = [
      ...CHANGES.map((event) => eventEmitter.on(event, ({ id }) => this.outbox.deliver(id))),
      eventEmitter.on(Events.MESSAGE_DELETED, ({ id }) => {
        void this.outbox.deliver(id);
        return resourceService.removeMessageResources(id);
      }),
    ];
  }

  /** Takes up what earlier runs of the app could not tell the server. */
  initialize(): Promise<void> {
    return this.outbox.deliverAll();
  }

  dispose(): void {
    this.outbox.dispose();
    for (const release of this.releases) release();
  }

  getMessages(cardId: string, kinds?: readonly string[]): Promise<Stored<Message>[]> {
    return this.ask('getMessages', (messages) => messages.findByCardId(cardId, kinds), { cardId, kinds });
  }

  getStats(cardId: string): Promise<MessageStats> {
    return this.ask('getStats', (messages) => messages.getStats(cardId), { cardId });
  }

  getMessage(id: string): Promise<Stored<Message> | null> {
    return this.ask('getMessage', (messages) => messages.findById(id), { id });
  }

  getKinds(cardId?: string): Promise<string[]> {
    return this.ask('getKinds', (messages) => messages.findKinds(cardId), { cardId });
  }

  getUnreads(cardId?: string): Promise<Stored<Message>[]> {
    return this.ask('getUnreads', (messages) => messages.findUnreads(cardId), { cardId });
  }

  markAsRead(id: string): Promise<Stored<Message>> {
    return this.ask('markAsRead', (messages) => messages.markAsRead(id), { id });
  }

  markAsViewed(id: string): Promise<Stored<Message>> {
    return this.ask('markAsViewed', (messages) => messages.markAsViewed(id), { id });
  }

  /**
   * Tells the server what it has yet to hear of the message, and then what the caller knows better. Fails when it
   * can't.
   */
  async updateRemote(id: string, { when, ...others }: MessageChanges = {}): Promise<void> {
    await this.outbox.send(id);
    const times = Object.entries({ seen: when?.seen, viewed: when?.viewed }).filter(([, time]) => time);
    const changes = { ...others, ...(times.length > 0 && { when: Object.fromEntries(times) }) };
    if (Object.keys(changes).length > 0) await this.remoteService.call('Message', 'update', { id, ...changes });
  }

  /** Brings messages to the phone with all that their pages need. */
  async fetchByIds(ids: readonly string[]): Promise<void> {
    if (ids.length === 0) return;
    const reply = await this.remoteService.call('Message', 'fetch', { ids });
    const rows = objectsIn(getField(reply, 'sync', 'list')).filter(({ id }) => typeof id === 'string' && id);
    const nameless = rows.filter(({ _model }) => !_model);
    if (nameless.length > 0) this.messageRepository.keepRows(nameless);
    void this.fetchResourcesForMessages(rows.map(({ id }) => String(id)));
  }

  /** All that their pages need. Never fails: what is missing comes when a page is opened. */
  async fetchResourcesForMessages(messageIds: readonly string[]): Promise<void> {
    try {
      const messages = await this.messageRepository.findByIds(messageIds);
      if (messages.length > 0) await this.resourceService.fetchResources(messages, { all: true });
    } catch (cause) {
      log.error('fetchResourcesForMessages.failed', { messageIds }, cause);
    }
  }

  /** Asks the brand for the message of a template, and answers what has come. */
  async requestMessage(cardMasterId: string, cardId: string, templateId: string): Promise<Stored<Message>[]> {
    const reply = await this.remoteService.call('Message', 'request', {
      id: cardMasterId,
      cardId,
      messageId: templateId,
    });
    const named = (getField(reply, 'messageIds', 'list') ?? []).filter((id) => typeof id === 'string');
    const brought = objectsIn(getField(reply, 'sync', 'list')).map((row) => getText(row, 'id'));
    const ids = [...new Set([...named, ...brought])].filter((id) => id !== undefined);
    await this.fetchByIds(ids);
    const found = await this.messageRepository.findByIds(ids);
    return ids.flatMap((id) => found.find((message) => message.id === id) ?? []);
  }

  /** Removes messages whose time is up, and the files of those that are gone. */
  async cleanupMessages(): Promise<void> {
    const now = new Date();
    const isOver = ({ purgeTime }: Message) => purgeTime !== null && purgeTime <= now;
    const messages = await this.messageRepository.find({ includeSoftDeleted: true });
    const kept = messages.filter((message) => !isOver(message));
    for (const { id } of messages.filter(isOver)) await this.messageRepository.delete(id, { hard: true });
    await this.resourceService.sweepOrphanResources(kept.filter((message) => message.isValid()));
  }

  private async ask<T>(
    name: string,
    question: (messages: MessageRepositoryService) => Promise<T>,
    about: PlainObject,
  ): Promise<T> {
    try {
      return await question(this.messageRepository);
    } catch (cause) {
      log.error(`${name}.failed`, about, cause);
      throw cause;
    }
  }
}

export const createMessageService = (
  messageRepository: MessageRepositoryService,
  eventEmitter: EventBus,
  remoteService: Pick<RemoteService, 'call'>,
  resourceService: Resources,
): MessageService => new MessageService(messageRepository, remoteService, eventEmitter, resourceService);

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.MESSAGE_SEEN]: MessageMark & { when: { seen: Date } };
    [Events.MESSAGE_VIEWED]: MessageMark & { when: { viewed: Date } };
    [Events.MESSAGE_LIKED]: { id: string; personId: string | null; liked: boolean; tags: unknown };
    [Events.MESSAGE_LOCAL_STATES_CHANGED]: { id: string; localStates: object };
    [Events.MESSAGE_DELETED]: { id: string; cardId?: string | null };
  }
}

interface MessageMark extends Pick<Message, 'id' | 'personId' | 'cardId' | 'subject' | 'templateId'> {
  first: boolean;
}

declare module '@/core/services' {
  interface PartyServices {
    messageService: MessageService;
  }
}
