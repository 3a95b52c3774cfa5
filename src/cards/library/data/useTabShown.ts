import { useNavigation } from '@react-navigation/native';
import { useCallback, useSyncExternalStore } from 'react';

/** Whether the tab that the screen belongs to is the chosen one, whatever lies over the tabs. */
export function useTabShown(): boolean {
  const tab = useNavigation().getParent();
  const follow = useCallback((tell: () => void) => tab?.addListener('state', tell) ?? (() => undefined), [tab]);
  const read = () => {
    const state = tab?.getState();
    return !state || state.routes[state.index]?.name === 'Library';
  };
  return useSyncExternalStore(follow, read, read);
}
