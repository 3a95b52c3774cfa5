import type { NavigationContainerRefWithCurrent, ParamListBase } from '@react-navigation/native';
import type { PlainObject } from '@/core/util/objects';

export interface Place {
  readonly name: string;
  readonly params?: PlainObject;
}

/** The screen that it comes to in the end. */
const innermost = ({ name, params = {} }: Place): Place =>
  typeof params.screen === 'string'
    ? innermost({ name: params.screen, params: params.params as PlainObject })
    : { name, params };

/** Stands on the wallet, whatever is asked of it, and notes in `opened` where it is led. */
export function createTestNavigator(opened: Place[] = []) {
  return {
    isReady: () => true,
    getRootState: () => ({ routes: [{ name: 'MainApp' }] }),
    addListener: () => () => undefined,
    dispatch: ({ payload }: { payload: Place }) => opened.push(innermost(payload)),
  } as unknown as NavigationContainerRefWithCurrent<ParamListBase>;
}
