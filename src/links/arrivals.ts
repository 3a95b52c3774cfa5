/**
 * The one gate for whoever taps a link or a notification, in this app or elsewhere. The screen that they are led
 * to takes the place of the one in front, so somebody who pays, scans or fills in a form finishes first; of several
 * taps the last one counts. Payments that come back don't pass here: they are what the person waits for.
 */
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import type { PartyServices } from '@/core/services';
import { DND_SHEET, isOccupied } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import type { NotificationNav } from '@/notifications/pushPayload';
import { showToast } from '@/shared/ui/overlays/toasts';
import type { NavigationRequest } from './navigationRequest';
import { holdSplashFor } from './splashHold';
import { findNotificationTarget } from './target/notificationTarget';

/** Sheets close. A card in flight has to land first: its screen would take the request with it. */
const PASSING = [DND_SHEET];
/** A card in flight has landed by then. */
const SAID_AFTER_MS = 1000;
const EMITTER = 'Arrivals';

export class Arrivals {
  private waiting: (() => unknown) | null = null;
  private word: ReturnType<typeof setTimeout> | undefined;
  private readonly release: () => void;

  constructor(private readonly services: Pick<PartyServices, 'eventEmitter' | 'routerService'>) {
    this.release = store.subscribe(() => this.admit());
  }

  dispose(): void {
    this.waiting = null;
    clearTimeout(this.word);
    this.release();
  }

  /** Calls `open` as soon as the person is free, which is mostly at once. Whoever isn't reads that it comes after this. */
  lead(open: () => unknown): void {
    this.waiting = open;
    this.admit();
    clearTimeout(this.word);
    this.word = setTimeout(() => {
      if (this.waiting) void showToast(translate('common.opensAfterThis'));
    }, SAID_AFTER_MS);
  }

  /**
   * Where the `nav` of a notification's payload leads, if anywhere, which is the answer. One that started the app does
   * so behind the splash.
   * `onArrival` is for what else the notification wants: somebody who is busy is spared that, too.
   */
  leadToNotification(
    nav: NotificationNav,
    { isLaunch = false, onArrival = () => undefined }: { isLaunch?: boolean; onArrival?: () => unknown } = {},
  ): boolean {
    const request = findNotificationTarget(nav);
    if (request && isLaunch) holdSplashFor(request);
    this.lead(() => {
      if (request) this.show(request);
      onArrival();
    });
    return request !== null;
  }

  show(request: NavigationRequest): void {
    this.services.eventEmitter.emit(Events.NAVIGATION_REQUESTED, { ...request, directNav: true }, EMITTER);
  }

  private admit(): void {
    const open = this.waiting;
    if (!open || isOccupied(store.getState(), PASSING)) return;
    this.waiting = null;
    this.services.routerService.uncover();
    open();
  }
}

declare module '@/core/services' {
  interface PartyServices {
    arrivals: Arrivals;
  }
}
