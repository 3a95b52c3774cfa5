/**
 * The signed-in person, with the contexts and insights that hang off the record. A device holds
 * one person: every lookup reads the first record and compares it with what was asked.
 *
 * Contact lists are written as a whole and outside change tracking, because the person service
 * sends them itself; they are marked as changed only until the server has them.
 */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { isObject } from '@/core/util/objects';
import { DatabaseManager } from '@/data/database/manager';
import { changedMembers, deltaAfterUpload, joinedDeltas } from '@/data/records/base/rows';
import { fieldAsText } from '@/data/records/base/stringified';
import type { Email, Phone } from '@/data/records/person/contact';
import { type Person, PersonModel } from '@/data/records/person/person';
import {
  type PersonContext,
  PersonContextModel,
  type PersonContextType,
  type PersonInsight,
} from '@/data/records/person/personInsights';
import {
  type FindOptions,
  ModelRepository,
  type OperationContext,
  type ValidationResult,
  type Values,
} from '@/data/repositoryBase/modelRepository';
import type { Database, Results, Stored } from '@/platform/database/types';
import { type ContextChanges, changeContext, makeContext, spentContexts } from '../contexts/contextRecords';
import { isCompletenessAffected, scoreCompleteness } from './completeness';
import { PERSON_CONSTANTS, PersonError, validateContactTypes, validateEmail, validatePhone } from './personRules';

const { ERRORS, DEFAULTS } = PERSON_CONSTANTS;

export const CONTACT_LISTS = ['emailList', 'phoneList', 'dateList', 'addressList'] as const;

const VERIFIED_FIELDS: ReadonlySet<string> = new Set([
  'familyName',
  'givenName',
  'fullName',
  'alias',
  'gender',
  'ethnicity',
  'religion',
  'name',
  'emailList',
  'addressList',
  'dateList',
  'image',
  'brands',
  'products',
  'tags',
  'createdAt',
  'modifiedAt',
  'registeredAt',
]);
const IMMUTABLE_FIELDS = ['id', 'createdAt'];
const VALID: ValidationResult = { isValid: true, errors: [], warnings: [] };

type NewPersonContext = Pick<PersonContext, 'contextType' | 'contextData'> &
  Partial<Pick<PersonContext, 'priority' | 'isActive' | 'expiresAt'>>;

interface PersonQuery extends Pick<FindOptions, 'offset' | 'limit'> {
  email?: string;
  phone?: string;
}

const hasEmail = (person: Person, wanted: string): boolean =>
  person.emailList.some(({ address }: Email) => address === wanted);
const hasPhone = (person: Person, wanted: string): boolean =>
  person.phoneList.some(({ number, fullNumber }: Phone) => number === wanted || fullNumber === wanted);

export class PersonRepositoryService extends ModelRepository<Person> {
  constructor(database: Database, eventEmitter: EventBus) {
    super(database, PersonModel, 'PersonRepositoryService', eventEmitter);
  }

  protected getCreateEventType(): string {
    return Events.PERSON_CREATED;
  }
  protected getUpdateEventType(): string {
    return Events.PERSON_UPDATED;
  }
  protected getDeleteEventType(): string {
    return Events.PERSON_DELETED;
  }

  // The person

  /** Never fails. */
  getPerson(): Stored<Person> | null {
    try {
      const [person] = this.records(true);
      if (person) this.setupStringifyObjectsWrappers(person);
      return person ?? null;
    } catch (cause) {
      this.logger.warn('Failed to get current person', {}, cause);
      return null;
    }
  }

  getCoreProfile(id: string): Promise<Stored<Person> | null> {
    return this.explained('Failed to get core profile', () => this.findById(id));
  }

  async findByEmail(email: string): Promise<Stored<Person> | null> {
    validateEmail(email);
    return this.explained('Failed to find person by email', () => this.personIf((person) => hasEmail(person, email)));
  }

  async findByPhone(phone: string): Promise<Stored<Person> | null> {
    validatePhone(phone);
    return this.explained('Failed to find person by phone', () => this.personIf((person) => hasPhone(person, phone)));
  }

  override findWithOptions({ email, phone, offset, limit }: PersonQuery = {}): Promise<Stored<Person>[]> {
    return this.explained('Failed to query persons', async () => {
      if (email || phone) {
        const person = await (email ? this.findByEmail(email) : this.findByPhone(phone ?? ''));
        return person ? [person] : [];
      }
      const start = offset ?? DEFAULTS.OFFSET;
      return this.records(true).slice(start, start + (limit ?? DEFAULTS.LIMIT));
    });
  }

  /** Whether nobody else on this device has the number. Of accounts the server knows, and says so to the screens. */
  async checkMobileUniqueness(mobile: string, personId?: string): Promise<boolean> {
    validatePhone(mobile);
    const look = (): boolean => !this.personIf((person) => person.id !== personId && hasPhone(person, mobile));
    return this.explained('Failed to check mobile uniqueness', look, ERRORS.MOBILE_NOT_UNIQUE);
  }

  calculateProfileCompleteness(person: Stored<Person>): number {
    let isKnown = false;
    try {
      isKnown = this.activeContexts(person.id).length > 0;
    } catch (cause) {
      this.logger.debug('Contexts not counted', {}, cause);
    }
    return scoreCompleteness(person, isKnown);
  }

  /**
   * Marks contact lists, or entries of them, as changed while they are on their way to the server: neither its next
   * row nor the end of the app may undo them. The answered function takes the outcome. What has arrived loses the
   * mark, unless it was changed meanwhile; the rest goes with the next synchronisation.
   */
  markWhileSent(id: string, changes: readonly string[]): (hasArrived: boolean) => void {
    const change = (write: (person: Stored<Person>) => void): void => {
      const person = this.realm.objectForPrimaryKey<Person>(this.schemaName, id);
      if (person && changes.length) this.realm.write(() => write(person));
    };
    const mark = (person: Stored<Person>): void => {
      person._delta = joinedDeltas(person._delta, changes);
    };
    let sent: Values = {};
    change((person) => {
      mark(person);
      sent = person.toJSON();
    });
    return (hasArrived) =>
      change((person) => {
        if (hasArrived) {
          const present: Values = person.toJSON();
          // Of a list the server takes only the entries that are named: what an earlier call has left stays.
          const isSent = (name: string): boolean =>
            changes.includes(name) &&
            changedMembers(person._delta, name).length === 0 &&
            fieldAsText(present, name) === fieldAsText(sent, name);
          person._delta = deltaAfterUpload(person._delta, isSent);
        } else {
          mark(person);
          person.modifiedAt = new Date();
        }
      });
  }

  /**
   * The server's word on the person once it has proved a new number. Edits that it lacks stay; the numbers are its own.
   */
  keepVerified({ id, phoneList, ...fields }: Partial<Person>): void {
    if (!id || !phoneList?.length) return;
    const person = this.realm.objectForPrimaryKey<Person>(this.schemaName, id);
    const unsent = new Set<string>(person?._delta);
    const known = Object.entries(fields).filter(([name]) => VERIFIED_FIELDS.has(name) && !unsent.has(name));
    unsent.delete('phoneList');
    const _delta = [...unsent];
    const sync = { _delta, ...(_delta.length === 0 && { lastSyncedAt: new Date() }) };
    const values = { ...Object.fromEntries(known), phoneList };
    this.realm.write(() => {
      if (person) Object.assign(person, PersonModel.toStored(values), sync);
      else PersonModel.create(this.realm, { id, ...values, ...sync });
    });
  }

  // Writing the person

  protected override validateForCreate(data: Values): ValidationResult {
    validateContactTypes(data);
    return VALID;
  }

  protected override afterCreate(person: Stored<Person>): void {
    this.storeCompleteness(person);
  }

  protected override validateForUpdate(_id: string, changes: Values): ValidationResult {
    const immutable = IMMUTABLE_FIELDS.find((field) => field in changes);
    if (immutable) throw new PersonError(`Cannot update immutable field: ${immutable}`, ERRORS.INVALID_DATA);
    validateContactTypes(changes);
    return VALID;
  }

  /** Moves the contact lists from the changes to the context, and notes there what the profile was. */
  protected override async beforeUpdate(id: string, changes: Values, context: OperationContext): Promise<Values> {
    const current = await this.findById(id);
    if (current) {
      const metadata = isObject(context.metadata) ? context.metadata : {};
      context.metadata = Object.assign(metadata, { oldProfileData: profileOf(current) });
    }
    const rest = { ...changes };
    for (const list of CONTACT_LISTS) {
      if (rest[list]) context[list] = rest[list];
      delete rest[list];
    }
    return super.beforeUpdate(id, rest, context);
  }

  protected override performUpdate(person: Stored<Person>, changes: Values, context: OperationContext): Stored<Person> {
    return Object.assign(super.performUpdate(person, changes, context), PersonModel.toStored(listsOf(context)));
  }

  protected override afterUpdate(person: Stored<Person>, changes: Values, context: OperationContext): void {
    if (isCompletenessAffected({ ...changes, ...listsOf(context) })) this.storeCompleteness(person);
  }

  /** Bookkeeping: never uploaded, and no reason for the person's own change to fail. */
  private storeCompleteness(person: Stored<Person>): void {
    try {
      const profileCompleteness = this.calculateProfileCompleteness(person);
      if (profileCompleteness === person.profileCompleteness) return;
      this.realm.write(() => Object.assign(person, { profileCompleteness, lastUpdated: new Date() }));
    } catch (cause) {
      this.logger.debug('Completeness not stored', {}, cause);
    }
  }

  // Contexts and insights

  /** The active ones, newest first. */
  getPersonContexts(personId: string, contextType?: PersonContextType): Promise<Stored<PersonContext>[]> {
    return this.explained('Failed to get person contexts', () => {
      this.validateId(personId);
      const contexts = [...this.activeContexts(personId, contextType).sorted('lastUpdated', true)];
      for (const context of contexts) PersonContextModel.setupStringifyObjectsWrappers(context);
      return contexts;
    });
  }

  /** Replaces all of the person's contexts of the given types. */
  updatePersonContexts(personId: string, contexts: readonly NewPersonContext[]): Promise<void> {
    const replace = (): void => {
      const types = contexts.map(({ contextType }) => contextType).filter(Boolean);
      this.realm.write(() => {
        this.realm.delete(this.contexts().filtered('personId == $0 && contextType IN $1', personId, types));
        for (const { contextType, contextData, priority, isActive, expiresAt } of contexts) {
          PersonContextModel.create(this.realm, {
            personId,
            contextType,
            contextData,
            priority: priority ?? 1,
            isActive: isActive ?? true,
            expiresAt,
          });
        }
      });
    };
    return this.explained('Failed to update person contexts', replace, ERRORS.INVALID_DATA);
  }

  /** Beside those that the person has of its type. */
  createContextWithHook(personId: string, context: NewPersonContext): Promise<void> {
    const create = async (): Promise<void> => {
      const person = await this.findById(personId);
      if (!person) throw new PersonError(`Person with id ${personId} not found`, ERRORS.NOT_FOUND);
      this.realm.write(() => {
        makeContext(this.realm, { personId, ...context });
        Object.assign(person, { lastUpdated: new Date() });
      });
    };
    return this.explained('Failed to create context with hooks', create, ERRORS.INVALID_DATA);
  }

  updateContextWithHook(contextId: string, changes: ContextChanges): Promise<void> {
    const update = (): void => {
      const context = this.realm.objectForPrimaryKey<PersonContext>('PersonContext', contextId);
      if (context) this.realm.write(() => changeContext(context, changes));
    };
    return this.explained('Failed to update context with hooks', update, ERRORS.INVALID_DATA);
  }

  /** Answers how many were deleted; everybody's without an id. What the person likes stays. */
  async cleanupExpiredContexts(personId?: string): Promise<number> {
    try {
      const targets = spentContexts(this.realm, personId);
      if (targets.length) this.realm.write(() => this.realm.delete(targets));
      return targets.length;
    } catch (cause) {
      this.logger.warn('Failed to clean up expired contexts', {}, cause);
      return 0;
    }
  }

  async findPersonsByContextType(contextType: PersonContextType): Promise<Stored<Person>[]> {
    requireContextType(contextType);
    return this.explained('Failed to find persons by context type', () => this.personsWithContext(contextType));
  }

  findPersonsWithActiveContexts(): Promise<Stored<Person>[]> {
    return this.explained('Failed to find persons with active contexts', () => this.personsWithContext());
  }

  async personHasContextType(personId: string, contextType: PersonContextType): Promise<boolean> {
    requireContextType(contextType);
    const look = (): boolean => this.activeContexts(personId, contextType).length > 0;
    return this.explained('Failed to check person context type', look);
  }

  getPersonInsights(personId: string, insightType?: string): Promise<Stored<PersonInsight>[]> {
    return this.explained('Failed to get person insights', () => {
      const insights = this.realm.objects<PersonInsight>('PersonInsight').filtered('personId == $0', personId);
      const wanted = insightType ? insights.filtered('insightType == $0', insightType) : insights;
      return [...wanted.sorted('generatedAt', true)];
    });
  }

  private contexts(): Results<PersonContext> {
    return this.realm.objects<PersonContext>('PersonContext');
  }

  private activeContexts(personId: string, contextType?: PersonContextType): Results<PersonContext> {
    const active = this.contexts().filtered('personId == $0 && isActive == true', personId);
    return contextType ? active.filtered('contextType == $0', contextType) : active;
  }

  private personsWithContext(contextType?: PersonContextType): Stored<Person>[] {
    const person = this.personIf(({ id }) => this.activeContexts(id, contextType).length > 0);
    return person ? [person] : [];
  }

  private personIf(test: (person: Stored<Person>) => boolean): Stored<Person> | null {
    const [person] = this.records(true);
    return person && test(person) ? person : null;
  }

  /** Tells callers what failed; the reason is the cause. */
  private async explained<R>(message: string, work: () => R | Promise<R>, code: string = ERRORS.NOT_FOUND): Promise<R> {
    try {
      const result = await work();
      this.autoSetupWrappers(result);
      return result;
    } catch (cause) {
      throw new PersonError(message, code, cause);
    }
  }
}

const listsOf = (context: OperationContext): Values =>
  Object.fromEntries(CONTACT_LISTS.filter((list) => context[list]).map((list) => [list, context[list]]));

function profileOf({ givenName, familyName, phoneList, emailList, dateList }: Person) {
  const birth = dateList.find(({ name }) => name === 'birth');
  return {
    givenName,
    familyName,
    mobile: phoneList[0]?.fullNumber,
    email: emailList[0]?.address,
    birthday: birth && { year: birth.year, month: birth.month, day: birth.day },
  };
}

function requireContextType(contextType: unknown): void {
  if (typeof contextType === 'string' && contextType) return;
  throw new PersonError('Invalid context type', ERRORS.INVALID_DATA);
}

export const createPersonRepositoryService = (eventEmitter: EventBus): PersonRepositoryService =>
  new PersonRepositoryService(DatabaseManager.getInstance(), eventEmitter);

declare module '@/core/services' {
  interface PartyServices {
    personRepository: PersonRepositoryService;
  }
  interface ReceptionServices {
    personRepository: PersonRepositoryService;
  }
}
