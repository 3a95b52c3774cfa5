/**
 * Asks before a screen with unsaved changes goes, whichever way: its own button, the phone's back key, a
 * swipe, a tap on the tab.
 */
import { useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useRef } from 'react';
import { confirmDiscard } from './questions';

/** Gives the function that lets the screen go unasked, for when everything is saved. */
export function useLeaveGuard(hasChanges: () => boolean): () => void {
  const navigation = useNavigation();
  const latest = useRef(hasChanges);
  useEffect(() => {
    latest.current = hasChanges;
  });
  const isFree = useRef(false);
  const isAsking = useRef(false);
  const free = useCallback(() => {
    isFree.current = true;
  }, []);

  useEffect(
    () =>
      navigation.addListener('beforeRemove', async (event) => {
        if (isFree.current || !latest.current()) return;
        event.preventDefault();
        if (isAsking.current) return;
        isAsking.current = true;
        const mayGo = await confirmDiscard();
        isAsking.current = false;
        if (!mayGo) return;
        free();
        navigation.dispatch(event.data.action);
      }),
    [navigation, free],
  );
  return free;
}
