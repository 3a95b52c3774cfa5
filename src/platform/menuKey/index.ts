import type { OnMenuKey } from './types';

const ACTION = 'menu';

export const onMenuKey: OnMenuKey = (label, act) => ({
  accessibilityActions: [{ name: ACTION, label }],
  onAccessibilityAction: ({ nativeEvent }) => {
    if (nativeEvent.actionName === ACTION) act();
  },
});
