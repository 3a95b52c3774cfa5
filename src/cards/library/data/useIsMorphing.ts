import { useState } from 'react';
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
