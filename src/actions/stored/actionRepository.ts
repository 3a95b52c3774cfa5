/**
 * Actions that wait on the phone: what the server wants to show or have done, answers to scanned
 * codes, and runs that are to be tried again. They only ever come down: nothing that happens to them
 * here reaches the server by itself.
 */
import { MAX_DEFERRED_ACTIONS } from '@/core/errors/actionErrors';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { isObject, type PlainObject } from '@/core/util/objects';
import { DatabaseManager } from '@/data/database/manager';
import { type Action, ActionModel } from '@/data/records/action';
import { ModelRepository, type OperationContext, type Values } from '@/data/repositoryBase/modelRepository';
import type { Database, Results, Stored } from '@/platform/database/types';
import { ActionAction, ActionObject, EngageAction } from '../vocabulary';
import { findNotices } from './notices';

interface Persons {
  getPersonId(): string;
}

/** What the engagement service presents next. */
interface StoredEngagement {
  action: string;
  /** Id of the stored action. */
  engageId: string;
  data: PlainObject;
}

/** Answers to scanned codes are kept under this key: they were asked for, and never come up by themselves. */
export const INTENT_KEY = 'intent';

/** How many stored runs one go takes. */
const MOST_AT_ONCE = 10;
/** How many a look-up answers that could find all. */
const MOST_FOUND = 500;

const ENGAGEMENTS: readonly string[] = [
  EngageAction.ZARBO,
  EngageAction.TICKET,
  EngageAction.PRIMER,
  EngageAction.RATEAPP,
  EngageAction.ACTION,
];

const timeOf = (date: Date | null | undefined): number => date?.getTime() ?? 0;
const newestFirst = (one: Action, other: Action): number => timeOf(other.createdAt) - timeOf(one.createdAt);
const latestFirst = (one: Action, other: Action): number =>
  timeOf(other.modifiedAt) - timeOf(one.modifiedAt) || newestFirst(one, other);
const dataOf = ({ data }: Action): PlainObject => (isObject(data) ? data : {});
const hasFailed = (action: Action): boolean => Boolean(dataOf(action).error);

/** Those that failed before come last, the longest untouched first: however many fail, the others get their turn. */
const byTurn = (one: Action, other: Action): number =>
  Number(hasFailed(one)) - Number(hasFailed(other)) || timeOf(one.modifiedAt) - timeOf(other.modifiedAt);

function describeEngagement(stored: Action): StoredEngagement {
  const { id, object, action, cardId } = stored;
  const data = dataOf(stored);
  const about = { object, ids: [id], ...(cardId && { cardId }) };
  if (action === EngageAction.ACTION && stored.data) {
    return { action, engageId: id, data: { ...about, nestedAction: data } };
  }
  const ids = Array.isArray(data.ids) ? data.ids : about.ids;
  return { action, engageId: id, data: { ...data, ...about, ids } };
}

export class ActionRepositoryService extends ModelRepository<Action> {
  constructor(
    database: Database,
    eventEmitter: EventBus,
    private readonly persons: Persons,
  ) {
    super(database, ActionModel, 'ActionRepositoryService', eventEmitter);
  }

  protected getCreateEventType(): string {
    return Events.ACTION_CREATED;
  }
  protected getUpdateEventType(): string {
    return Events.ACTION_UPDATED;
  }
  protected getDeleteEventType(): string {
    return Events.ACTION_DELETED;
  }

  // --- looking up

  findByObjectAction(object: string, action: string): Promise<Stored<Action>[]> {
    return this.list('findByObjectAction', () => {
      if (!object || !action) throw new Error('Object and action parameters are required');
      return this.records().filtered('object == $0 && action == $1', object, action);
    });
  }

  /** Those that could run now. */
  findActiveActions(): Promise<Stored<Action>[]> {
    const find = () => this.waiting().filtered('startTime == null || startTime <= $0', new Date());
    return this.list('findActiveActions', find, MOST_FOUND);
  }

  findByPersonId(personId: string): Promise<Stored<Action>[]> {
    return this.list('findByPersonId', () => this.recordsOf('personId', personId), MOST_FOUND);
  }

  findByCardId(cardId: string): Promise<Stored<Action>[]> {
    return this.list('findByCardId', () => this.recordsOf('cardId', cardId));
  }

  findByCardIdAndKey(cardId: string, key: string): Promise<Stored<Action> | undefined> {
    return this.safeExecute(() => {
      return this.toArray(this.recordsOf('cardId', cardId).filtered('key == $0', key))[0];
    }, 'findByCardIdAndKey');
  }

  countNotify(personId: string): Promise<number> {
    return this.safeExecute(() => this.noticesOf(personId).length, 'countNotify');
  }

  findNotify(personId: string): Promise<Stored<Action>[]> {
    return this.safeExecute(() => this.toArray(this.noticesOf(personId)).sort(latestFirst), 'findNotify');
  }

  // --- engagements

  /**
   * The latest engagement that is not among the attempted ones. For a card, its own come first, then
   * actions that belong to no card.
   */
  nextEngage(cardId = '*', attempted: readonly string[] = []): Promise<StoredEngagement | undefined> {
    return this.safeExecute(() => {
      this.validateId(cardId);
      const personId = this.persons.getPersonId();
      if (!personId) return undefined;
      const candidates = this.toArray(this.waiting().filtered('object == $0 && personId == $1', 'engage', personId))
        .filter(({ id, key, action }) => ENGAGEMENTS.includes(action) && key !== INTENT_KEY && !attempted.includes(id))
        .sort(latestFirst);
      const next =
        cardId === '*'
          ? candidates[0]
          : (candidates.find((candidate) => candidate.cardId === cardId) ??
            candidates.find((candidate) => candidate.action === EngageAction.ACTION && !candidate.cardId));
      return next && describeEngagement(next);
    }, 'nextEngage');
  }

  // --- what is to be done later

  createDeferredAction(fields: Partial<Action>): Promise<Stored<Action>> {
    return this.create({ ...fields, object: ActionObject.ACTION, action: ActionAction.DEFER });
  }

  /** Whatever it is that waits. Those that run it ask for what they can run, below. */
  findDeferredActions(limit = MOST_AT_ONCE): Promise<Stored<Action>[]> {
    return this.list('findDeferredActions', () => this.deferred(), Math.min(limit, MAX_DEFERRED_ACTIONS));
  }

  deleteDeferredAction(id: string): Promise<void> {
    return this.safeExecute(async () => {
      const { object, action } = await this.requireLive(id, 'Deferred action');
      if (object !== ActionObject.ACTION || action !== ActionAction.DEFER) {
        throw new Error('Action is not a deferred action');
      }
      await this.delete(id);
    }, 'deleteDeferredAction');
  }

  /** Work that the server has left here; its data name the object and the verb of a deferred operation. */
  findStoredOperations(): Promise<Stored<Action>[]> {
    return this.findDeferred('findStoredOperations', (data) => Boolean(data.object && data.action));
  }

  /** Runs of this phone that failed and may succeed another time. */
  findStoredRuns(): Promise<Stored<Action>[]> {
    return this.findDeferred('findStoredRuns', ({ data }) => isObject(data) && isObject(data.originalCommand));
  }

  async markActionCompleted(id: string): Promise<void> {
    await this.requireLive(id);
    await this.update(id, { deletedAt: new Date() });
  }

  /** It stays, and is tried again. */
  async markActionFailed(id: string, { code, message }: { code: string; message: string }): Promise<void> {
    await this.requireLive(id);
    await this.update(id, { data: { error: { code, message } } });
  }

  /** Removes for good what has served its time, also what is done already. */
  async purge(): Promise<void> {
    const overdue = await this.safeExecute(
      () =>
        this.records(true)
          .filtered('purgeTime <= $0', new Date())
          .map(({ id }) => id),
      'purge',
    );
    await this.batchDelete(overdue);
  }

  async batchDelete(ids: readonly string[]): Promise<void> {
    if (ids.length === 0) return;
    await this.deleteMany(ids);
    this.emitEvent(Events.ACTION_DELETED_BATCH, { count: ids.length, ids });
  }

  protected override beforeCreate(data: Values, context: OperationContext): Promise<Values> | Values {
    for (const field of ['object', 'action']) {
      if (typeof data[field] !== 'string') throw new Error(`Action ${field} is required and must be a string`);
    }
    const personId = data.personId ?? this.persons.getPersonId();
    if (personId === 'anonymous') throw new Error('Cannot create action for anonymous user');
    return super.beforeCreate({ ...data, personId }, context);
  }

  /** Neither done nor over. */
  private waiting(): Results<Action> {
    return this.records().filtered(
      '(endTime == null || endTime >= $0) && (purgeTime == null || purgeTime > $0)',
      new Date(),
    );
  }

  private deferred(): Results<Action> {
    return this.waiting().filtered('object == $0 && action == $1', ActionObject.ACTION, ActionAction.DEFER);
  }

  private recordsOf(owner: 'cardId' | 'personId', id: string): Results<Action> {
    this.validateId(id);
    return this.records().filtered(`${owner} == $0`, id);
  }

  private noticesOf(personId: string): Results<Action> {
    this.validateId(personId);
    return findNotices(this.realm, personId);
  }

  /** The first ones that there are, the newest of them first. */
  private list(operation: string, find: () => Results<Action>, most?: number): Promise<Stored<Action>[]> {
    return this.safeExecute(() => this.toArray(find()).slice(0, most).sort(newestFirst), operation);
  }

  private findDeferred(operation: string, isWanted: (data: PlainObject) => boolean): Promise<Stored<Action>[]> {
    return this.safeExecute(() => {
      return this.toArray(this.deferred())
        .filter((action) => isWanted(dataOf(action)))
        .sort(byTurn)
        .slice(0, MOST_AT_ONCE);
    }, operation);
  }

  private async requireLive(id: string, what = 'Action'): Promise<Stored<Action>> {
    const action = await this.findById(id);
    if (action) return action;
    throw new Error(`${what} not found: ${id}`);
  }
}

export const createActionRepositoryService = (eventEmitter: EventBus, persons: Persons): ActionRepositoryService =>
  new ActionRepositoryService(DatabaseManager.getInstance(), eventEmitter, persons);

declare module '@/core/services' {
  interface PartyServices {
    actionRepository: ActionRepositoryService;
  }
}
