/** From the invitation to the form: the panel grows, and on its way the form is mounted, once. */
import { useCallback, useEffect, useState } from 'react';
import { useAnimatedReaction } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import type { ExpansionAnimation } from '../motion/useExpansionAnimation';

/** The form is heavy: the panel is well on its way by then, and still moving. */
const FORM_MOUNT_THRESHOLD = 0.6;

export type JoinStage = 'zarbo' | 'form';

interface JoinStages {
  readonly stage: JoinStage;
  readonly isFormMounted: boolean;
  readonly expand: () => void;
}

export function useJoinStages(motion: ExpansionAnimation, initialStage: JoinStage): JoinStages {
  const [stage, setStage] = useState(initialStage);
  const [isFormMounted, setFormMounted] = useState(initialStage === 'form');
  const { expansion, enter, beginExpansion } = motion;

  // The invitation enters when its height is known.
  useEffect(() => {
    if (initialStage === 'form') enter();
  }, [initialStage, enter]);
  useAnimatedReaction(
    () => expansion.value >= FORM_MOUNT_THRESHOLD,
    (isReached, wasReached) => {
      if (isReached && !wasReached) scheduleOnRN(setFormMounted, true);
    },
  );

  const expand = useCallback(() => {
    setStage('form');
    beginExpansion();
  }, [beginExpansion]);
  return { stage, isFormMounted, expand };
}
