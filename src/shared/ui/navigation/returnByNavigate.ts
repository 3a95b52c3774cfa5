import type { NavigationAction, NavigationState, Router } from '@react-navigation/native';

/**
 * A stack's `UNSTABLE_router`: whoever navigates to a screen that lies further down goes back to it.
 * The library's own router would put a second one on top.
 */
export function returnByNavigate<State extends NavigationState, Action extends NavigationAction>(
  original: Router<State, Action>,
): Partial<Router<State, Action>> {
  return {
    getStateForAction: (state, action, options) => {
      const isNavigate = action.type === 'NAVIGATE';
      const asked = isNavigate ? { ...action, payload: { ...action.payload, pop: true } } : action;
      return original.getStateForAction(state, asked, options);
    },
  };
}
