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
import { generateId } from '@/core/util/ids';
import { getValue, isObject, type PlainObject } from '@/core/util/objects';
import { toDisplayString } from '@/core/util/text';
import { clock } from '@/platform/clock';
import { type CardTarget, extractCardDetailParams } from './cardTarget';
import { isDeepLinkTransitionActive } from './deepLinkTransition';
import { findHeldCard, isOnPhone } from './heldCards';
import type { NavigationRequest } from './navigationRequest';
import { sameParams } from './sameParams';

type Navigator = NavigationContainerRefWithCurrent<ParamListBase>;

interface RouteState {
  readonly key?: string;
  readonly type?: string;
  readonly index?: number;
  readonly routes: ReadonlyArray<FocusedRoute & { readonly key?: string; readonly state?: RouteState }>;
}
interface FocusedRoute {
  readonly name: string;
  readonly params?: object;
}
interface Place {
  readonly name: string;
  readonly params?: object;
  readonly state?: { readonly index: number; readonly routes: readonly Place[] };
}

const EMITTER = 'RouterService';
const MOST_WAITING = 20;
const WITHOUT_MOTION = { animation: 'none' } as const;
/** Their screens lie over the card that they belong to. */
const SCREENS_OF_A_CARD: ReadonlySet<string> = new Set(['OfferDetail', 'RewardDetail']);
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

/** What lists of a card's things open, and the name by which that knows what it shows. */
const ENTRIES: Readonly<Record<string, readonly [screen: string, field: string]>> = {
  MessageList: ['MessageScreen', 'messageId'],
  MessageScreen: ['MessageScreen', 'messageId'],
  RewardsList: ['RewardDetail', 'rewardSetId'],
  RewardDetail: ['RewardDetail', 'rewardSetId'],
};

/** A tab that people leave for good begins anew when they come back to it. */
const toFirst = <Tab extends { readonly state?: RouteState }>({ state, ...tab }: Tab) => ({
  ...tab,
  ...(state && { state: { ...state, index: 0, routes: state.routes.slice(0, 1) } }),
});

/**
 * The wanted places in the state that stands: whatever got a new key, such as the tabs with all that is open in
 * them, would be drawn anew.
 */
function inStanding(wanted: NonNullable<Place['state']>, standing: RouteState | undefined): object {
  if (!standing) return wanted;
  const routes = wanted.routes.map((place) => {
    // Two cards are two screens.
    const known = standing.routes.find(({ name }) => name === place.name && name !== 'CardDetail');
    const key = known?.key ?? `${place.name}-${generateId()}`;
    return { ...place, key, ...(place.state && { state: inStanding(place.state, known?.state) }) };
  });
  const front = routes[wanted.index];
  if (standing.type !== 'tab' || !front) return { ...standing, index: wanted.index, routes };
  return {
    ...standing,
    index: standing.routes.findIndex(({ name }) => name === front.name),
    routes: standing.routes.map((route) => (route.name === front.name ? front : toFirst(route))),
    history: [{ type: 'route', key: front.key }],
  };
}

/** A stack inside a tab, its last screen in front. */
const tabState = (tab: string, stack: readonly Place[]): Place => ({
  name: 'MainApp',
  state: { index: 0, routes: [{ name: tab, state: { index: stack.length - 1, routes: stack } }] },
});

/** Shows something over whatever screen is in front. */
type ShowOver = (data: PlainObject) => void;

interface Overlay {
  readonly show: ShowOver;
  readonly close: () => void;
}

export class RouterService {
  /** By the names under which they are asked for, like screens. */
  private readonly overlays = new Map<string, Overlay>();
  private navigator: Navigator | null = null;
  private closeSheets = (): void => undefined;
  private waiting: NavigationRequest[] = [];
  private readonly releases: ReadonlyArray<() => void>;
  private tellReady = (): void => undefined;
  /** There are screens, and whatever waited for them has been shown. */
  readonly ready = new Promise<void>((resolve) => {
    this.tellReady = resolve;
  });

  constructor(
    private readonly bus: EventBus,
    private readonly findCard: (target: CardTarget) => string | undefined = findHeldCard,
  ) {
    this.releases = [
      bus.on(Events.NAVIGATION_REQUESTED, (request) => this.handleNavigationRequest(request)),
      bus.on(Events.RECEPTION_COMPLETED, (data) => bus.emit(Events.RECEPTION_NAVIGATION_COMPLETED, data, EMITTER)),
    ];
  }

  /** Sheets lie over the navigator and belong to the screen below them: `closeSheets` takes them away with it. */
  setNavigationRef(navigator: Navigator, closeSheets = (): void => undefined): void {
    this.navigator = navigator;
    this.closeSheets = closeSheets;
    const waiting = this.waiting;
    this.waiting = [];
    for (const request of waiting) this.handleNavigationRequest(request);
    this.tellReady();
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
    this.navigator = null;
    this.waiting = [];
  }

  handleNavigationRequest(request: NavigationRequest): void {
    if (!this.navigator?.isReady()) {
      this.keep(request);
      return;
    }
    try {
      if (!this.isThere(request)) this.go(this.navigator, request);
    } catch (cause) {
      log.warn('Navigation failed', { route: request.route, screen: request.screen }, cause);
      const error = cause instanceof Error ? cause.message : toDisplayString(cause);
      const { sourceWidgetId: widgetId, sourceWidgetKind: widgetKind } = request;
      this.bus.emit(Events.WIDGET_ERROR, { widgetId, widgetKind, operation: 'navigation', error }, EMITTER);
    }
  }

  getFocusedRoute(): FocusedRoute | undefined {
    return this.focusedPath().at(-1);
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

  /** From the root to the screen in front. */
  private focusedPath(): Array<FocusedRoute & { readonly inside?: string }> {
    const path: Array<FocusedRoute & { readonly inside?: string }> = [];
    let state = this.navigator?.isReady() ? (this.navigator.getRootState() as RouteState | undefined) : undefined;
    while (state?.routes.length) {
      const route: RouteState['routes'][number] | undefined = state.routes[state.index ?? state.routes.length - 1];
      if (!route) break;
      path.push({ name: route.name, params: route.params, inside: state.key });
      state = route.state;
    }
    return path;
  }

  /** The target shows already. Its screen hears what of it is wanted. */
  private isThere(request: NavigationRequest): boolean {
    const focused = this.getFocusedRoute();
    const name = innermost(request);
    if (!focused || !name) return false;
    const data = dataOf(request);
    const card = name === 'CardDetail' ? this.aimAt(data) : undefined;
    if (!card?.cardId) return focused.name === name && sameParams(focused.params, data);

    const shownCard = getValue(focused.params, 'cardId');
    if (shownCard !== card.cardId) return false;
    if (focused.name === 'CardDetail') {
      if (card.widgetKey || card.widgetKind) this.bus.emit(Events.WIDGET_OPEN_REQUESTED, { ...card }, EMITTER);
      return true;
    }
    if (!card.widgetKey || getValue(focused.params, 'widgetKey') !== card.widgetKey) return false;
    return this.showEntity(focused, card.cardId, card.widgetKey, card.entityId);
  }

  private aimAt(data: PlainObject): CardTarget | undefined {
    const target = extractCardDetailParams(data);
    return target && { ...target, cardId: this.findCard(target) ?? '' };
  }

  /** The widget's own screen is open over its card: it may have to turn to another of its things. */
  private showEntity(focused: FocusedRoute, cardId: string, widgetKey: string, entityId?: string): boolean {
    if (!entityId) return true;
    const isOther = (field: string): boolean => getValue(focused.params, field) !== entityId;
    const [name, field] = ENTRIES[focused.name] ?? [];
    if (name && field) {
      if (isOther(field)) this.navigate({ name, params: { [field]: entityId, cardId, widgetKey } });
    } else if (focused.name === 'OfferDetail' && isOther('offerId')) {
      this.bus.emit(Events.OFFER_NAVIGATE, { cardId, offerId: entityId }, EMITTER);
    } else if (focused.name === 'TicketDetail' && isOther('ticketId')) {
      this.bus.emit(Events.TICKET_NAVIGATE, { cardId, ticketId: entityId }, EMITTER);
    }
    return true;
  }

  private go(navigator: Navigator, request: NavigationRequest): void {
    const { route, screen, url, directNav = false } = request;
    const data = dataOf(request);
    const target = innermost(request);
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
    if (directNav && target === 'CardDetail' && this.openCard(data)) return;
    if (directNav && target === 'CardsList' && this.openCardList(navigator)) return;
    if (directNav && this.openLibrary(request.params)) return;
    if (!directNav && route && SCREENS_OF_A_CARD.has(route) && this.openOverCard(navigator, route, data)) return;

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

  private openCard(data: PlainObject): boolean {
    const card = this.aimAt(data);
    if (!card?.cardId) return this.openWithoutCard(card);
    const detail = { name: 'CardDetail', params: { ...card, options: WITHOUT_MOTION } };
    const [root, tab, screen] = this.focusedPath();
    if (screen?.name === 'CardDetail') this.navigator?.dispatch(action('REPLACE', detail));
    else if (!root || (root.name === 'MainApp' && (!tab || tab.name === 'Wallet'))) this.navigateInWallet(detail);
    else this.reset([tabState('Wallet', [{ name: 'CardsList' }, detail])]);
    return true;
  }

  /** A message may belong to no card. Of a card that is gone the wallet is what lies next to it. */
  private openWithoutCard({ widgetKind, entityId }: Partial<CardTarget> = {}): boolean {
    if (widgetKind === 'message' && entityId && isOnPhone({ widgetKind, entityId })) {
      this.navigate({ name: 'MessageScreen', params: { messageId: entityId } });
      return true;
    }
    log.warn('RouterService.handleDirectCardDetailNavigation: cardId not found or invalid');
    if (this.navigator && !this.openCardList(this.navigator)) this.navigateInWallet({ name: 'CardsList' });
    return true;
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
