/** Lets one tap at a time through the library, so that no two screens open and no two cards fly. */
import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useMemo, useRef, useState } from 'react';
import { useAnimatedReaction } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { uiThread } from '@/platform/uiThread';
import { morphInteractionLock } from '@/shared/ui/morph/context';
import { landAtTouch } from '@/shared/ui/morph/steps';

export interface InteractionGate {
  /** For drawing; a tap asks `tryBegin`. */
  readonly isLocked: boolean;
  /** False while something else goes on. */
  readonly tryBegin: () => boolean;
  readonly release: () => void;
}

/** Whoever navigated away leaves the gate closed: it opens when the screen has the focus again. */
export function useInteractionGate(): InteractionGate {
  const isTaken = useRef(false);
  const [isClosed, setClosed] = useState(false);
  const [isFlying, setFlying] = useState(() => morphInteractionLock.value);
  useAnimatedReaction(
    () => morphInteractionLock.value,
    (isNow, before) => {
      if (isNow !== before) scheduleOnRN(setFlying, isNow);
    },
  );

  const set = useCallback((isNow: boolean) => {
    isTaken.current = isNow;
    setClosed(isNow);
  }, []);
  const release = useCallback(() => set(false), [set]);
  const tryBegin = useCallback(() => {
    if (isTaken.current || morphInteractionLock.value) return false;
    set(true);
    uiThread.run(landAtTouch);
    return true;
  }, [set]);
  useFocusEffect(release);

  const isLocked = isClosed || isFlying;
  return useMemo(() => ({ isLocked, tryBegin, release }), [isLocked, tryBegin, release]);
}
