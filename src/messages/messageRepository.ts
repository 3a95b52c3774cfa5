/** The person's messages and receipts, and the Discover feed. */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { isObject, type PlainObject, parseJson } from '@/core/util/objects';
import { DatabaseManager } from '@/data/database/manager';
import { type Row, withoutMembers } from '@/data/records/base/rows';
import { toPlainObject } from '@/data/records/base/stringified';
import { countTopics, currentOnes, IN_FEED, mostRelevantFirst, type TopicKind, topicsOf } from '@/data/records/feed';
import { type Message, MessageKind, MessageModel, type MessageWhen } from '@/data/records/message';
import type { OperationContext, Values } from '@/data/repositoryBase/modelRepository';
import type { Database, Results, Stored } from '@/platform/database/types';
import type { DiscoverMessages } from '@/settings/discover/discoverService';
import { MESSAGE_CONSTANTS, MessageError } from './store/messageError';
import { MessageFinders, requireId } from './store/messageFinders';
import { findUpdateErrors, validateMessageData } from './store/messageValidation';

const { DEFAULTS, ERRORS } = MESSAGE_CONSTANTS;
const CACHE_TTL = 300_000;

/** What the server learns of a message from this phone. */
export type ReportedField = 'when' | 'localStates' | 'deletedAt';

type Counts = ReadonlyMap<string, number>;

interface DiscoverOptions {
  systemTag?: string;
  category?: string;
  limit?: number;
  sortBy?: string;
  sortOrder?: string;
}

export class MessageRepositoryService extends MessageFinders implements DiscoverMessages {
  private readonly topicCountCache = new Map<TopicKind, { readonly data: Counts; readonly at: number }>();
  private readonly release: () => void;

  constructor(database: Database, eventEmitter: EventBus) {
    super(database, MessageModel, 'MessageRepositoryService', eventEmitter);
    this.release = eventEmitter.on(Events.SYNC_MODEL_COMPLETED, ({ models }) => {
      if (models.includes('Message') || models.includes('DiscoverMessage')) this.clearTopicCountCache();
    });
  }

  protected override onDispose(): void {
    this.release();
  }

  protected getCreateEventType(): string {
    return Events.MESSAGE_CREATED;
  }
  protected getUpdateEventType(): string {
    return Events.MESSAGE_UPDATED;
  }
  protected getDeleteEventType(): string {
    return Events.MESSAGE_DELETED;
  }

  protected override buildEventContext({ id, cardId }: Message): Values {
    return { messageId: id, ids: [{ cardId }], cardId };
  }

  protected override setSoftDeleteTimestamps(record: Stored<Message>): void {
    const now = new Date();
    this.mark(record, { deletedAt: now, modifiedAt: now }, [...record._unsent, 'deletedAt']);
  }

  protected override beforeCreate(data: Values, context: OperationContext) {
    this.validateMessageData(data);
    const { visible = true } = data;
    return super.beforeCreate({ ...data, visible }, context);
  }

  protected override async afterCreate({ id, subject, templateId, cardId, when }: Stored<Message>): Promise<void> {
    if (when?.received) return;
    const times = { ...toPlainObject(when), received: new Date() };
    await this.update(id, { when: times });
    this.emitEvent(Events.MESSAGE_RECEIVED, { id, subject, when: times, templateId, cardId });
  }

  /** Throws the first thing that is wrong with a new message. */
  validateMessageData(data: unknown): void {
    validateMessageData(data);
  }

  override validateForUpdate(_id: string, changes: Values) {
    const errors = findUpdateErrors(changes);
    return { isValid: errors.length === 0, errors, warnings: [] };
  }

  /** What a page keeps is the server's business, too, whoever changes it. */
  protected override performUpdate(message: Stored<Message>, changes: Values, context: OperationContext) {
    const before = statesOf(message);
    const updated = super.performUpdate(message, changes, context);
    if ('localStates' in changes) this.mark(updated, {}, MessageModel.unsentStates(updated, before, statesOf(updated)));
    return updated;
  }

  protected override afterUpdate({ id, localStates }: Stored<Message>, changes: Values): void {
    if ('localStates' in changes)
      this.emitEvent(Events.MESSAGE_LOCAL_STATES_CHANGED, { id, localStates: localStates ?? {} });
  }

  /** The person has looked at the cover. */
  markAsRead(id: string): Promise<Stored<Message>> {
    return this.change(id, (message) => {
      const [seen, first] = [new Date(), !message.when?.seen];
      this.markWhen(message, { seen }, message.kind !== MessageKind.RECEIPT);
      this.emitEvent(Events.MESSAGE_SEEN, { ...factsOf(message), when: { seen }, first });
    });
  }

  /** The person has opened the message. Only the first time counts. */
  markAsViewed(id: string): Promise<Stored<Message>> {
    return this.change(id, (message) => {
      if (message.when?.viewed) return;
      const viewed = new Date();
      this.markWhen(message, { viewed }, true);
      this.emitEvent(Events.MESSAGE_VIEWED, { ...factsOf(message), when: { viewed }, first: true });
    });
  }

  setLiked(id: string, liked: boolean): Promise<Stored<Message>> {
    return this.change(id, (message) => {
      this.mark(message, { _liked: liked, ...(liked && { _disliked: false }) });
      const { personId, tags } = message;
      this.emitEvent(Events.MESSAGE_LIKED, { id, personId, liked, tags: toPlainObject(tags) });
    });
  }

  setDisliked(id: string, disliked: boolean): Promise<Stored<Message>> {
    return this.change(id, (message) => {
      this.mark(message, { _disliked: disliked, ...(disliked && { _liked: false }) });
      const { personId, tags } = message;
      this.emitEvent(Events.MESSAGE_DISLIKED, { id, personId, disliked, tags: toPlainObject(tags) });
    });
  }

  /**
   * Lays down what a message keeps for its own page: a list of items, answers, its bag. `renew` gets what is there
   * and answers what takes its place, in one go: the page and the app's bag both write here.
   */
  saveStates(id: string, renew: (states: PlainObject) => PlainObject): Promise<Stored<Message>> {
    return this.change(id, (message) => {
      const before = statesOf(message);
      const localStates = renew(before);
      const unsent = MessageModel.unsentStates(message, before, localStates);
      this.mark(message, { localStates, modifiedAt: new Date() }, unsent);
      this.emitEvent(Events.MESSAGE_LOCAL_STATES_CHANGED, { id, localStates });
    });
  }

  /** Messages of which the server has something to hear, deleted ones included. */
  findUnsent(): Promise<Stored<Message>[]> {
    return this.safeExecute(() => [...this.records(true).filtered('_unsent.@count > 0')], 'findUnsent');
  }

  /** The server has heard of these fields. */
  settle(id: string, fields: readonly ReportedField[]): void {
    this.realm.write(() => {
      const message = this.realm.objectForPrimaryKey<Message>(this.schemaName, id);
      const left = fields.reduce(withoutMembers, message?._unsent ?? []);
      if (message) this.model.mark(message, { _unsent: left.filter((name) => !fields.some((one) => one === name)) });
    });
  }

  /** Rows as the server has them. One that was deleted here stays so. */
  keepRows(rows: readonly Row[]): void {
    this.realm.write(() => {
      for (const row of rows) {
        const known = this.realm.objectForPrimaryKey<Message>(this.schemaName, String(row.id));
        MessageModel.create(this.realm, known ? MessageModel.overKnown(row, known) : row);
      }
    });
  }

  // The Discover feed

  getDiscoverSystemTagCounts(): Promise<Counts> {
    return this.countTags('system');
  }

  getDiscoverTopicCounts(): Promise<Counts> {
    return this.countTags('category');
  }

  findDiscoverBySystemTag(tag: string): Promise<Stored<Message>[]> {
    return this.findTagged('system', tag);
  }

  findDiscoverByCategory(category: string): Promise<Stored<Message>[]> {
    return this.findTagged('category', category);
  }

  findDiscoverMessages(options: DiscoverOptions = {}): Promise<Stored<Message>[]> {
    const { systemTag, category, limit = DEFAULTS.LIMIT, sortBy = DEFAULTS.SORT_BY, sortOrder = 'desc' } = options;
    return this.safeExecute(() => {
      let messages = this.feed();
      if (systemTag) messages = messages.filtered('ANY tags.system == $0', systemTag);
      if (category) messages = messages.filtered('ANY tags.category == $0', category);
      const isByRelevance = sortBy === 'relevanceScore';
      const found = isByRelevance ? mostRelevantFirst(messages) : messages.sorted(sortBy, sortOrder === 'desc');
      return currentOnes(found).slice(0, limit);
    }, 'findDiscoverMessages');
  }

  clearTopicCountCache(): void {
    this.topicCountCache.clear();
  }

  private feed(): Results<Message> {
    return this.records().filtered(IN_FEED).sorted('createdAt', true);
  }

  private findTagged(kind: TopicKind, tag: string): Promise<Stored<Message>[]> {
    return this.safeExecute(
      () => currentOnes(mostRelevantFirst(this.feed())).filter((message) => topicsOf(message, kind).includes(tag)),
      'findDiscoverByTag',
    );
  }

  private countTags(kind: TopicKind): Promise<Counts> {
    return this.safeExecute(() => {
      const known = this.topicCountCache.get(kind);
      if (known && Date.now() - known.at < CACHE_TTL) return known.data;
      const data = countTopics(currentOnes(this.feed()), kind);
      this.topicCountCache.set(kind, { data, at: Date.now() });
      return data;
    }, 'countTags');
  }

  // Marks

  private change(id: string, work: (message: Stored<Message>) => void): Promise<Stored<Message>> {
    return this.safeExecute(() => {
      requireId('message', id);
      const message = this.realm.objectForPrimaryKey<Message>(this.schemaName, id);
      if (!message) throw new MessageError('Message not found', ERRORS.NOT_FOUND);
      work(message);
      return message;
    }, 'mark');
  }

  private markWhen(message: Stored<Message>, times: Partial<MessageWhen>, isChange: boolean): void {
    const when = { ...toPlainObject(message.when), ...times };
    this.mark(message, { when, ...(isChange && { modifiedAt: new Date() }) }, [...message._unsent, 'when']);
  }

  /** With what the server has to hear of noted in the same transaction: the process can end at any time. */
  private mark(message: Stored<Message>, values: Values, unsent?: readonly string[]): void {
    const write = () => {
      // The feed is everybody's: the server keeps no marks of one person on it.
      const _unsent = unsent && message.kind !== MessageKind.DISCOVER ? [...new Set(unsent)] : undefined;
      this.model.mark(message, { ...values, _unsent });
    };
    if (this.realm.isInTransaction) write();
    else this.realm.write(write);
  }
}

/** What a message keeps for its own page. */
export function statesOf(message: Message): PlainObject {
  const states = parseJson(String(Reflect.get(message, '_localStates') ?? ''));
  return isObject(states) ? states : {};
}

const factsOf = ({ id, personId, cardId, subject, templateId }: Message) => ({
  id,
  personId,
  cardId,
  subject,
  templateId,
});

export const createMessageRepositoryService = (eventEmitter: EventBus): MessageRepositoryService =>
  new MessageRepositoryService(DatabaseManager.getInstance(), eventEmitter);

declare module '@/core/services' {
  interface PartyServices {
    messageRepository: MessageRepositoryService;
  }
}
