/**
 * Counters that make animated styles be worked out and bound anew: after the app was away, or the
 * screen was covered, views may have lost what the UI thread had set on them. A style takes part
 * by reading the counter; its number means nothing.
 */
import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect } from 'react';
import { type SharedValue, useSharedValue } from 'react-native-reanimated';
import { appState } from '@/platform/appState';

/** Counts each return of the app to the foreground. */
export function useReattachOnResume(): SharedValue<number> {
  const tick = useSharedValue(0);
  useEffect(
    () =>
      appState.watch((phase) => {
        if (phase === 'active') tick.value += 1;
      }),
    [tick],
  );
  return tick;
}

/** Counts also each time that the screen gains the focus, the first time included. */
export function useReattachOnFocusAndResume(): SharedValue<number> {
  const tick = useReattachOnResume();
  useFocusEffect(
    useCallback(() => {
      tick.value += 1;
    }, [tick]),
  );
  return tick;
}
