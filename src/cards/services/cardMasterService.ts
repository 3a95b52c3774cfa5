/** Answers questions about card programs, and completes what the phone knows of those of new cards. */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getValue, type PlainObject } from '@/core/util/objects';
import { SharedRuns } from '@/core/util/sharedRuns';
import { type CardMaster, isManagedCard } from '@/data/records/cards/cardMaster';
import { WidgetModel } from '@/data/records/cards/widget';
import { getAppCredentialsForKind } from '@/data/secure/appCredentials';
import { SecureStorageService } from '@/data/secure/secureStorage';
import type { Stored } from '@/platform/database/types';
import type { SyncEngine } from '@/remote/sync/engine/engine';
import { getSyncEngine } from '@/remote/sync/models/models';
import { getPlaceSyncCoordinator } from '@/remote/sync/models/places';
import type { CardMasterRepositoryService } from '../records/cardMasterRepository';
import { CARDMASTER_CONSTANTS, CardMasterError } from '../records/cardMasterRules';
import type { CardRepositoryService } from '../records/cardRepository';
import { mergeCredentials } from './credentials';
import { type Qualification, QualificationEngine } from './qualification';

const { ERRORS } = CARDMASTER_CONSTANTS;
const EMITTER = 'CardMasterService';
const log = logger(EMITTER);

/** Gives a failure the words of this service, unless it has the words of a card master already. */
async function inWords<R>(failure: string, code: string, work: () => Promise<R>): Promise<R> {
  try {
    return await work();
  } catch (cause) {
    if (cause instanceof CardMasterError) throw cause;
    throw new CardMasterError(`${failure}: ${cause instanceof Error ? cause.message : cause}`, code, cause);
  }
}

function requireIds(ids: Readonly<Record<string, string>>): void {
  const missing = Object.keys(ids).find((name) => !ids[name]?.trim());
  if (missing) throw new CardMasterError(`${missing} is required`, ERRORS.INVALID_DATA);
}

export class CardMasterService {
  private readonly qualificationEngine: QualificationEngine;
  /** By card master: replies of the server name a card again and again. */
  private readonly completions = new SharedRuns<void>();
  private readonly unsubscribes: ReadonlyArray<() => void>;

  constructor(
    private readonly cardMasterRepository: CardMasterRepositoryService,
    private readonly cardRepository: CardRepositoryService,
    private readonly eventEmitter: EventBus,
  ) {
    this.qualificationEngine = new QualificationEngine(cardMasterRepository, cardRepository, eventEmitter);
    this.unsubscribes = [
      eventEmitter.on(Events.CARD_REGISTER, this.onNewCard),
      eventEmitter.on(Events.CARD_CREATED, this.onNewCard),
    ];
  }

  dispose(): void {
    for (const unsubscribe of this.unsubscribes) unsubscribe();
  }

  findById(masterId: string): Promise<Stored<CardMaster> | null> {
    return inWords('Failed to find CardMaster by ID', ERRORS.NOT_FOUND, () =>
      this.cardMasterRepository.findById(masterId),
    );
  }

  getQualified(masterId: string, personId: string): Promise<Qualification> {
    return inWords('Failed to get qualification', ERRORS.QUERY_FAILED, async () => {
      requireIds({ 'CardMaster ID': masterId, 'Person ID': personId });
      const master = await this.cardMasterRepository.findById(masterId);
      if (!master) throw new CardMasterError('CardMaster not found', ERRORS.NOT_FOUND);
      const owned = await this.cardRepository.findEffectiveCards([masterId], personId);
      return this.qualificationEngine.evaluateQualification(master, personId, owned);
    });
  }

  /** What the brand has for its whole program, over what the app has. */
  async getCredentials(masterId: string, kind: string, provider?: string): Promise<PlainObject> {
    if (!masterId || !kind) throw new CardMasterError('masterId and kind are required', ERRORS.INVALID_DATA);
    const credentials = await mergeCredentials(
      getAppCredentialsForKind(kind, provider),
      SecureStorageService.getMerchantCredential(masterId, kind, provider),
    );
    const credentialCount = Object.keys(credentials).length;
    const announcement = { masterId, kind, provider, credentialCount, timestamp: new Date().toISOString() };
    this.eventEmitter.emit(Events.CARDMASTER_CREDENTIALS_LOADED, announcement, EMITTER);
    return credentials;
  }

  /** Whether the program has such a widget. One that names the kinds it is for must name one of those asked for. */
  hasWidget(master: CardMaster, kind?: string, key?: string, kinds: readonly string[] = []): boolean {
    const widget = master.widgets.find((each) => (key && each.key === key) || each.kind === kind);
    if (widget) WidgetModel.setupStringifyObjectsWrappers(widget);
    const allowed = getValue(widget?.param, 'kinds');
    if (!widget || kinds.length === 0 || !Array.isArray(allowed)) return widget !== undefined;
    return kinds.some((wanted) => allowed.includes(wanted));
  }

  private readonly onNewCard = async ({ cardId = '', masterId }: { cardId?: string; masterId: string }) => {
    // Taken at once: what is under way at a sign-out ends with its engine.
    const engine = getSyncEngine();
    try {
      // The server also tells of cards that are gone, and others of the same program can come with them.
      if (!(await this.cardRepository.findById(cardId))) return;
      await this.completions.run(masterId, () => this.complete(masterId, engine));
    } catch (cause) {
      log.error('Failed to complete a new card', { cardId, masterId }, cause);
    }
  };

  /** A card is drawn from its program, and is of use in its stores. Without a network they come later. */
  private async complete(masterId: string, engine: SyncEngine): Promise<void> {
    const master = await this.cardMasterRepository.findById(masterId);
    if (!master || isManagedCard(master)) await engine.fetch('CardMaster', [masterId]);
    await getPlaceSyncCoordinator(engine).fillGaps();
  }
}

export const createCardMasterService = (
  cardMasterRepository: CardMasterRepositoryService,
  cardRepository: CardRepositoryService,
  eventEmitter: EventBus,
): CardMasterService => new CardMasterService(cardMasterRepository, cardRepository, eventEmitter);

declare module '@/core/services' {
  interface PartyServices {
    cardMasterService: CardMasterService;
  }
}
