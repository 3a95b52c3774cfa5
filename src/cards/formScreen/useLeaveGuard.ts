/**
 * Asks before a screen with unsaved changes goes, whichever way: its own button, the phone's back key, a
 * swipe, a tap on the tab.
 */
import { useNavigation } from '@react-navigation/native';
import { useEffect, useMemo, useRef } from 'react';
import { confirmDiscard } from '@/shared/ui/overlays/confirmDiscard';

interface LeaveGuard {
  /** Asks where something would be lost. Once the answer is yes, the screen goes unasked. */
  readonly mayLeave: () => Promise<boolean>;
  /** Lets the screen go unasked: everything is saved. */
  readonly leaveUnasked: () => void;
}

export function useLeaveGuard(hasChanges: () => boolean): LeaveGuard {
  const navigation = useNavigation();
  const latest = useRef(hasChanges);
  useEffect(() => {
    latest.current = hasChanges;
  });
  const isFree = useRef(false);
  const isAsking = useRef(false);
  const guard = useMemo<LeaveGuard>(
    () => ({
      leaveUnasked: () => {
        isFree.current = true;
      },
      mayLeave: async () => {
        if (isFree.current || !latest.current()) return true;
        if (isAsking.current) return false;
        isAsking.current = true;
        isFree.current = await confirmDiscard();
        isAsking.current = false;
        return isFree.current;
      },
    }),
    [],
  );

  useEffect(
    () =>
      navigation.addListener('beforeRemove', async (event) => {
        if (isFree.current || !latest.current()) return;
        event.preventDefault();
        if (await guard.mayLeave()) navigation.dispatch(event.data.action);
      }),
    [navigation, guard],
  );
  return guard;
}
