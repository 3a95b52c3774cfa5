/**
 * Tells when a deep link has arrived: the shell holds a splash over the app until the link's
 * screen, widget or overlay can be seen.
 *
 * One link at a time. A new one drops whatever the last one still waited for, or an old timer
 * would uncover the screens that the new one is passing through.
 */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { clock } from '@/platform/clock';
import { isNavigatorRoot } from './focusedRoute';

/** What the router knows about the link that is being opened. */
interface DeepLinkTransition {
  isDeepLinkTransitionActive(): boolean;
  /** Null while the link is still being looked up. */
  getDirectNavTarget(): 'screen' | 'widget' | 'overlay' | null;
  getTargetCardId(): string | null;
  getTargetWidgetKey(): string | null;
  setDeepLinkTransitionPending(pending: boolean): void;
}

const SOURCE = 'PartyNavigator';
const ARRIVAL_TIMEOUT_MS = 2000;
/** A screen that is in front and doesn't say when it is ready, such as a map, has drawn itself by then. */
const DRAWN_WITHIN_MS = 400;
/** Frames in which the target draws itself before the splash goes. */
const DRAWING_FRAMES = 3;

const log = logger(SOURCE);

export class DeepLinkArrival {
  private awaited: 'screen' | 'widget' | 'overlay' | null = null;
  private stopWaiting: () => void = () => undefined;

  constructor(private readonly transition: DeepLinkTransition) {}

  /** Starts over for the link that the router opens now. */
  begin(focusedRoute?: string): void {
    this.dispose();
    const target = this.transition.getDirectNavTarget();
    if (target === 'widget') this.awaitWidget();
    else if (target === 'overlay') this.await(target);
    else if (target === 'screen' && !isNavigatorRoot(focusedRoute)) this.release('screen-immediate');
    else this.awaited = 'screen';
  }

  /** A widget's screen or an overlay shows its content. */
  targetReady(targetType: string): void {
    if (targetType === 'screen' || this.awaited !== targetType) return;
    if (this.transition.isDeepLinkTransitionActive()) this.release(`${targetType}-complete`);
  }

  routeFocused(name?: string): void {
    if (isNavigatorRoot(name) || !this.transition.isDeepLinkTransitionActive()) return;
    if (this.awaited === 'screen') this.release('screen');
    else if (this.awaited === 'widget' && name !== 'CardDetail') this.await('widget', DRAWN_WITHIN_MS);
  }

  dispose(): void {
    this.awaited = null;
    this.stopWaiting();
    this.stopWaiting = () => undefined;
  }

  /** The card opens first; its widget then asks for its screen, and only from there on time counts. */
  private awaitWidget(): void {
    const cardId = this.transition.getTargetCardId();
    const widgetKey = this.transition.getTargetWidgetKey();
    this.stopWaiting = globalEventEmitter.on(Events.NAVIGATION_REQUESTED, (request) => {
      const { key, sourceWidgetKind: kind, widgetContext } = request;
      if (widgetContext?.cardId !== cardId || ![key, kind].includes(widgetKey ?? undefined)) return;
      this.stopWaiting();
      this.await('widget');
    });
  }

  private await(target: 'widget' | 'overlay', patience = ARRIVAL_TIMEOUT_MS): void {
    this.stopWaiting();
    this.awaited = target;
    const timer = setTimeout(() => {
      if (!this.transition.isDeepLinkTransitionActive()) return;
      log.warn('Deep link target did not report, releasing splash', { target });
      this.release(`${target}-timeout`);
    }, patience);
    this.stopWaiting = () => clearTimeout(timer);
  }

  private release(reason: string): void {
    this.dispose();
    const draw = (framesLeft: number): void => {
      this.stopWaiting = clock.nextFrame(() => (framesLeft > 1 ? draw(framesLeft - 1) : this.finish(reason)));
    };
    draw(DRAWING_FRAMES);
  }

  private finish(reason: string): void {
    globalEventEmitter.emit(Events.DEEP_LINK_TARGET_READY, { screen: reason }, SOURCE);
    this.transition.setDeepLinkTransitionPending(false);
  }
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.NAVIGATION_TARGET_READY]: { targetType: string; key?: string };
    [Events.DEEP_LINK_TARGET_READY]: { screen: string };
  }
}
