import {
  type NavigationProp,
  type ParamListBase,
  StackActions,
  useNavigation,
  useRoute,
} from '@react-navigation/native';
import { useCallback } from 'react';

/** Removes the screen's own route alone, also when another has come up over it meanwhile. */
export function useCloseScreen(): () => void {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const { key: source } = useRoute();
  return useCallback(() => {
    const { key: target, routes } = navigation.getState();
    const isThere = routes.findIndex(({ key }) => key === source) > 0;
    if (isThere) navigation.dispatch({ ...StackActions.pop(), source, target });
  }, [navigation, source]);
}
