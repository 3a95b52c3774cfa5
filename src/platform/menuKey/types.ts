import type { PressableProps } from 'react-native';

interface MenuWay extends Pick<PressableProps, 'accessibilityActions' | 'onAccessibilityAction'> {
  readonly onContextMenu?: (event: Pick<Event, 'defaultPrevented' | 'preventDefault'>) => void;
}

/**
 * The other way to what a long press does: an action that a phone's screen readers and switches list by its name, and
 * in a browser the menu key and the right button. Spread what it answers over the control.
 */
export type OnMenuKey = (name: string, act: () => void) => MenuWay;
