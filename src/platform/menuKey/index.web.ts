import type { OnMenuKey } from './types';

export const onMenuKey: OnMenuKey = (_name, act) => ({
  onContextMenu(event) {
    // After a finger's long press, which has done it already.
    if (event.defaultPrevented) return;
    event.preventDefault();
    act();
  },
});
