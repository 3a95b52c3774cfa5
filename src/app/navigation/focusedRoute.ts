import type { NavigationState, PartialState } from '@react-navigation/native';

type State = NavigationState | PartialState<NavigationState>;

/** Routes that only hold others: whoever stands on one has not reached a link's target yet. */
const NAVIGATOR_ROOTS: ReadonlySet<string> = new Set(['MainApp', 'Wallet', 'Discover', 'Me', 'CardsList']);
/** Routes whose own navigation is nobody else's business. */
const PARTY_STACK_SCREENS: ReadonlySet<string> = new Set(['AppletScreen', 'BrowserScreen', 'SettingsNavigator']);

export function getFocusedRouteName(state?: State): string | undefined {
  const route = state?.routes[state.index ?? 0];
  if (!route) return undefined;
  return route.state && !PARTY_STACK_SCREENS.has(route.name) ? getFocusedRouteName(route.state) : route.name;
}

export const isNavigatorRoot = (name?: string): boolean => Boolean(name && NAVIGATOR_ROOTS.has(name));
