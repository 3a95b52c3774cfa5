/** The navigator's state as its library has it, read and put together without it: that one draws. */
import { generateId } from '@/core/util/ids';

export interface RouteState {
  readonly key?: string;
  readonly type?: string;
  readonly index?: number;
  readonly routes: ReadonlyArray<FocusedRoute & { readonly key?: string; readonly state?: RouteState }>;
}

export interface FocusedRoute {
  readonly name: string;
  readonly params?: object;
}

export interface Place {
  readonly name: string;
  readonly params?: object;
  readonly state?: { readonly index: number; readonly routes: readonly Place[] };
}

/** From the root to the screen in front; `inside` is the navigator of each. */
export function pathTo(root: RouteState | undefined): Array<FocusedRoute & { readonly inside?: string }> {
  const path: Array<FocusedRoute & { readonly inside?: string }> = [];
  let state = root;
  while (state?.routes.length) {
    const route: RouteState['routes'][number] | undefined = state.routes[state.index ?? state.routes.length - 1];
    if (!route) break;
    path.push({ name: route.name, params: route.params, inside: state.key });
    state = route.state;
  }
  return path;
}

/** A tab that people leave for good begins anew when they come back to it. */
const toFirst = <Tab extends { readonly state?: RouteState }>({ state, ...tab }: Tab) => ({
  ...tab,
  ...(state && { state: { ...state, index: 0, routes: state.routes.slice(0, 1) } }),
});

/**
 * The wanted places in the state that stands: whatever got a new key, such as the tabs with all that is open in
 * them, would be drawn anew.
 */
export function inStanding(wanted: NonNullable<Place['state']>, standing: RouteState | undefined): object {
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
export const tabState = (tab: string, stack: readonly Place[]): Place => ({
  name: 'MainApp',
  state: { index: 0, routes: [{ name: tab, state: { index: stack.length - 1, routes: stack } }] },
});
