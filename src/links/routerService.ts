/**
 * Carries out what the event bus asks of the navigator. Requests that come before there is one wait
 * for it; those whose target is on screen already change nothing or tell that screen what to show.
 *
 * A direct request (a link, a push, an action) ends where a person would expect to have come from:
 * back from a card is always the wallet, whatever was open before.
 */
import type { NavigationAction, NavigationContainerRefWithCurrent, ParamListBase } from '@react-navigation/native';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getValue, isObject, type PlainObject } from '@/core/util/objects';
import { toDisplayString } from '@/core/util/text';
import { DND_SHEET, isOccupied } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { clock } from '@/platform/clock';
import { isDeepLinkTransitionActive } from './deepLinkTransition';
import { fetchTarget, tellMissing } from './fetchTarget';
import type { CardWish, NavigationRequest, ScreenFacts } from './navigationRequest';
import { type FocusedRoute, inStanding, type Place, pathTo, type RouteState, tabState } from './routing/navigatorState';
import { admit } from './routing/outsiders';
import { sameParams } from './routing/sameParams';
import { aimSplash } from './splashHold';
import { type CardTarget, extractCardDetailParams } from './target/cardTarget';
import { type FoundTarget, findTarget } from './target/findTarget';

type Navigator = NavigationContainerRefWithCurrent<ParamListBase>;

const EMITTER = 'RouterService';
const MOST_WAITING = 20;
const WITHOUT_MOTION = { animation: 'none' } as const;
const APPLET_KINDS: ReadonlySet<unknown> = new Set(['applet', 'shopify']);

const log = logger(EMITTER);

/** The navigator's actions as it takes them; its library draws, and this service also runs where nothing can. */
const action = (
  type: 'NAVIGATE' | 'PUSH' | 'REPLACE' | 'POP_TO_TOP' | 'RESET',
  payload?: object,
): NavigationAction => ({
  type,
  payload,
});

/** Everything that the request hands to the screen; `params` win over `metadata`, both over the rest. */
function dataOf({ route, screen, url, params, metadata, directNav = false, ...more }: NavigationRequest): PlainObject {
  return { ...more, ...metadata, ...params, directNav };
}

const without = ({ widgetContext: _context, push: _push, ...data }: PlainObject): PlainObject => data;

/** The name of the screen that a request leads to in the end. */
function innermost({ route, screen, params }: NavigationRequest): string | undefined {
  let name = screen || route;
  for (let target: unknown = params; isObject(target) && typeof target.screen === 'string'; target = target.params) {
    name = target.screen;
  }
  return name;
}

/** Shows something over whatever screen is in front. */
type ShowOver = (data: PlainObject) => void;

interface Overlay {
  readonly show: ShowOver;
  readonly close: () => void;
}

type Screens = Readonly<Record<string, ScreenFacts>>;

export class RouterService {
  /** By the names under which they are asked for, like screens. */
  private readonly overlays = new Map<string, Overlay>();
  private navigator: Navigator | null = null;
  private screens: Screens = {};
  private closeSheets = (): void => undefined;
  private waiting: NavigationRequest[] = [];
  /** Of somebody who is led to something that the phone lacks, and stands on no card meanwhile. */
  private fetching = new AbortController();
  private readonly releases: ReadonlyArray<() => void>;
  private tellReady = (): void => undefined;
  /** There are screens, and whatever waited for them has been shown. */
  readonly ready = new Promise<void>((resolve) => {
    this.tellReady = resolve;
  });

  constructor(private readonly bus: EventBus) {
    this.releases = [
      bus.on(Events.NAVIGATION_REQUESTED, (request) => this.handleNavigationRequest(request)),
      bus.on(Events.RECEPTION_COMPLETED, (data) => bus.emit(Events.RECEPTION_NAVIGATION_COMPLETED, data, EMITTER)),
    ];
  }

  /** Sheets lie over the navigator and belong to the screen below them: `closeSheets` takes them away with it. */
  setNavigationRef(navigator: Navigator, screens: Screens = {}, closeSheets = (): void => undefined): void {
    this.navigator = navigator;
    this.screens = screens;
    this.closeSheets = closeSheets;
    const waiting = this.waiting;
    this.waiting = [];
    for (const request of waiting) this.handleNavigationRequest(request);
    this.tellReady();
  }

  /** Requests wait again, for the next screens. */
  removeNavigationRef(): void {
    this.fetching.abort();
    this.navigator = null;
  }

  /** For what lies over the navigator and is no screen of it. */
  registerOverlay(name: string, show: ShowOver, close = (): void => undefined): () => void {
    this.overlays.set(name, { show, close });
    return () => void this.overlays.delete(name);
  }

  /** Takes away what would hide the screen that somebody is led to. */
  uncover(): void {
    this.closeSheets();
    for (const { close } of this.overlays.values()) close();
  }

  destroy(): void {
    for (const release of this.releases) release();
    this.removeNavigationRef();
    this.waiting = [];
  }

  handleNavigationRequest(asked: NavigationRequest): void {
    if (!this.navigator?.isReady()) {
      this.keep(asked);
      return;
    }
    const request = admit(asked, this.screens);
    this.fetching.abort();
    try {
      const target = this.targetOf(request);
      if (target) this.follow(this.navigator, request, target);
      else this.go(this.navigator, request);
    } catch (cause) {
      this.tellFailure(request, cause);
    }
  }

  private tellFailure(request: NavigationRequest, cause: unknown): void {
    log.warn('Navigation failed', { route: request.route, screen: request.screen }, cause);
    const error = cause instanceof Error ? cause.message : toDisplayString(cause);
    const { sourceWidgetId: widgetId, sourceWidgetKind: widgetKind } = request;
    this.bus.emit(Events.WIDGET_ERROR, { widgetId, widgetKind, operation: 'navigation', error }, EMITTER);
  }

  getFocusedRoute(): FocusedRoute | undefined {
    return this.focusedPath().at(-1);
  }

  getFocusedMainAppTabName(): string | undefined {
    const [root, tab] = this.focusedPath();
    return root?.name === 'MainApp' ? tab?.name : undefined;
  }

  private keep(request: NavigationRequest): void {
    const isKnown = this.waiting.some(
      (known) =>
        known.route === request.route &&
        known.screen === request.screen &&
        known.url === request.url &&
        sameParams(dataOf(known), dataOf(request)),
    );
    if (!isKnown) this.waiting = [...this.waiting, request].slice(-MOST_WAITING);
  }

  private focusedPath() {
    return pathTo(this.navigator?.isReady() ? (this.navigator.getRootState() as RouteState | undefined) : undefined);
  }

  // --- to a card, and to what lies on it

  /** Nothing for requests that are about none. */
  private targetOf(request: NavigationRequest): CardTarget | undefined {
    const name = innermost(request);
    const data = dataOf(request);
    if (name === 'CardDetail') return extractCardDetailParams(data) ?? { cardId: '' };
    const [widgetKind] = this.screens[name ?? '']?.entity?.kinds ?? [];
    if (!widgetKind) return undefined;
    const target = extractCardDetailParams({ entityId: data.id, ...data, widgetKey: undefined, widgetKind });
    return target?.entityId ? target : undefined;
  }

  /** A notification's screen opens over its card, which is the way back. Others are opened as they are asked for. */
  private follow(navigator: Navigator, request: NavigationRequest, target: CardTarget): void {
    const isPlain = innermost(request) !== 'CardDetail' && request.flowType !== 'push';
    const open = (found: FoundTarget) => (isPlain ? this.go(navigator, request) : this.show(navigator, target, found));
    const found = findTarget(target);
    const { cardId, isThere, missing } = found;
    if (request.directNav) aimSplash(found);
    if (request.directNav && !isThere && !missing) void tellMissing();
    // The card can be used meanwhile: its own screen waits for the rest.
    const isCardOpened = cardId && !isPlain && !this.isOver(cardId);
    if (!missing || isCardOpened) open(found);
    else this.bring(navigator, target, open).catch((cause: unknown) => this.tellFailure(request, cause));
  }

  private isOver(cardId: string): boolean {
    const focused = this.getFocusedRoute();
    return focused?.name !== 'CardDetail' && getValue(focused?.params, 'cardId') === cardId;
  }

  /** Whoever has turned to something else meanwhile stays there. */
  private async bring(navigator: Navigator, target: CardTarget, open: (found: FoundTarget) => void): Promise<void> {
    const fetching = new AbortController();
    this.fetching = fetching;
    const before = this.getFocusedRoute()?.name;
    const stop = navigator.addListener('state', () => {
      if (this.getFocusedRoute()?.name !== before) fetching.abort();
    });
    const found = await fetchTarget(target, fetching.signal);
    stop();
    if (!found || fetching.signal.aborted || isOccupied(store.getState(), [DND_SHEET])) return;
    this.uncover();
    if (found.isThere) open(found);
    else this.show(navigator, target, found);
  }

  private show(navigator: Navigator, target: CardTarget, found: FoundTarget): void {
    const { cardId, widget, entityId, isThere, missing } = found;
    if (isThere && entityId && !widget && this.showAlone(navigator, found)) return;
    if (!cardId) {
      log.warn('RouterService.handleDirectCardDetailNavigation: cardId not found or invalid');
      if (!this.openCardList(navigator)) this.navigateInWallet({ name: 'CardsList' });
      return;
    }
    const { navParam, morphOnBack } = target;
    const wish: CardWish = { widgetKey: widget, entityId, navParam, coming: missing && target };
    const focused = this.getFocusedRoute();
    const isItsOwn = getValue(focused?.params, 'cardId') === cardId;
    if (focused?.name === 'CardDetail' && isItsOwn) {
      if (widget || missing) this.bus.emit(Events.WIDGET_OPEN_REQUESTED, { cardId, ...wish }, EMITTER);
    } else if (focused && isItsOwn && widget && getValue(focused.params, 'widgetKey') === widget) {
      this.turn(focused, found);
    } else {
      this.closeSheets();
      this.openCard({ cardId, ...wish, morphOnBack, options: WITHOUT_MOTION });
    }
  }

  private screenOf({ kind }: FoundTarget) {
    const entries = Object.entries(this.screens);
    return entries.find(([, { entity }]) => entity?.kinds.some((shown) => shown === kind));
  }

  /** A message may belong to no card, and a card may have no widget for what lies on it. */
  private showAlone(navigator: Navigator, found: FoundTarget): boolean {
    const [name, { entity, overCard = false } = {}] = this.screenOf(found) ?? [];
    if (!name || !entity) return false;
    const { cardId, entityId } = found;
    const params = { [entity.param]: entityId, cardId };
    if (!overCard || !this.openOverCard(navigator, name, params)) this.navigate({ name, params });
    return true;
  }

  /** The widget's own screen is open over its card: it may have to turn to another of its things. */
  private turn(focused: FocusedRoute, found: FoundTarget): void {
    const { cardId, widget: widgetKey, entityId } = found;
    const [name, { entity } = {}] = this.screenOf(found) ?? [];
    if (!name || !entity || !entityId) return;
    const isInFront = focused.name === name;
    if (isInFront && getValue(focused.params, entity.param) === entityId) return;
    const params = { [entity.param]: entityId, cardId, widgetKey };
    if (isInFront && entity.turnsBy) this.bus.emit<string>(entity.turnsBy, params, EMITTER);
    else this.navigate({ name, params });
  }

  // --- elsewhere

  private go(navigator: Navigator, request: NavigationRequest): void {
    const { route, screen, url, directNav = false } = request;
    const data = dataOf(request);
    const target = innermost(request);
    const focused = this.getFocusedRoute();
    if (target && focused?.name === target && sameParams(focused.params, data)) return;
    const overlay = this.overlays.get(target ?? '');
    if (overlay) {
      overlay.show(data);
      clock.nextFrame(() =>
        this.bus.emit(Events.NAVIGATION_TARGET_READY, { targetType: 'widget', key: target }, EMITTER),
      );
      return;
    }
    if (directNav) this.closeSheets();
    if (target === 'CardEdit' && this.openCardEdit(data)) return;
    if (directNav && target === 'CardsList' && this.openCardList(navigator)) return;
    if (directNav && this.openLibrary(request.params)) return;
    const isOverCard = !directNav && route && this.screens[route]?.overCard;
    if (isOverCard && this.openOverCard(navigator, route, data)) return;

    const name = route || screen;
    if (name) this.openRoute(navigator, name, route ? screen : undefined, data);
    else if (url) {
      const isApplet = APPLET_KINDS.has(data.sourceWidgetKind);
      const params = { url, ...without(data), ...(this.isStill(data) && WITHOUT_MOTION) };
      this.navigate({ name: isApplet ? 'AppletScreen' : 'BrowserScreen', params });
    }
  }

  private openRoute(navigator: Navigator, name: string, screen: string | undefined, data: PlainObject): void {
    const given = without(data);
    const options = { ...(isObject(given.options) ? given.options : {}), ...WITHOUT_MOTION };
    const params = this.isStill(data) ? { ...given, options } : given;
    const hasTarget = given.screen !== undefined;
    if (data.push === true && !hasTarget) navigator.dispatch(action('PUSH', { name, params }));
    else this.navigate({ name, params: screen && !hasTarget ? { screen, params } : params });
  }

  private openCardEdit({ directNav: _direct, screen: _screen, ...data }: PlainObject): boolean {
    const { cardId } = extractCardDetailParams(data) ?? {};
    if (!cardId) {
      log.warn('RouterService.handleCardEditNavigation: cardId missing/invalid');
      return false;
    }
    const { params: _nested, ...params } = data;
    this.navigateInWallet({ name: 'CardEdit', params: { ...params, cardId } });
    return true;
  }

  private openCard(params: object): void {
    const detail = { name: 'CardDetail', params };
    const [root, , screen] = this.focusedPath();
    const isInWallet = root?.name === 'MainApp' && (this.getFocusedMainAppTabName() ?? 'Wallet') === 'Wallet';
    if (screen?.name === 'CardDetail') this.navigator?.dispatch(action('REPLACE', detail));
    else if (!root || isInWallet) this.navigateInWallet(detail);
    else this.reset([tabState('Wallet', [{ name: 'CardsList' }, detail])]);
  }

  private openCardList(navigator: Navigator): boolean {
    const [root, , screen] = this.focusedPath();
    if (root?.name !== 'MainApp') this.reset([tabState('Wallet', [{ name: 'CardsList' }])]);
    else if (screen?.name === 'CardDetail') navigator.dispatch(action('POP_TO_TOP'));
    else return false;
    return true;
  }

  /** What sells or previews a card opens over the library. */
  private openLibrary(params: unknown): boolean {
    const name = getValue(params, 'params.screen');
    const shown = getValue(params, 'params.params');
    if (getValue(params, 'screen') !== 'Library' || typeof name !== 'string') return false;
    if (!isObject(shown) || typeof shown.masterId !== 'string') return false;
    this.reset([tabState('Library', [{ name: 'CardLibrary' }, { name, params: shown }])]);
    return true;
  }

  private openOverCard(navigator: Navigator, name: string, data: PlainObject): boolean {
    const { cardId } = data;
    if (typeof cardId !== 'string' || !cardId) return false;
    const focused = this.getFocusedRoute();
    if (focused?.name === 'CardDetail' && getValue(focused.params, 'cardId') === cardId) return false;
    const card = { name: 'CardDetail', params: { cardId } };
    const shown = { name, params: without(data) };
    this.navigate(shown);
    const inFront = this.rootRoutes().at(-1)?.key;
    // In one step the screen that was in front would never hear that it is no more. Changes from before are told first.
    const release = navigator.addListener('state', ({ data: { state } }) => {
      const isTold = state?.routes.at(-1)?.key === inFront;
      const isLeft = this.rootRoutes().at(-1)?.key !== inFront;
      if (isTold || isLeft) release();
      if (isTold && !isLeft) this.reset([tabState('Wallet', [{ name: 'CardsList' }, card]), shown]);
    });
    return true;
  }

  private isStill(data: PlainObject): boolean {
    return isDeepLinkTransitionActive() || data.directNav === true;
  }

  private navigateInWallet(place: Place): void {
    const [root, tab, screen] = this.focusedPath();
    if (root?.name === 'MainApp' && tab?.name === 'Wallet' && screen?.inside) {
      // Asked through its parents, the stack would have the new screen before the others hear of it.
      this.navigator?.dispatch({ ...action('NAVIGATE', place), target: screen.inside });
      return;
    }
    this.navigate({
      name: 'MainApp',
      params: { screen: 'Wallet', params: { screen: place.name, params: place.params } },
    });
  }

  /** Goes back to a screen that is open already: a second set of tabs over the first would be lost. */
  private navigate(place: Place): void {
    this.navigator?.dispatch(action('NAVIGATE', { ...place, pop: place.name === 'MainApp' }));
  }

  private rootRoutes(): RouteState['routes'] {
    return (this.navigator?.getRootState() as RouteState | undefined)?.routes ?? [];
  }

  private reset(routes: readonly Place[]): void {
    const standing = this.navigator?.getRootState() as RouteState | undefined;
    this.navigator?.dispatch(action('RESET', inStanding({ index: routes.length - 1, routes }, standing)));
  }
}

let router: RouterService | null = null;

export function createRouterService(bus: EventBus): RouterService {
  router ??= new RouterService(bus);
  return router;
}

export async function resetRouterService(): Promise<void> {
  router?.destroy();
  router = null;
}

declare module '@/core/services' {
  interface PartyServices {
    routerService: RouterService;
  }
}
