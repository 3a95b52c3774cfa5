import { useEffect, useState } from 'react';
import { useAnimatedReaction } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { MorphPhase, morphContext } from '@/shared/ui/morph/context';

/** Whether a card flies between screens: nothing below it moves meanwhile. */
export function useIsMorphing(): boolean {
  const [isMorphing, setMorphing] = useState(() => morphContext.value.phase !== MorphPhase.IDLE);
  useAnimatedReaction(
    () => morphContext.value.phase !== MorphPhase.IDLE,
    (isNow, before) => {
      if (isNow !== before) scheduleOnRN(setMorphing, isNow);
    },
  );
  return isMorphing;
}

const LOCKED_AT_MOST_MS = 2000;

/** False while a card flies; a flight that never ends doesn't hold a list for good. */
export function useScrollEnabled(): boolean {
  const isMorphing = useIsMorphing();
  const [isOverdue, setOverdue] = useState(false);
  useEffect(() => {
    if (!isMorphing) return undefined;
    const timer = setTimeout(() => setOverdue(true), LOCKED_AT_MOST_MS);
    return () => {
      clearTimeout(timer);
      setOverdue(false);
    };
  }, [isMorphing]);
  return !isMorphing || isOverdue;
}
