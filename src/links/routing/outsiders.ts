/**
 * Codes, links and brands' pages lead to screens by their names, too, and whoever has written them could hand a screen
 * anything: records to save, titles in the app's voice, a page without its toolbar. So each screen says what it takes
 * from others, and gets nothing else. Where one says nothing, only the app itself leads.
 */
import { type Asker, namedBy } from '@/actions/asker';
import { getText, isObject, type PlainObject } from '@/core/util/objects';
import { readAddress } from '@/platform/address';
import { isStrange } from '@/shared/strangePages';
import type { NavigationRequest, ScreenFacts } from '../navigationRequest';
import { extractCardDetailParams } from '../target/cardTarget';

type Taken = NonNullable<ScreenFacts['takes']>;
type Screens = Readonly<Record<string, ScreenFacts>>;

/** The tabs with what is in them, and what lies over all screens. */
const PLACES: Readonly<Record<string, Taken>> = {
  MainApp: [],
  Wallet: [],
  CardsList: [],
  CardEdit: ['cardId'],
  Discover: [],
  Me: [],
  Library: [],
  CardLibrary: ['searchTerm'],
  CardAddScreen: ['masterId'],
  CardJoinScreen: ['masterId', 'source'],
  GiftCardScreen: ['masterId', 'source'],
  BagScreen: ['cardId', 'bagName', 'widgetKey'],
};
const BROWSER = 'BrowserScreen';
/** No screen of the app: it lies over them, in the phone's own browser. */
export const STRANGE_PAGE = 'StrangePage';

const textsOf = (params: PlainObject, names: Taken): PlainObject =>
  Object.fromEntries(names.flatMap((name) => (typeof params[name] === 'string' ? [[name, params[name]]] : [])));

function leadToPage({ options, style, ...named }: PlainObject, asker: Asker): NavigationRequest {
  const url = getText(named, 'url') ?? '';
  const params = { url, namedBy: namedBy(asker) };
  if (params.namedBy === 'anybody') {
    const page = readAddress(url);
    return { route: page && isStrange(page) ? STRANGE_PAGE : BROWSER, params };
  }
  // Brands arrange their pages themselves.
  return {
    route: BROWSER,
    params: { ...params, ...(isObject(options) && { options }), ...(isObject(style) && { style }) },
  };
}

/** Undefined where the way leads over a screen that takes nobody from outside. */
function read(name: string, given: unknown, asker: Asker, screens: Screens): PlainObject | undefined {
  const { entity } = screens[name] ?? {};
  const named = isObject(given) ? given : {};
  // Pushes name an offer, a message and the like by its "id" alone.
  const params = entity ? { [entity.param]: named.id, ...named } : named;
  // Cards, and what lies on them, are named in many shapes.
  if (name === 'CardDetail') return { ...extractCardDetailParams(params) };
  const takes = Object.hasOwn(PLACES, name) ? PLACES[name] : screens[name]?.takes;
  const screen = getText(params, 'screen');
  if (!takes || !screen) return takes && textsOf(params, takes);
  const inside = read(screen, params.params, asker, screens);
  return inside && { screen, params: inside };
}

/** What is left of a request when it isn't the product's own. */
export function admit({ asker, ...request }: NavigationRequest, screens: Screens): NavigationRequest {
  if (!asker || (asker.open === undefined && asker.page === undefined)) return request;
  const { url, directNav, flowType } = request;
  const route = request.route || request.screen || (url ? BROWSER : '');
  const given: PlainObject = { ...(url && { url }), ...request.params };
  if (route === BROWSER) return { ...leadToPage(given, asker), directNav, flowType };
  const isInside = request.route && request.screen && given.screen === undefined;
  const params = read(route, isInside ? { screen: request.screen, params: given } : given, asker, screens);
  return {
    ...(params ? { route, params } : { route: 'NotAvailable', params: { isRefused: true } }),
    directNav,
    flowType,
  };
}
