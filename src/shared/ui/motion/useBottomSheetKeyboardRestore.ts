import { type RefObject, useEffect } from 'react';
import { KeyboardEvents } from 'react-native-keyboard-controller';

interface Restoring {
  readonly enabled?: boolean;
  readonly snapIndex?: number;
}

/** Puts a sheet back into its place each time the keyboard has gone. */
export function useBottomSheetKeyboardRestore(
  sheet: RefObject<{ readonly snapToIndex: (index: number) => void } | null>,
  { enabled = true, snapIndex = 0 }: Restoring = {},
): void {
  useEffect(() => {
    if (!enabled) return;
    const subscription = KeyboardEvents.addListener('keyboardDidHide', () => sheet.current?.snapToIndex(snapIndex));
    return () => subscription.remove();
  }, [sheet, enabled, snapIndex]);
}
