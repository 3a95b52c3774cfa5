/**
 * Draws a screen out of sight while the person looks at the one that leads there. Nothing in it has an effect before
 * it is opened, so it doesn't follow what it shows either: when that changes, begins or ends, it is drawn anew.
 */
import {
  CommonActions,
  type NavigationProp,
  type ParamListBase,
  type StackNavigationState,
  useFocusEffect,
  useNavigation,
} from '@react-navigation/native';
import { useCallback } from 'react';
import { generateId } from '@/core/util/ids';
import { debounce } from '@/core/util/timing';
import { recordTime } from '@/data/database/recordTime';
import { useRealm } from '@/data/hooks/live';
import type { ScreenAhead } from './screenAhead';

/** What comes first after the screen in front has arrived, or news of a synchronisation, has the thread for itself. */
const AT_REST_MS = 300;

type State = StackNavigationState<ParamListBase>;
type Navigation = NavigationProp<ParamListBase, string, string | undefined, State>;

function rootOf(navigation: Navigation): Navigation {
  const parent = navigation.getParent<Navigation>();
  return parent ? rootOf(parent) : navigation;
}

/** It is kept as long as the caller's screen is in front. */
export function useScreenAhead(screen: ScreenAhead | undefined): void {
  const database = useRealm();
  const navigation = useNavigation<Navigation>();
  useFocusEffect(
    useCallback(() => {
      if (!screen) return undefined;
      const { name, params, shows } = screen;
      const root = rootOf(navigation);
      const keep = (preloadedRoutes: State['preloadedRoutes']) =>
        root.dispatch((state) => CommonActions.reset({ ...state, preloadedRoutes } as State));
      const forget = () => {
        if (root.getState().preloadedRoutes.length > 0) keep([]);
      };
      const draw = debounce(() => keep([{ name, params, key: `${name}-${generateId()}` }]), AT_REST_MS);
      const drawAnew = () => {
        forget();
        draw();
      };
      const hear = (changed: ReadonlySet<string>) => void (changed.has(shows) && drawAnew());
      database.addChangeListener(hear);
      const unfollow = recordTime(database).follow(drawAnew);
      draw();
      return () => {
        database.removeChangeListener(hear);
        unfollow();
        draw.cancel();
        forget();
      };
    }, [database, navigation, screen]),
  );
}
