/**
 * What the signed-in person is interested in, as context records that go to the server with the
 * person. The heart of it are two affinity maps, by category and by brand: seeded once a sign-in
 * from the cards that the person holds, and raised with every new card.
 */
import { asError } from '@/core/errors/caught';
import { type EventBus, EventSource, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getPartyServices } from '@/core/services';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { DatabaseManager } from '@/data/database/manager';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { PersonContext, PersonInsight } from '@/data/records/person/personInsights';
import { BaseService } from '@/data/repositoryBase/baseService';
import { clock } from '@/platform/clock';
import type { Database, Stored } from '@/platform/database/types';
import { addBrands, addCategories, type CategoryTags, categoriesOf, readCategoryTags } from './affinities';
import {
  type BehaviorInsight,
  type ContextPattern,
  type ContextValidation,
  findPatterns,
  type Recommendation,
  recommend,
  toInsight,
  validateData,
} from './analysis';
import { resolveBrandKey } from './brandKey';
import {
  activeAffinities,
  type Context,
  type ContextChange,
  type ContextChanges,
  type ContextQuery,
  changeContext,
  dataOf,
  findContexts,
  makeContext,
  readable,
  writeAffinities,
} from './contextRecords';
import { ContextDomainService } from './domainRules';
import { CARD_WEIGHT, countMasters, heldMasterIds } from './heldCards';
import {
  type BrandContextData,
  type CategoryContextData,
  CONTEXT_DETECTION_CONSTANTS,
  ContextDetectionError,
  isValidContextType,
} from './vocabulary';

const { DEFAULTS, ERRORS, SERVICE_NAME } = CONTEXT_DETECTION_CONSTANTS;
const SEEDED_KEY = 'affinity_seeded_v1';

interface ContextInput {
  contextType: string;
  contextData: object;
  priority?: number;
  expiresAt?: Date;
}

const flags = () => openStore(MMKV_INSTANCE_IDS.MIGRATION);

/** At sign-out: the next person's cards are counted again. */
export const clearAffinitySeedFlag = (): void => flags().delete(SEEDED_KEY);

function requireId(id: unknown, message: string, code: string): void {
  if (typeof id !== 'string' || !id.trim()) throw new ContextDetectionError(message, code);
}
const requirePerson = (id: unknown) => requireId(id, 'Invalid person ID', ERRORS.INVALID_PERSON_ID);
const requireContext = (id: unknown) => requireId(id, 'Invalid context ID', ERRORS.CONTEXT_NOT_FOUND);

export class ContextDetectionService extends BaseService {
  private database: Database | null = null;
  private bus: EventBus | null = null;
  private unsubscribe: Array<() => void> = [];

  constructor() {
    super(SERVICE_NAME, ['DatabaseManager', 'EventEmitter']);
  }

  // The person's cards

  /** The flag is set only by a run that has found the card masters: they may still be on their way. */
  async seedAffinityFromExistingCards(personId: string): Promise<void> {
    if (flags().getBoolean(SEEDED_KEY) || !this.database || !personId) return;
    try {
      await getPartyServices().settingsService.ensureDiscover();
      // The person may have signed out meanwhile, or another run has been faster: two would count every card twice.
      const { database } = this;
      if (!database || flags().getBoolean(SEEDED_KEY)) return;
      const masterIds = heldMasterIds(database, personId);
      const known = this.readCategoryTags();
      const { categories, brands, categorised, found } = countMasters(database, masterIds, known);
      if (!found) return;
      const existing = activeAffinities(database, personId);
      const changes = writeAffinities(database, personId, existing, {
        category: categories.size ? addCategories(dataOf(existing.get('category')), categories, categorised) : null,
        brand: brands.size ? addBrands(dataOf(existing.get('brand')), brands) : null,
      });
      flags().set(SEEDED_KEY, true);
      this.announce(changes);
      this.logger.debug('Affinity seed complete', { cards: masterIds.length });
    } catch (cause) {
      this.recordError(asError(cause));
      this.logger.warn('Affinity seed failed', {}, cause);
    }
  }

  async handleCardCreated(personId: string, masterId: string): Promise<void> {
    const startedAt = clock.monotonic();
    try {
      const { database } = this;
      const master = database?.objectForPrimaryKey<CardMaster>('CardMaster', masterId);
      if (!database || !master) return;
      const tags = master.tags?.category ?? [];
      const brandKey = resolveBrandKey(master.brand);
      if (!tags.length && !brandKey) return;
      const existing = activeAffinities(database, personId);
      const category = tags.length ? this.prepareCategoryData(existing.get('category'), tags, CARD_WEIGHT) : null;
      const brand = brandKey ? this.prepareBrandData(existing.get('brand'), brandKey, CARD_WEIGHT) : null;
      this.announce(writeAffinities(database, personId, existing, { category, brand }));
      this.logger.debug('handleCardCreated', { duration: (clock.monotonic() - startedAt).toFixed(1) });
    } catch (cause) {
      this.recordError(asError(cause));
    }
  }

  prepareCategoryData(
    existing: Context | null | undefined,
    tags: Iterable<string | null>,
    weight: number,
  ): CategoryContextData | null {
    const categories = categoriesOf(this.readCategoryTags(), tags);
    if (!categories.size) return null;
    return addCategories(dataOf(existing), new Map([...categories].map((key) => [key, weight])), 1);
  }

  prepareBrandData(existing: Context | null | undefined, brandKey: string, weight: number): BrandContextData {
    return addBrands(dataOf(existing), new Map([[brandKey, { score: weight, interactions: 1 }]]));
  }

  // Context records

  createContext(personId: string, input: ContextInput): Promise<Context> {
    return this.operation('Failed to create context', () => {
      requirePerson(personId);
      this.validateInput(input);
      const { contextType, contextData, priority, expiresAt } = input;
      const database = this.requireDatabase();
      const context = database.write(() =>
        makeContext(database, { personId, contextType, contextData, priority, expiresAt }),
      );
      this.announce([{ personId, contextId: context.id, contextType, action: 'context_created' }]);
      return context;
    });
  }

  updateContext(contextId: string, changes: ContextChanges): Promise<Context> {
    return this.operation('Failed to update context', () => {
      const context = this.requireStored(contextId);
      this.requireDatabase().write(() => changeContext(context, changes));
      const { personId, contextType } = context;
      this.announce([{ personId, contextId, contextType, action: 'context_updated' }]);
      return context;
    });
  }

  deleteContext(contextId: string): Promise<void> {
    return this.operation('Failed to delete context', () => {
      const context = this.requireStored(contextId);
      const { personId, contextType } = context;
      const database = this.requireDatabase();
      database.write(() => database.delete(context));
      this.announce([{ personId, contextId, contextType, action: 'context_deleted' }]);
    });
  }

  getContext(contextId: string): Promise<Context | null> {
    return this.operation('Failed to get context', () => this.stored(contextId));
  }

  /** Newest first; active or not, but only valid ones unless asked otherwise. */
  getPersonContexts(personId: string, options: ContextQuery = {}): Promise<Context[]> {
    return this.operation('Failed to get person contexts', () => this.findContexts(personId, options));
  }

  // What they say together

  detectContextPatterns(personId: string): Promise<ContextPattern[]> {
    return this.operation('Failed to detect context patterns', () => this.findPatterns(personId));
  }

  generateContextInsights(personId: string): Promise<Array<Stored<PersonInsight>>> {
    return this.operation('Failed to generate context insights', () => {
      const database = this.requireDatabase();
      return this.findPatterns(personId).map(({ pattern, frequency, confidence }) => {
        const now = new Date();
        const description = `User shows ${pattern.toLowerCase()} with ${frequency} occurrences`;
        return database.write(() =>
          database.create<PersonInsight>('PersonInsight', {
            personId,
            insightType: 'behavioral',
            insightData: JSON.stringify({ description, pattern, frequency }),
            confidence,
            generatedAt: now,
            createdAt: now,
            modifiedAt: now,
          }),
        );
      });
    });
  }

  analyzeUserBehavior(personId: string) {
    return this.operation('Failed to analyze user behavior', async () => {
      const patterns = this.findPatterns(personId);
      const insights = patterns.map(toInsight);
      return {
        personId,
        analysisDate: new Date(),
        patterns,
        insights: insights.map((insight) => ({ ...insight, actionable: true })),
        recommendations: await this.generateBasicRecommendations(personId, insights),
        confidence: DEFAULTS.ANALYSIS_CONFIDENCE_THRESHOLD,
      };
    });
  }

  async generateBasicRecommendations(
    _personId: string,
    insights: readonly BehaviorInsight[],
  ): Promise<Recommendation[]> {
    return recommend(insights);
  }

  async validateContextData(contextType: string, contextData: unknown): Promise<ContextValidation> {
    return this.checkData(contextType, contextData);
  }

  // Lifecycle

  protected onInitialize(): void {
    try {
      const database = DatabaseManager.getInstance();
      for (const name of ['PersonContext', 'PersonInsight']) {
        if (!database.schema.some((schema) => schema.name === name)) {
          throw new Error(`Required schema not found: ${name}`);
        }
      }
      this.database = database;
      this.bus = globalEventEmitter;
      this.unsubscribe = [
        this.bus.on(
          Events.CARD_CREATED,
          ({ personId, masterId }) => {
            void this.handleCardCreated(personId, masterId);
          },
          SERVICE_NAME,
        ),
        this.bus.on(
          Events.PARTY_CARD_RESTORATION_COMPLETED,
          ({ personId }) => this.startSeeding(personId || this.currentPersonId()),
          SERVICE_NAME,
        ),
      ];
      this.startSeeding(this.currentPersonId());
    } catch (cause) {
      const details = { originalError: cause };
      throw new ContextDetectionError(`Failed to initialize ${SERVICE_NAME}`, ERRORS.ANALYSIS_FAILED, details);
    }
  }

  protected onDispose(): void {
    for (const end of this.unsubscribe.splice(0)) end();
    this.database = null;
    this.bus = null;
  }

  private currentPersonId(): string {
    return getPartyServices().personService.getPersonId();
  }

  private startSeeding(personId: string): void {
    if (personId) void this.seedAffinityFromExistingCards(personId);
  }

  private readCategoryTags(): CategoryTags {
    return readCategoryTags(getPartyServices().settingsService.getDiscover('categories'));
  }

  private announce(changes: readonly ContextChange[]): void {
    for (const change of changes) {
      this.bus?.emit(Events.PERSON_UPDATED, { ...change, source: EventSource.SYSTEM }, SERVICE_NAME);
    }
  }

  private findPatterns(personId: string): ContextPattern[] {
    return findPatterns(this.findContexts(personId, { isActive: true }));
  }

  private findContexts(personId: string, options: ContextQuery): Context[] {
    requirePerson(personId);
    const { isValid, errors } = ContextDomainService.validateQueryOptions(options);
    if (!isValid) {
      throw new ContextDetectionError(`Invalid query options: ${errors.join(', ')}`, ERRORS.VALIDATION_FAILED);
    }
    return findContexts(this.requireDatabase(), personId, options);
  }

  private stored(contextId: string): Context | null {
    requireContext(contextId);
    return readable(this.requireDatabase().objectForPrimaryKey<PersonContext>('PersonContext', contextId));
  }

  private requireStored(contextId: string): Context {
    const context = this.stored(contextId);
    if (!context) throw new ContextDetectionError(`Context not found: ${contextId}`, ERRORS.CONTEXT_NOT_FOUND);
    return context;
  }

  private requireDatabase(): Database {
    if (!this.database) throw new ContextDetectionError('Database connection not available', ERRORS.ANALYSIS_FAILED);
    return this.database;
  }

  private checkData(contextType: string, contextData: unknown): ContextValidation {
    try {
      return validateData(contextType, contextData);
    } catch (cause) {
      this.recordError(asError(cause));
      return { isValid: false, errors: ['Validation failed due to unexpected error'], warnings: [] };
    }
  }

  private validateInput(input: ContextInput | null | undefined): void {
    if (!input) throw new ContextDetectionError('Invalid context input', ERRORS.INVALID_CONTEXT_DATA);
    const { contextType, contextData } = input;
    if (!isValidContextType(contextType)) {
      throw new ContextDetectionError(`Invalid context type: ${contextType}`, ERRORS.INVALID_CONTEXT_TYPE);
    }
    const { isValid, errors } = this.checkData(contextType, contextData);
    if (isValid) return;
    const message = `Context data validation failed: ${errors.join(', ')}`;
    throw new ContextDetectionError(message, ERRORS.VALIDATION_FAILED);
  }

  /** Only an initialised service works; every other failure leaves with a code of its own. */
  private async operation<T>(failureMessage: string, work: () => Promise<T> | T): Promise<T> {
    this.validateNotDisposed();
    this.validateInitialized();
    try {
      return await work();
    } catch (cause) {
      this.recordError(asError(cause));
      if (cause instanceof ContextDetectionError) throw cause;
      throw new ContextDetectionError(failureMessage, ERRORS.ANALYSIS_FAILED, { originalError: cause });
    }
  }
}

export const createContextDetectionService = (): ContextDetectionService => new ContextDetectionService();

declare module '@/core/services' {
  interface PartyServices {
    contextDetectionService: ContextDetectionService;
  }
}
