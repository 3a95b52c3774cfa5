/** Rows of one list that know of each other: opening one closes the one that stood open. */
import { createContext, type ReactNode, type Ref, useContext, useImperativeHandle, useMemo, useRef } from 'react';

export interface OpenRow {
  close(): void;
}

interface SwipeableList {
  registerOpen(row: OpenRow): void;
  closeActive(): void;
}

const SwipeableListContext = createContext<SwipeableList | null>(null);

interface SwipeableListProviderProps {
  readonly children?: ReactNode;
  readonly ref?: Ref<Pick<SwipeableList, 'closeActive'>>;
}

export function SwipeableListProvider({ children, ref }: SwipeableListProviderProps) {
  const active = useRef<OpenRow | null>(null);
  const list = useMemo<SwipeableList>(
    () => ({
      registerOpen(row) {
        if (active.current !== row) active.current?.close();
        active.current = row;
      },
      closeActive() {
        active.current?.close();
        active.current = null;
      },
    }),
    [],
  );
  useImperativeHandle(ref, () => ({ closeActive: list.closeActive }), [list]);
  return <SwipeableListContext value={list}>{children}</SwipeableListContext>;
}

/** Nothing outside any list: such a row opens by itself. */
export const useSwipeableList = (): SwipeableList | null => useContext(SwipeableListContext);
