/**
 * Decides what the app puts before the person by itself, and when: one thing at a time, never while they are busy,
 * and nothing twice.
 *
 * Whoever thinks that it is a good moment asks with `nextEngage`. What was asked for in a bad one is looked for again
 * as soon as the person is free: holds end in many ways, some of them without a word.
 */
import { isDeferred } from '@/actions/command/results';
import { PENDING_ACTION_TTL_MS } from '@/actions/service/pendingActions';
import { showUIActions } from '@/actions/uiActions';
import { ActionObject, EngageAction } from '@/actions/vocabulary';
import { isNetworkError } from '@/core/errors/actionErrors';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { PermissionFeature, PermissionStatus } from '@/core/permissions/vocabulary';
import type { PartyServices } from '@/core/services';
import { getText, getValue, isObject, type PlainObject } from '@/core/util/objects';
import type { AnsweringServices } from './answers';
import type { Engage, EngagementAnswer, EngagementRequest, Outcome } from './engagement';
import { idsOf, presentPopUp, readRatingOptions } from './presenter';
import { type Explained, primerStates } from './primerState';
import { findObstacle } from './service/obstacle';
import { RecentPopUps } from './service/recentPopUps';
import { type EngagementSource, engagementSources, type SourceServices } from './service/sources';
import { UpdateChecks } from './updates/updateChecks';

type Services = AnsweringServices &
  SourceServices &
  Pick<PartyServices, 'actionService' | 'actionRepository' | 'permissionRepository'>;

type Reason =
  | 'engaging'
  | 'navigation_in_progress'
  | 'engage_inactive'
  | 'party_not_ready'
  | 'APP_IN_BACKGROUND'
  | 'DND_ACTIVE'
  | 'NO_ENGAGEMENT_AVAILABLE'
  | 'EXECUTION_ERROR';

interface EngageResult {
  readonly success: boolean;
  readonly reason?: Reason;
  readonly engage?: Engage;
  readonly activeEngagementId?: string;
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
}

const SERVICE = 'EngageService';
const LOOK_AGAIN_MS = 500;
/** A screen that has not come by then never will. */
const NAVIGATION_MS = 3000;
/** The first synchronisation may bring what is more important than all that is there. */
const FIRST_SYNC_MS = 10_000;
/** Those that show nothing don't keep the next ones waiting, but not for ever. */
const MOST_TRIES = 3;
/** The moment passes by itself. */
const PASSING: readonly Reason[] = ['DND_ACTIVE', 'navigation_in_progress'];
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

export class EngageService {
  private run: Run | null = null;
  private isOver = false;
  private isReady = false;
  private isCovered = (): boolean => false;
  private showsCode = (): boolean => false;
  private queue: readonly Engage[] = [];
  /** Until nothing else is left. */
  private readonly attempted = new Set<string>();
  /** The server has to hear of an answer before its card stops being news. */
  private readonly answeredCards = new Set<string>();
  /** Stored engagements that wait for a brand's card, by the brand. */
  private readonly held = new Map<string, readonly string[]>();
  private readonly recentPopUps = new RecentPopUps();
  private readonly updates: UpdateChecks;
  /** What the person waits for, until it is there or they have turned to another card. */
  private awaited: { readonly cardId: string; readonly options: EngageOptions } | null = null;
  private focusedCardId: string | undefined;
  private hasViewedCard = false;
  private isDeferred = false;
  private skipsNextSync = false;
  private navigatesUntil = 0;
  private again: { readonly at: number; readonly timer: ReturnType<typeof setTimeout> } | null = null;
  private readonly releases: ReadonlyArray<() => void>;

  constructor(
    private readonly services: Services,
    private readonly sources: readonly EngagementSource[] = engagementSources(services),
  ) {
    const bus = services.eventEmitter;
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
      bus.on(Events.CARD_ZARBO_DECLINE, ({ masterId }) => this.completeHeld(masterId), SERVICE),
      bus.on(Events.ENGAGE_NAVIGATION_COMPLETED, () => this.arrive(), SERVICE),
    ];
  }

  dispose(): void {
    this.isOver = true;
    this.run = null;
    this.queue = [];
    if (this.again) clearTimeout(this.again.timer);
    for (const release of this.releases) release();
    this.updates.dispose();
  }

  isEngaging(): boolean {
    return this.run !== null;
  }

  /** Comes before everything else. */
  queueEngage(engage: Engage): void {
    const known = [this.run?.engage, ...this.queue];
    if (!known.some((other) => other?.engageId === engage.engageId)) this.queue = [...this.queue, engage];
    this.attempted.delete(engage.engageId);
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
    this.hasViewedCard = true;
    if (cardId !== previous) this.lookSoon(0);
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
  async nextEngage(context: string | PlainObject = '*', options: EngageOptions = {}): Promise<EngageResult> {
    const { includeCards = true, about, isAwaited = false } = options;
    const cardId = (typeof context === 'string' ? context : getText(context, 'cardId')) || '*';
    if (isAwaited) this.awaited = { cardId, options };
    const refusal = this.findRefusal(isAwaited);
    if (refusal) {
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
      return { success: false, reason: 'EXECUTION_ERROR' };
    }
  }

  private findRefusal(isAwaited: boolean): Reason | null {
    if (this.run) return 'engaging';
    if (this.isOver) return 'engage_inactive';
    if (!this.isReady) return 'party_not_ready';
    if (Date.now() < this.navigatesUntil) return 'navigation_in_progress';
    return this.findObstacle(isAwaited);
  }

  // --- what comes next

  private async findNext(cardId: string, includeCards: boolean, about: About | undefined): Promise<Engage | undefined> {
    const prompt = about ? undefined : (this.firstQueued() ?? (await this.findPrompt()));
    if (prompt || this.updates.isForced) return prompt;
    for (const source of this.sources) {
      if (source.name === 'card' && !includeCards) continue;
      const engage = await this.findIn(source, cardId, about);
      // A ticket at the door is queued while others are still being looked for.
      if (engage) return this.firstQueued() ?? engage;
    }
    return this.firstQueued();
  }

  private firstQueued(): Engage | undefined {
    const wait = this.recentPopUps.wait();
    if (wait > 0 && this.queue.length > 0) this.lookSoon(wait);
    return this.queue.find(({ action }) => wait === 0 || action !== EngageAction.ZARBO);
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
    const { permissionRepository } = this.services;
    const isWanted = (permission: Explained): boolean =>
      !this.attempted.has(`primer_${permission}`) && !primerStates[permission].isInCooldown();
    const notifications = await permissionRepository.checkPermission(NOTIFICATIONS);
    if (notifications.status !== PermissionStatus.ALLOWED) {
      primerStates.notifications.resetForPermissionRevoked();
      if (isWanted('notifications')) return primer('notifications', 'scheduled');
    }
    if (!this.hasViewedCard || this.focusedCardId || !isWanted('location')) return undefined;
    const location = await permissionRepository.checkPermission(LOCATION);
    return location.status === PermissionStatus.UNKNOWN ? primer('location', 'onboarding') : undefined;
  }

  /** One that fails, because its record has just gone, say, keeps nobody else back. */
  private async findIn(
    source: EngagementSource,
    cardId: string,
    about: About | undefined,
  ): Promise<Engage | undefined> {
    const passOver = [...this.attempted, ...(source.name === 'card' ? this.answeredCards : [])];
    try {
      for (;;) {
        const engage = await source.find(cardId, passOver);
        if (!engage || passOver.includes(engage.engageId)) return undefined;
        const wait = engage.action === EngageAction.ZARBO ? this.recentPopUps.wait() : 0;
        if (wait > 0) {
          this.lookSoon(wait);
          return undefined;
        }
        if (!about || isAbout(engage, about)) return engage;
        passOver.push(engage.engageId);
      }
    } catch (cause) {
      log.warn('engagement.discovery.failed', { source: source.name }, cause);
      return undefined;
    }
  }

  // --- showing it

  private async carryOut(run: Run, engage: Engage | undefined): Promise<EngageResult> {
    if (this.run !== run) return { success: false, reason: 'engage_inactive' };
    if (run.isAwaited && !engage) this.awaited = null;
    if (!engage) {
      this.end(run);
      this.attempted.clear();
      return { success: false, reason: 'NO_ENGAGEMENT_AVAILABLE' };
    }
    run.engage = engage;
    const obstacle = this.findObstacle();
    const outcome = obstacle ? 'busy' : await this.show(engage);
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
    return { success: true, engage };
  }

  private async show(engage: Engage): Promise<Outcome> {
    try {
      return await this.showBy(engage);
    } catch (cause) {
      log.error('engagement.execution.error', { engageId: engage.engageId, action: engage.action }, cause);
      await this.postpone(engage);
      return 'void';
    }
  }

  private async showBy(engage: Engage): Promise<Outcome> {
    const { action, data } = engage;
    switch (action) {
      case EngageAction.ZARBO: {
        const props = presentPopUp(this.services, engage);
        if (props) return this.announce(engage, { props });
        if (engage.isStored) await this.complete(engage.engageId);
        return 'void';
      }
      case EngageAction.TICKET:
        return this.announce(engage, { props: { ids: idsOf(engage) } });
      case EngageAction.RATEAPP:
        return this.announce(engage, { type: 'rateapp', props: readRatingOptions(data.options) });
      case EngageAction.PRIMER: {
        const permission = getText(data, 'options.permission') ?? 'notifications';
        const variant = getText(data, 'options.variant') ?? 'scheduled';
        const outcome = await this.announce(engage, {
          type: 'primer',
          permission,
          variant,
          force: getValue(data, 'options.force'),
        });
        // It was not needed: whatever comes next has its turn.
        if (outcome === 'void') this.lookSoon(0);
        return outcome;
      }
      case EngageAction.ACTION:
        await this.execute(engage);
        return 'void';
      case EngageAction.UPDATE_REQUIRED:
      case EngageAction.UPDATE_RECOMMENDED:
        return this.announce(engage, { props: data });
      default:
        log.warn('engagement.unknown.action', { engageId: engage.engageId, action });
        return 'void';
    }
  }

  private announce({ engageId, action, object }: Engage, more: Partial<EngagementRequest>): Promise<Outcome> {
    return new Promise((onOutcome) => {
      const request = { ...more, engageId, action, object, onOutcome };
      this.services.eventEmitter.emit(Events.ENGAGEMENT_READY, request, SERVICE);
    });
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

  /** Runs what the server has left for the person. What finds no network stays, and is tried another time. */
  private async execute({ engageId, cardId, data: { nestedAction } }: Engage): Promise<void> {
    const { actionService, eventEmitter } = this.services;
    if (!isObject(nestedAction) || !nestedAction.object) {
      log.warn('engagement.action.missing_nested', { engageId });
      return;
    }
    const context = isObject(nestedAction.context) ? nestedAction.context : {};
    const result = await actionService.execute(
      cardId ? { ...nestedAction, context: { ...context, cardId } } : nestedAction,
    );
    showUIActions(result.uiActions, eventEmitter, SERVICE);
    const masterId = getText(result.data, 'masterId');
    if (isDeferred(result) && masterId) {
      this.held.set(masterId, [...(this.held.get(masterId) ?? []), engageId]);
      const replay = () => this.complete(engageId);
      const expiresAt = Date.now() + PENDING_ACTION_TTL_MS;
      actionService.addPendingAction(masterId, { id: `engage:${engageId}`, expiresAt, replay });
    } else if (!isNetworkError(result.error)) {
      await this.complete(engageId);
    }
  }

  /** What nobody else keeps is kept for another time. */
  private async postpone(engage: Engage): Promise<void> {
    const { engageId, action, cardId, data } = engage;
    if (!this.queue.includes(engage)) return;
    await this.services.actionRepository
      .create({ object: ActionObject.ENGAGE, action, cardId, data })
      .catch((cause: unknown) => log.error('engagement.postpone.failed', { engageId }, cause));
  }

  private async complete(engageId: string): Promise<void> {
    await this.services.actionRepository
      .markActionCompleted(engageId)
      .catch((cause: unknown) => log.warn('The engagement will come again', { engageId }, cause));
  }

  private completeHeld(masterId: string): void {
    for (const engageId of this.held.get(masterId) ?? []) void this.complete(engageId);
    this.held.delete(masterId);
  }

  // --- what the person and the app do meanwhile

  /** An answer comes as several events, and one to something else may come late. */
  private hear(answer: EngagementAnswer): void {
    const { run } = this;
    const { engageId, sessionDismiss, skipRediscovery, isInterrupted } = answer;
    if (engageId && sessionDismiss) this.answeredCards.add(engageId);
    const engage = run?.engage;
    if (run && engage?.engageId !== engageId) return;
    if (run && engage) {
      this.end(run);
      if (isInterrupted) {
        this.queue = [engage, ...this.queue];
      } else {
        if (engage.object === ActionObject.CARD) this.answeredCards.add(engage.engageId);
        if (engage.isStored) void this.complete(engage.engageId);
      }
      if (skipRediscovery) this.navigatesUntil = Date.now() + NAVIGATION_MS;
    }
    if (skipRediscovery) this.lookSoon(NAVIGATION_MS);
    else this.lookSoon(isInterrupted ? LOOK_AGAIN_MS : 0);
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
    if (cardId) this.answeredCards.add(cardId);
  };

  private readonly followDeletion = ({ cardId }: { cardId: string }): void => {
    if (cardId === this.focusedCardId) this.setFocusedCard();
    this.answeredCards.delete(cardId);
  };

  private arrive(): void {
    this.navigatesUntil = 0;
  }

  private lookSoon(milliseconds = LOOK_AGAIN_MS): void {
    const at = Date.now() + milliseconds;
    if (this.isOver || (this.again && this.again.at <= at)) return;
    if (this.again) clearTimeout(this.again.timer);
    this.again = { at, timer: setTimeout(() => void this.look(), milliseconds) };
  }

  private async look(): Promise<void> {
    this.again = null;
    for (let tries = 0; tries < MOST_TRIES; tries += 1) {
      const { awaited } = this;
      const { success } = await this.nextEngage(awaited?.cardId, awaited?.options);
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
