/**
 * Decides what the app puts before the person by itself, and when: one thing at a time, never while they are busy,
 * and nothing twice.
 *
 * Whoever thinks that it is a good moment asks with `nextEngage`. What was asked for in a bad one is looked for again
 * as soon as the person is free: holds end in many ways, some of them without a word.
 */
import { ActionObject, EngageAction } from '@/actions/vocabulary';
import { messageOr } from '@/core/errors/caught';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { PermissionFeature, PermissionStatus } from '@/core/permissions/vocabulary';
import type { PartyServices } from '@/core/services';
import { getText, getValue } from '@/core/util/objects';
import { BaseService } from '@/data/repositoryBase/baseService';
import { markQueued, release, selectDNDState, selectIsLocked, selectQueuedEngagements } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { clock } from '@/platform/clock';
import { idsOf } from './popup/presenter';
import { type Explained, primerStates } from './primerState';
import { buildContextKey, cardIdOf, type EngageContext } from './service/context';
import type { Engage, EngagementAnswer } from './service/engagement';
import { findObstacle } from './service/obstacle';
import { RecentPopUps } from './service/recentPopUps';
import { type EngageRun, EngageRuns, type RunServices } from './service/runs';
import { type EngagementSource, engagementSources, type SourceServices } from './service/sources';
import { UpdateChecks } from './updates/updateChecks';

type Services = RunServices & SourceServices & Pick<PartyServices, 'permissionRepository' | 'placeListService'>;

type Reason =
  | 'engaging'
  | 'navigation_in_progress'
  | 'engage_inactive'
  | 'party_not_ready'
  | 'APP_IN_BACKGROUND'
  | 'DND_ACTIVE'
  | 'NO_ENGAGEMENT_AVAILABLE'
  | 'EXECUTION_ERROR';

interface Found extends Partial<Omit<EngageRun, 'outcome'>> {
  readonly success: boolean;
  readonly reason?: Reason;
  readonly engage?: Engage;
  readonly activeEngagementId?: string;
}

interface EngageResult extends Found {
  readonly context: EngageContext;
  readonly timestamp: Date;
  /** Milliseconds. */
  readonly duration: number;
}

interface EngageOptions {
  readonly includeCards?: boolean;
  readonly about?: About;
  /** The person has pressed what told of it. They came for it, so it may even cover their card's code. */
  readonly isAwaited?: boolean;
}

/** The one thing that a notification has told of, or all of its kind. */
interface About {
  readonly object: string;
  readonly id?: string;
}

/** What is being looked for or shown. */
interface Run {
  readonly isAwaited: boolean;
  /** The card that was on screen then. */
  readonly focusedCardId?: string;
  engage?: Engage;
  /** It was queued, and nothing else knows of it. */
  isQueued?: boolean;
}

const SERVICE = 'EngageService';
const LOOK_AGAIN_MS = 500;
/** A screen that has not come by then never will. */
const NAVIGATION_MS = 3000;
/** Whoever has done nothing else for so long may be asked for a permission. */
const QUIET_MS = 5000;
/** The first synchronisation may bring what is more important than all that is there. */
const FIRST_SYNC_MS = 10_000;
/** Those that show nothing don't keep the next ones waiting, but not for ever. */
const MOST_TRIES = 3;
/** The moment passes by itself. */
const PASSING: readonly Reason[] = ['DND_ACTIVE', 'navigation_in_progress'];
/** Where people are led from pop-ups that they accept. */
const DETAILS: Readonly<Record<string, string>> = {
  [ActionObject.OFFER]: 'OfferDetail',
  [ActionObject.REWARD]: 'RewardDetail',
  [ActionObject.CARD]: 'CardDetail',
};
const SYNCHRONISED: readonly unknown[] = ['Card', 'Offer', 'Reward', 'Action', undefined];

const log = logger(SERVICE);

const primer = (permission: Explained, variant: string): Engage => ({
  engageId: `primer_${permission}`,
  object: ActionObject.ACTION,
  action: EngageAction.PRIMER,
  data: { options: { permission, variant } },
});

const isAbout = (engage: Engage, { object, id }: About): boolean =>
  engage.object === object && (id === undefined || idsOf(engage).includes(id));

export class EngageService extends BaseService {
  private run: Run | null = null;
  private isOver = false;
  private isStopped = false;
  private isReady = false;
  private isCovered = (): boolean => false;
  private showsCode = (): boolean => false;
  private queue: readonly Engage[] = [];
  /** Until nothing else is left. */
  private readonly attempted = new Set<string>();
  /**
   * Cards and tickets that are news after the person's answer: the server has to hear of it first, and a ticket at
   * which they have not looked is to come another day.
   */
  private readonly answered = new Set<string>();
  /** Offers whose pop-up something else took the place of. They have been marked as told, but nobody has answered. */
  private readonly interrupted = new Set<string>();
  private readonly runs: EngageRuns;
  private readonly recentPopUps = new RecentPopUps();
  private readonly updates: UpdateChecks;
  /** What the person waits for, until it is there or they have turned to another card. */
  private awaited: { readonly cardId: string; readonly options: EngageOptions } | null = null;
  private focusedCardId: string | undefined;
  private readonly viewedCards = new Set<string>();
  /** Since when the person has had nothing but their wallet before them. */
  private restingSince: number | null = null;
  private isDeferred = false;
  private skipsNextSync = false;
  private navigation: { readonly until: number; readonly target?: string } | null = null;
  private again: { readonly at: number; readonly timer: ReturnType<typeof setTimeout> } | null = null;
  private readonly releases: ReadonlyArray<() => void>;

  constructor(
    private readonly services: Services,
    private readonly sources: readonly EngagementSource[] = engagementSources(services),
  ) {
    super(SERVICE);
    const bus = services.eventEmitter;
    this.runs = new EngageRuns(services);
    this.updates = new UpdateChecks(bus);
    this.releases = [
      bus.on(Events.ENGAGEMENT_ACCEPTED, (answer) => this.hear(answer), SERVICE),
      bus.on(Events.ENGAGEMENT_DECLINED, (answer) => this.hear(answer), SERVICE),
      bus.on(Events.ENGAGEMENT_CLOSED, (answer) => this.hear(answer), SERVICE),
      bus.on(Events.SYNC_FETCH_COMPLETED, this.followSync, SERVICE),
      bus.on(Events.SYNC_MODEL_COMPLETED, this.followSync, SERVICE),
      bus.on(Events.ACTION_OFFER_REQUEST_COMPLETED, () => this.lookSoon(0), SERVICE),
      bus.on(Events.ACTION_REWARD_REQUEST_COMPLETED, () => this.lookSoon(0), SERVICE),
      bus.on(Events.UPDATE_AVAILABLE, () => this.lookSoon(0), SERVICE),
      bus.on(Events.CARD_CREATED, this.followCreation, SERVICE),
      bus.on(Events.CARD_DELETED, this.followDeletion, SERVICE),
      bus.on(Events.CARD_ZARBO_DECLINE, ({ masterId }) => this.runs.completeHeld(masterId), SERVICE),
      bus.on(Events.ENGAGE_NAVIGATION_COMPLETED, this.arrive, SERVICE),
    ];
    void this.initialize();
  }

  protected onInitialize(): void {}

  protected onDispose(): void {
    this.isOver = true;
    this.run = null;
    this.queue = [];
    this.forgetLook();
    for (const release of this.releases) release();
    this.updates.dispose();
  }

  isEngaging(): boolean {
    return this.run !== null;
  }

  isActive(): boolean {
    return !this.isOver && !this.isStopped;
  }

  /** After `stop`. Whatever came meanwhile has its turn with the next occasion. */
  start(): void {
    this.isStopped = false;
    this.recentPopUps.clear();
    this.answered.clear();
    this.forgetLook();
  }

  /** Nothing more comes up. What is on the screen can still be answered. */
  stop(): void {
    this.isStopped = true;
    this.forgetLook();
  }

  /** Comes before everything else. */
  queueEngage(engage: Engage): void {
    const known = [this.run?.engage, ...this.queue];
    if (!known.some((other) => other?.engageId === engage.engageId)) this.queue = [...this.queue, engage];
    this.attempted.delete(engage.engageId);
  }

  // --- for developers, and when something is stuck

  /** Looks for the next one, and shows nothing. */
  async getEngageStatus(context: EngageContext) {
    const dndActive = selectIsLocked(buildContextKey(context))(store.getState());
    const availableEngagements = (await this.findNext(this.focusedCardId ?? cardIdOf(context), true, undefined))
      ? 1
      : 0;
    const message = `DND: ${dndActive}, Available: ${availableEngagements}`;
    return { success: true, context, timestamp: new Date(), dndActive, availableEngagements, message };
  }

  /** Whoever asked not to be disturbed is disturbed from now on. */
  forceUnlockAll(): void {
    store.dispatch(release());
  }

  /** Also forgets what has had its turn. */
  emergencyReset() {
    this.forceUnlockAll();
    this.recentPopUps.clear();
    this.attempted.clear();
    this.answered.clear();
    this.forgetLook();
    return { success: true, timestamp: new Date(), message: 'Emergency reset completed' };
  }

  override getHealth() {
    const health = super.getHealth();
    const { lockedContexts, queuedEngagements } = selectDNDState(store.getState());
    const details = {
      ...health.details,
      active: this.isActive(),
      engaging: this.isEngaging(),
      dndLocks: lockedContexts,
      dndQueued: queuedEngagements,
      zarboShowTimestamps: this.recentPopUps.count(),
      queuedEngages: this.queue.length,
      attemptedEngages: this.attempted.size,
      customHealthy: true,
    };
    return { ...health, serviceName: SERVICE, details };
  }

  /** The person is asked again even about a version that they have put off. */
  clearUpdateDismissal(): void {
    this.updates.forgetDismissal();
  }

  /** Why nothing may come up now; null when the person is free. What was looked for on another screen may not either. */
  findObstacle(isAwaited = this.run?.isAwaited === true) {
    const hasMoved = this.run !== null && this.run.focusedCardId !== this.focusedCardId;
    return findObstacle(hasMoved || this.isCovered() || (!isAwaited && this.showsCode()));
  }

  /**
   * The card on screen, whose pop-ups are the only ones then; none when it leaves. `showsCode` says whether the person
   * holds its code to a reader, or is about to.
   */
  setFocusedCard(cardId?: string, showsCode = (): boolean => false): void {
    const previous = this.focusedCardId;
    this.showsCode = showsCode;
    this.focusedCardId = cardId;
    this.isDeferred = !cardId && (this.isDeferred || previous !== undefined);
    if (!cardId) return;
    if (this.awaited?.cardId !== cardId) this.awaited = null;
    this.viewedCards.add(cardId);
    if (cardId !== previous) this.lookSoon(0);
  }

  /** Whether the person has their cards before them, and no other screen. */
  setResting(isResting: boolean): void {
    this.restingSince = isResting ? Date.now() : null;
    if (isResting) this.lookSoon(QUIET_MS);
  }

  /** The wallet is in front again. */
  triggerDeferredDiscovery(): void {
    if (!this.isDeferred) return;
    this.isDeferred = false;
    this.lookSoon(0);
  }

  /**
   * There are screens, and whoever shows engagements on them. `isCovered` says whether something lies over them.
   * Returns the way to end it.
   */
  signalPartyReady(isCovered: () => boolean): () => void {
    this.isCovered = isCovered;
    const begin = (): void => {
      stop();
      this.isReady = true;
      this.lookSoon(0);
    };
    const timer = setTimeout(begin, FIRST_SYNC_MS);
    const release = this.services.eventEmitter.once(Events.PARTY_CARD_RESTORATION_COMPLETED, begin);
    const stop = (): void => {
      clearTimeout(timer);
      release();
    };
    return () => {
      stop();
      this.isReady = false;
    };
  }

  /** Shows the next engagement if this is a good moment. Never fails, and ends when it is on the screen. */
  async nextEngage(context: EngageContext = '*', options: EngageOptions = {}): Promise<EngageResult> {
    const startedAt = clock.monotonic();
    const found = await this.tryNext(context, options);
    if (found.reason === 'DND_ACTIVE') await this.noteHeldBack(context, options);
    return { ...found, context, timestamp: new Date(), duration: clock.monotonic() - startedAt };
  }

  private async tryNext(context: EngageContext, options: EngageOptions): Promise<Found> {
    const { includeCards = true, about, isAwaited = false } = options;
    const cardId = cardIdOf(context);
    if (isAwaited) this.awaited = { cardId, options };
    const refusal = this.findRefusal(isAwaited);
    if (refusal) {
      this.restAnew();
      // What is being looked for may have been asked before the latest news came.
      const isLooking = refusal === 'engaging' && !this.run?.engage;
      if (isLooking || PASSING.includes(refusal)) this.lookSoon();
      return { success: false, reason: refusal, activeEngagementId: this.run?.engage?.engageId };
    }
    const run: Run = { isAwaited, focusedCardId: this.focusedCardId };
    this.run = run;
    try {
      const engage = await this.findNext(run.focusedCardId ?? cardId, includeCards, about);
      return await this.carryOut(run, engage);
    } catch (cause) {
      this.end(run);
      log.error('engagement.execution.failed', {}, cause);
      return { success: false, reason: 'EXECUTION_ERROR', error: messageOr(cause) };
    }
  }

  private findRefusal(isAwaited: boolean): Reason | null {
    if (this.run) return 'engaging';
    if (!this.isActive()) return 'engage_inactive';
    if (!this.isReady) return 'party_not_ready';
    if (this.navigation && Date.now() < this.navigation.until) return 'navigation_in_progress';
    return this.findObstacle(isAwaited);
  }

  // --- what comes next

  private async findNext(
    cardId: string,
    includeCards: boolean,
    about: About | undefined,
    heldBack: readonly string[] = [],
  ): Promise<Engage | undefined> {
    const prompt = about ? undefined : (this.firstQueued(heldBack) ?? (await this.findPrompt()));
    if (prompt || this.updates.isForced) return prompt;
    for (const source of this.sources) {
      if (source.name === 'card' && !includeCards) continue;
      const engage = await this.findIn(source, cardId, about, heldBack);
      // A ticket at the door is queued while others are still being looked for.
      if (engage) return this.firstQueued(heldBack) ?? engage;
    }
    return this.firstQueued(heldBack);
  }

  private firstQueued(heldBack: readonly string[]): Engage | undefined {
    const wait = this.recentPopUps.wait();
    if (wait > 0 && this.queue.length > 0) this.lookSoon(wait);
    return this.queue.find(({ engageId, action, data }) => {
      if (heldBack.includes(engageId)) return false;
      if (action === EngageAction.PRIMER) return getValue(data, 'options.force') === true || this.isQuiet();
      return wait === 0 || action !== EngageAction.ZARBO;
    });
  }

  /** What a hold keeps back is noted beside it, one more each time that somebody asks. It ends with any release. */
  private async noteHeldBack(context: EngageContext, { includeCards = true, about }: EngageOptions): Promise<void> {
    const isHeld = (): boolean => selectDNDState(store.getState()).lockedContexts > 0;
    if (!isHeld()) return;
    const known = selectQueuedEngagements(store.getState());
    const engage = await this.findNext(this.focusedCardId ?? cardIdOf(context), includeCards, about, known);
    if (engage && isHeld()) store.dispatch(markQueued(engage.engageId));
  }

  /** Something else has been going on. */
  private restAnew(): void {
    if (this.restingSince !== null) this.restingSince = Date.now();
  }

  /** What can always wait comes only when nothing else goes on. If that may soon be so, it is looked for again. */
  private isQuiet(): boolean {
    if (this.restingSince === null) return false;
    const left = this.restingSince + QUIET_MS - Date.now();
    if (left > 0) this.lookSoon(left);
    return left <= 0;
  }

  /** Updates and permissions, which are about no card. */
  private async findPrompt(): Promise<Engage | undefined> {
    const check = this.updates.next();
    const isForced = check?.type === 'force';
    const update = check && {
      engageId: `update-${check.latest}`,
      object: ActionObject.ENGAGE,
      action: isForced ? EngageAction.UPDATE_REQUIRED : EngageAction.UPDATE_RECOMMENDED,
      data: { ...check },
    };
    // There is no way past it, also when the store did not open.
    if (isForced) return update ?? undefined;
    const isNews = update && !this.attempted.has(update.engageId);
    const asked = await this.findPrimer().catch((cause: unknown) => log.warn('Permissions not read', {}, cause));
    return asked || (isNews ? update : undefined);
  }

  private async findPrimer(): Promise<Engage | undefined> {
    const { NOTIFICATIONS, LOCATION } = PermissionFeature;
    const { permissionRepository, cardRepository } = this.services;
    const isWanted = (permission: Explained): boolean =>
      !this.attempted.has(`primer_${permission}`) && primerStates[permission].shouldShowPrimer();
    const notifications = await permissionRepository.checkPermission(NOTIFICATIONS);
    if (notifications.status !== PermissionStatus.ALLOWED) {
      primerStates.notifications.resetForPermissionRevoked();
      // Whoever has opened nothing yet can't know what would come.
      const isKnown = this.viewedCards.size > 0 && (await cardRepository.hasCardOfBrand());
      if (isKnown && isWanted('notifications')) {
        return this.isQuiet() ? primer('notifications', 'scheduled') : undefined;
      }
    }
    if (this.focusedCardId || !isWanted('location')) return undefined;
    const location = await permissionRepository.checkPermission(LOCATION);
    const isOpen = location.status === PermissionStatus.UNKNOWN && (await this.hasViewedStores());
    return isOpen && this.isQuiet() ? primer('location', 'onboarding') : undefined;
  }

  /** Of what use the person's position is: one of the cards that they have looked at has stores. */
  private async hasViewedStores(): Promise<boolean> {
    const { placeListService } = this.services;
    const answers = await Promise.all(
      [...this.viewedCards].map((cardId) => placeListService.hasOfficialPlaces(cardId)),
    );
    return answers.includes(true);
  }

  /** One that fails, because its record has just gone, say, keeps nobody else back. */
  private async findIn(
    source: EngagementSource,
    cardId: string,
    about: About | undefined,
    heldBack: readonly string[],
  ): Promise<Engage | undefined> {
    // News of stamps has its card's id.
    const answered = source.name === 'reward' ? [] : this.answered;
    const passOver = [...this.attempted, ...heldBack, ...answered];
    try {
      for (;;) {
        const engage = await source.find(cardId, passOver, [...this.interrupted]);
        if (!engage || passOver.includes(engage.engageId)) return undefined;
        const wait = engage.action === EngageAction.ZARBO ? this.recentPopUps.wait() : 0;
        // Tickets behind it don't have to wait.
        if (wait > 0) this.lookSoon(wait);
        else if (!about || isAbout(engage, about)) return engage;
        passOver.push(engage.engageId);
      }
    } catch (cause) {
      log.warn('engagement.discovery.failed', { source: source.name }, cause);
      return undefined;
    }
  }

  // --- showing it

  private async carryOut(run: Run, engage: Engage | undefined): Promise<Found> {
    if (this.run !== run) return { success: false, reason: 'engage_inactive' };
    if (run.isAwaited && !engage) this.awaited = null;
    if (!engage) {
      this.end(run);
      this.attempted.clear();
      return { success: false, reason: 'NO_ENGAGEMENT_AVAILABLE' };
    }
    run.engage = engage;
    run.isQueued = this.queue.includes(engage);
    const obstacle = this.findObstacle();
    const { outcome, ...told } = obstacle ? { outcome: 'busy' as const } : await this.runs.run(engage, !run.isQueued);
    if (this.isOver) return { success: false, reason: 'engage_inactive' };
    if (outcome === 'busy') {
      this.end(run);
      this.lookSoon();
      return { success: false, reason: obstacle ?? 'DND_ACTIVE' };
    }
    if (run.isAwaited) this.awaited = null;
    this.attempted.add(engage.engageId);
    this.queue = this.queue.filter(({ engageId }) => engageId !== engage.engageId);
    if (outcome === 'void') this.end(run);
    else await this.noteShown(engage);
    // It was not needed: whatever comes next has its turn.
    if (outcome === 'void' && engage.action === EngageAction.PRIMER) this.lookSoon(0);
    return { success: true, engage, ...told };
  }

  private async noteShown({ action, object, cardId, data }: Engage): Promise<void> {
    const { eventEmitter, offerService } = this.services;
    if (action === EngageAction.RATEAPP) eventEmitter.emit(Events.ENGAGE_RATE, {}, SERVICE);
    if (action !== EngageAction.ZARBO) return;
    this.recentPopUps.note();
    eventEmitter.emit(Events.ENGAGE_ZARBO, { card: { id: cardId }, object }, SERVICE);
    if (object !== ActionObject.OFFER) return;
    await offerService
      .markOffersAsNotified(idsOf({ data }), new Date(), false)
      .catch((cause: unknown) => log.warn('Offers not marked', {}, cause));
  }

  // --- what the person and the app do meanwhile

  /** An answer comes as several events, and one to something else may come late. */
  private hear(answer: EngagementAnswer): void {
    const { run } = this;
    this.restAnew();
    const { engageId, sessionDismiss, skipRediscovery, isInterrupted } = answer;
    if (engageId && sessionDismiss) this.answered.add(engageId);
    const engage = run?.engage;
    if (run && engage?.engageId !== engageId) return;
    if (run && engage) {
      this.end(run);
      if (isInterrupted) this.giveAnotherTurn(run, engage);
      else {
        for (const id of idsOf(engage)) {
          this.interrupted.delete(id);
          if (engage.action === EngageAction.TICKET) this.answered.add(id);
        }
        if (engage.object === ActionObject.CARD) this.answered.add(engage.engageId);
        if (engage.isStored) void this.runs.complete(engage.engageId);
      }
      // Who is led away before they could answer may end on any screen.
      const target = skipRediscovery ? DETAILS[engage.object] : undefined;
      if (skipRediscovery || isInterrupted) this.navigation = { until: Date.now() + NAVIGATION_MS, target };
    }
    this.lookSoon(skipRediscovery ? NAVIGATION_MS : isInterrupted ? LOOK_AGAIN_MS : 0);
  }

  /** By the rules for all that comes: on its card, and as long as it is still there and still news. */
  private giveAnotherTurn({ isQueued }: Run, engage: Engage): void {
    this.attempted.delete(engage.engageId);
    if (isQueued) this.queue = [engage, ...this.queue];
    else if (engage.object === ActionObject.OFFER) for (const id of idsOf(engage)) this.interrupted.add(id);
  }

  private end(run: Run): void {
    if (this.run === run) this.run = null;
  }

  private readonly followSync = (done: { model?: string; models?: readonly string[]; success?: boolean }): void => {
    if (done.success === false || !SYNCHRONISED.includes(done.model ?? done.models?.[0])) return;
    // It brings the card that the person has just joined themselves.
    if (this.skipsNextSync) this.skipsNextSync = false;
    else this.lookSoon(0);
  };

  private readonly followCreation = ({ cardId, skipEngage }: { cardId?: string; skipEngage?: boolean }): void => {
    if (!skipEngage) return;
    this.skipsNextSync = true;
    if (cardId) this.answered.add(cardId);
  };

  private readonly followDeletion = ({ cardId }: { cardId: string }): void => {
    if (cardId === this.focusedCardId) this.setFocusedCard();
    this.answered.delete(cardId);
  };

  private readonly arrive = (arrival: unknown): void => {
    const target = this.navigation?.target;
    if (!target || target === getText(arrival, 'route')) this.navigation = null;
  };

  private forgetLook(): void {
    if (this.again) clearTimeout(this.again.timer);
    this.again = null;
  }

  private lookSoon(milliseconds = LOOK_AGAIN_MS): void {
    const at = Date.now() + milliseconds;
    if (!this.isActive() || (this.again && this.again.at <= at)) return;
    this.forgetLook();
    this.again = { at, timer: setTimeout(() => void this.look(), milliseconds) };
  }

  private async look(): Promise<void> {
    this.again = null;
    for (let tries = 0; tries < MOST_TRIES; tries += 1) {
      const { awaited } = this;
      const { success } = await this.tryNext(awaited?.cardId ?? '*', awaited?.options ?? {});
      // What was awaited isn't there: everything else has its turn.
      const isInVain = awaited !== null && this.awaited === null;
      if ((!success && !isInVain) || this.run) return;
    }
  }
}

declare module '@/core/services' {
  interface PartyServices {
    engageService: EngageService;
  }
}
