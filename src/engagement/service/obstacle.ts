import { selectLocks } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { appState } from '@/platform/appState';
import { isWriting } from '@/platform/keyboard';

/** Why nothing may come up now; null when the person is free. `isCovered`: something lies over the screens. */
export function findObstacle(isCovered: boolean): 'APP_IN_BACKGROUND' | 'DND_ACTIVE' | null {
  if (appState.current === 'background') return 'APP_IN_BACKGROUND';
  return isCovered || isWriting() || selectLocks(store.getState()).length > 0 ? 'DND_ACTIVE' : null;
}
