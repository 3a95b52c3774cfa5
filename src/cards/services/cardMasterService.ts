/** Answers questions about card programs, and completes what the phone knows of those of new cards. */
import { isHidden, restoreCard } from '@/actions/command/heldCards';
import { messageOr } from '@/core/errors/caught';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getValue, type PlainObject } from '@/core/util/objects';
import { SharedRuns } from '@/core/util/sharedRuns';
import { toPlainObject } from '@/data/records/base/stringified';
import { type Card, CardState, isCardInForce, stepOf } from '@/data/records/cards/card';
import { type CardMaster, isManagedCard, StepType } from '@/data/records/cards/cardMaster';
import { WidgetModel } from '@/data/records/cards/widget';
import type { Stored } from '@/platform/database/types';
import { getSyncEngine } from '@/remote/sync/models/models';
import { getPlaceSyncCoordinator } from '@/remote/sync/models/places';
import type { CardMasterRepositoryService } from '../records/cardMasterRepository';
import { CARDMASTER_CONSTANTS, CardMasterError } from '../records/cardMasterRules';
import type { CardRepositoryService } from '../records/cardRepository';
import { getAppCredentials, getCardMasterCredentials, mergeCredentials } from './credentials';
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

/** What programs are looked for by; those of any other member count when it is absent or empty. */
interface DiscoveryContext {
  readonly masterIds?: readonly string[];
  readonly merchantIds?: readonly string[];
  readonly placeListIds?: readonly string[];
}

interface HiddenCard {
  readonly id: string;
  readonly masterId: string;
  readonly master: Stored<CardMaster>;
  readonly hiddenAt: Date;
  readonly canRestore: true;
  readonly restore: () => Promise<Card>;
}

export class CardMasterService {
  private readonly qualificationEngine: QualificationEngine;
  /** By card master: replies of the server name a card again and again. */
  private readonly hydrations = new SharedRuns<void>();
  private readonly refreshes = new SharedRuns<void>();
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

  findByCardId(cardId: string): Promise<Stored<CardMaster> | null> {
    return inWords('Failed to find CardMaster by card ID', ERRORS.NOT_FOUND, async () => {
      if (!cardId) throw new Error('Card ID is required');
      const card = await this.cardRepository.findById(cardId);
      return card && this.cardMasterRepository.findById(card.masterId);
    });
  }

  /** Fetches it anew, once for all who ask meanwhile. */
  refreshCardMaster(masterId: string): Promise<void> {
    return inWords('Failed to refresh CardMaster', ERRORS.QUERY_FAILED, async () => {
      requireIds({ 'CardMaster ID': masterId });
      await this.refreshes.run(masterId, async () => void (await getSyncEngine().fetch('CardMaster', [masterId])));
    });
  }

  /** Programs that are offered to everybody, narrowed to those of some merchants or stores. */
  discoverCardMasters(context: DiscoveryContext): Promise<Stored<CardMaster>[]> {
    return inWords('Failed to find discoverable CardMasters', ERRORS.QUERY_FAILED, async () => {
      const { masterIds, merchantIds = [], placeListIds = [] } = context;
      const all = await this.cardMasterRepository.findDiscoverable(masterIds);
      const found = all.filter(
        (master) =>
          (merchantIds.length === 0 || merchantIds.includes(master.merchantId ?? '')) &&
          (placeListIds.length === 0 || master.placeListIds.some((id) => placeListIds.includes(id))),
      );
      const news = { context, discoverableCount: found.length, totalCount: all.length };
      this.eventEmitter.emit(Events.CARDMASTER_DISCOVERY_COMPLETED, news, EMITTER);
      return found;
    });
  }

  /** Cards of these programs that the person has put away and could use again. */
  findHiddenCards(masterIds: readonly string[]): Promise<HiddenCard[]> {
    return inWords('Failed to find hidden cards', ERRORS.QUERY_FAILED, async () => {
      if (masterIds.length === 0) return [];
      const { cardRepository, eventEmitter } = this;
      const cards = (await cardRepository.findByMasterIds(masterIds, true)).filter(
        (card) => isHidden(card) && card.state === CardState.ACTIVE && isCardInForce(card),
      );
      const masters = await this.cardMasterRepository.findByIds([...new Set(cards.map(({ masterId }) => masterId))]);
      const hidden = cards.flatMap((card): HiddenCard[] => {
        const { id, masterId, hiddenAt } = card;
        const master = masters.find((one) => one.id === masterId);
        const restore = () => restoreCard(card, { cardRepository, eventEmitter });
        return master && hiddenAt ? [{ id, masterId, master, hiddenAt, canRestore: true, restore }] : [];
      });
      const timestamp = new Date().toISOString();
      const news = { masterIds, hiddenCardsFound: hidden.length, timestamp };
      eventEmitter.emit(Events.CARDMASTER_HIDDEN_CARDS_SEARCHED, news, EMITTER);
      return hidden;
    });
  }

  // Steps of a card on its way to the person

  getCurrentStep(cardId: string): Promise<StepType> {
    return inWords('Failed to get current step', ERRORS.QUERY_FAILED, async () => {
      return stepOf((await this.cardRepository.findById(cardId)) ?? {});
    });
  }

  /** Moves the card to this step, forwards or back. */
  async setStep(cardId: string, step: StepType): Promise<void> {
    try {
      const { flow } = (await this.cardRepository.findById(cardId)) ?? {};
      if (!flow) throw new Error('Card has no flow defined');
      const at = flow.steps?.indexOf(step) ?? -1;
      if (at < 0) throw new Error(`Step ${step} not found in flow`);
      await this.cardRepository.update(cardId, { flow: { ...toPlainObject(flow), at } });
      this.eventEmitter.emit(Events.CARD_STATE_CHANGED, { cardId, step }, EMITTER);
      log.info(`Step transition: ${step} (index ${at}) for card ${cardId}`);
    } catch (cause) {
      throw new CardMasterError(`Failed to transition step: ${messageOr(cause)}`, ERRORS.QUERY_FAILED, cause);
    }
  }

  /** The way of a new card, by what its program asks for. */
  getStepFlow({ features, sharePolicies }: Pick<CardMaster, 'features' | 'sharePolicies'>): StepType[] {
    return [
      ...(features?.pay2Join ? [StepType.PAYMENT] : []),
      StepType.REGISTER,
      ...(sharePolicies?.length ? [StepType.SHAREORUSE] : []),
      StepType.DONE,
    ];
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

  readonly getAppCredentials = getAppCredentials;
  readonly getCardMasterCredentials = getCardMasterCredentials;

  /** What the brand has for its whole program, over what the app has. */
  async getCredentials(masterId: string, kind: string, provider?: string): Promise<PlainObject> {
    if (!masterId || !kind) throw new CardMasterError('masterId and kind are required', ERRORS.INVALID_DATA);
    const credentials = await mergeCredentials(
      getAppCredentials(kind, provider),
      getCardMasterCredentials(masterId, kind, provider),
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
    // The server also tells of cards that are gone, and others of the same program can come with them.
    if (!(await this.cardRepository.findById(cardId).catch(() => null))) return;
    await this.ensureManagedCardMasterHydrated(masterId, engine);
    await this.fetchPlacesForNewCard(cardId, engine);
  };

  /** A card is drawn from its program, which its brand may have changed. Never fails: without a network it comes later. */
  async ensureManagedCardMasterHydrated(masterId: string, engine = getSyncEngine()): Promise<void> {
    try {
      await this.hydrations.run(masterId, async () => {
        const master = await this.cardMasterRepository.findById(masterId);
        if (!master || isManagedCard(master)) await engine.fetch('CardMaster', [masterId]);
      });
    } catch (cause) {
      log.error('Managed CardMaster hydration failed', { masterId }, cause);
    }
  }

  /** A card is of use in its stores. Never fails either. */
  async fetchPlacesForNewCard(cardId: string, engine = getSyncEngine()): Promise<void> {
    try {
      if (await this.cardRepository.exists(cardId)) await getPlaceSyncCoordinator(engine).fillGaps();
    } catch (cause) {
      log.error('Failed to fetch places for card', { cardId }, cause);
    }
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
