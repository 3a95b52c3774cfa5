/** Leads the person to where links lead: one that starts the app, and those that are tapped while it runs. */

import { type Asker, readAsker, within } from '@/actions/asker';
import { isFailureKnown, showUIActions } from '@/actions/uiActions';
import { NETWORK } from '@/core/errors/codes';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import type { PartyServices } from '@/core/services';
import { isDoneWithin } from '@/core/util/timing';
import { isRemoteUrl, withoutQuery } from '@/core/util/url';
import { DatabaseManager } from '@/data/database/manager';
import { isOnOwnSite } from '@/data/repositories/brandHosts';
import type { PaymentReturn } from '@/payments/events';
import { addressOf } from '@/platform/address';
import { clock } from '@/platform/clock';
import { links } from '@/platform/links';
import { isOrvikCode } from '@/scanning/ownCodes';
import type { LinkOpener } from '@/shared/openLink';
import { setDeepLinkTransitionPending } from './deepLinkTransition';
import { PATIENCE_MS } from './fetchTarget';
import { followLinks, takeWaitingLink } from './inbox';
import { invitationOf, readAppLink } from './reading/appLink';
import { type Destination, readDestination } from './reading/destination';
import { readPaymentReturn } from './reading/paymentReturn';
import { endSplashHold, holdSplashFor } from './splashHold';

type Services = Pick<
  PartyServices,
  | 'actionService'
  | 'arrivals'
  | 'cardMasterService'
  | 'cardRepository'
  | 'eventEmitter'
  | 'pendingPayments'
  | 'routerService'
  | 'settingsService'
>;

/** What people see is drawn by others. */
interface Screens {
  /** Does what a code of ours is for, and says what went wrong. */
  followCode(url: string, asker?: Asker): Promise<void>;
  openScanner(): Promise<void>;
  /** Calls `tell` whenever something comes over the screens. Answers what ends it. */
  onCover(tell: () => void): () => void;
  /** A failure, or its code. */
  tellFailure(cause: unknown): Promise<unknown>;
}

const EMITTER = 'LinkService';
/** How many links may come in how long; more are no person's taps. */
const LIMIT = { links: 10, withinMs: 10_000 };

const log = logger(EMITTER);

export class LinkService {
  private readonly ended = new AbortController();
  private readonly admitted: number[] = [];
  private readonly underWay = new Set<string>();
  /** The last tap counts. */
  private latest = '';

  /** The cards of somebody who has just signed in are still on their way. */
  private readonly restored: Promise<void>;

  constructor(
    private readonly services: Services,
    private readonly screens: Screens,
  ) {
    this.restored = new Promise((resolve) => {
      const stop = services.eventEmitter.once(Events.PARTY_CARD_RESTORATION_COMPLETED, () => resolve());
      this.ended.signal.addEventListener('abort', stop);
    });
  }

  dispose(): void {
    this.ended.abort();
  }

  /** The first screen waits for it, so that a link's target can be the first thing that people see. */
  async begin(): Promise<() => void> {
    const stop = followLinks((url, opener) => void this.open(url, { opener }));
    const waiting = await takeWaitingLink();
    if (waiting?.isFromBeforeSignIn) void this.openWithCards(waiting.url);
    else if (waiting) void this.open(waiting.url, { isLaunch: true });
    return stop;
  }

  /** Without their cards, codes and offers would invite people to what they have. */
  private async openWithCards(url: string): Promise<void> {
    await isDoneWithin(PATIENCE_MS, this.restored);
    if (!this.ended.signal.aborted) await this.open(url);
  }

  /** Never fails. */
  async open(
    url: string,
    { isLaunch = false, opener }: { readonly isLaunch?: boolean; readonly opener?: LinkOpener } = {},
  ): Promise<void> {
    // A phone may tell twice of one tap.
    if (this.underWay.has(url) || !this.isAdmitted()) return;
    this.underWay.add(url);
    try {
      await this.follow(url, isLaunch, opener);
    } catch (cause) {
      log.error('Deep link processing failed', { url: withoutQuery(url) }, cause);
      if (!this.ended.signal.aborted) await this.screens.tellFailure(cause);
    } finally {
      this.underWay.delete(url);
    }
  }

  private isAdmitted(): boolean {
    const now = clock.monotonic();
    while (now - (this.admitted[0] ?? now) >= LIMIT.withinMs) this.admitted.shift();
    if (this.admitted.length >= LIMIT.links) {
      log.warn('Deep link rate limit exceeded');
      return false;
    }
    this.admitted.push(now);
    return true;
  }

  private isCurrent(url: string): boolean {
    return !this.ended.signal.aborted && this.latest === url;
  }

  private async follow(url: string, isLaunch: boolean, opener?: LinkOpener): Promise<void> {
    const link = readAppLink(url);
    if (!link) {
      log.warn('A link of somebody else, or one that is too long', { url: withoutQuery(url) });
      return;
    }
    const payment = readPaymentReturn(link, this.services.settingsService.getPayments());
    if (payment) return this.welcome(payment);
    this.latest = url;
    const asker = await this.findAsker(opener);
    const code = isOrvikCode(url) ? url : invitationOf(link);
    if (code) return this.followOwnCode(url, code, { isLaunch, asker });
    const found = readDestination(link, DatabaseManager.getInstance());
    // A page of the product that isn't part of the app.
    if (!found && opener && isRemoteUrl(url)) return links.open(addressOf(url));
    if (!found) {
      log.info('No match for:', { url: withoutQuery(url) });
      await this.services.routerService.ready;
      // A link without a path, "orvik://", is only there to open the app.
      if (this.isCurrent(url) && link.segments.some(Boolean)) await this.tellGone();
      return;
    }
    if (isLaunch && found.request) holdSplashFor(found.request);
    await this.enter(url, found, asker);
  }

  /** Whoever has opened the link inside the app gets no further by it than by themselves. */
  private async findAsker({ asker, page }: LinkOpener = {}): Promise<Asker | undefined> {
    if (!page) return readAsker({ asker });
    const { cardMasterService, cardRepository } = this.services;
    const masterId = page.masterId ?? (page.cardId && (await cardRepository.findById(page.cardId))?.masterId);
    const master = masterId ? await cardMasterService.findById(masterId) : null;
    return { page: master && isOnOwnSite(page.address, master) ? master.id : '' };
  }

  /** Neither stopped by another link nor by what the person is at: mostly that is the payment. */
  private async welcome(payment: PaymentReturn): Promise<void> {
    const { routerService, eventEmitter } = this.services;
    await routerService.ready;
    if (this.ended.signal.aborted) return;
    // Whoever finishes payments hears of them from the first use on.
    if (!this.services.pendingPayments) return;
    eventEmitter.emit(Events.PAYMENT_REDIRECT_RECEIVED, payment, EMITTER);
  }

  /**
   * The splash covers what the code passes through, and goes when something comes over the screens: that would lie
   * under it, and a machine's door could open unseen.
   */
  private async followOwnCode(
    url: string,
    code: string,
    { isLaunch, asker }: { readonly isLaunch: boolean; readonly asker?: Asker },
  ): Promise<void> {
    const { routerService, arrivals } = this.services;
    if (isLaunch) setDeepLinkTransitionPending(true);
    await routerService.ready;
    if (!this.isCurrent(url)) return;
    arrivals.lead(async () => {
      const stop = isLaunch ? this.screens.onCover(endSplashHold) : undefined;
      await this.screens.followCode(code, asker);
      stop?.();
      if (isLaunch) endSplashHold();
    });
  }

  private async enter(url: string, destination: Destination, asker?: Asker): Promise<void> {
    const { routerService, arrivals } = this.services;
    await routerService.ready;
    if (this.isCurrent(url)) arrivals.lead(() => this.show(destination, asker));
  }

  private async show({ request, command, isScanner, isGone }: Destination, asker?: Asker): Promise<void> {
    if (isGone) void this.tellGone();
    if (request) this.services.arrivals.show(request);
    else if (isScanner) await this.screens.openScanner();
    else if (command) await this.run(command, asker);
  }

  private tellGone(): Promise<unknown> {
    return this.screens.tellFailure(NETWORK.REQUEST_NOT_FOUND);
  }

  private async run({ through, ...command }: NonNullable<Destination['command']>, asker?: Asker): Promise<void> {
    const { actionService, eventEmitter } = this.services;
    const { context, projected } = await actionService.resolveContext({ data: command.data });
    const given = { ...command, context: { ...projected, through, asker: within(asker, { open: 'link' }) } };
    const result = await actionService.execute(given, context);
    if (this.ended.signal.aborted) return;
    showUIActions(result.uiActions, eventEmitter, EMITTER);
    if (!result.success && !isFailureKnown(result)) await this.screens.tellFailure(result.error);
  }
}

declare module '@/core/services' {
  interface PartyServices {
    linkService: LinkService;
  }
}
