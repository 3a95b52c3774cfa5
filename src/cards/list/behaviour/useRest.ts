import { type NavigationProp, type NavigationState, type ParamListBase, useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useRef } from 'react';
import { useAnimatedReaction } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { followStackTransitions } from '@/platform/stackTransitions';
import { MorphDirection, MorphPhase, morphContext } from '@/shared/ui/morph/context';

/** What a stack tells its screens differs from phone to browser. */
type StackNavigation = NavigationProp<
  ParamListBase,
  string,
  string | undefined,
  NavigationState,
  object,
  Record<string, { data: unknown }>
>;

interface Rest {
  /** The list is in front again, and nothing moves any more: neither the screens nor a card. */
  readonly onReturn: () => void;
  /** A flight has ended. `isOut` tells that the card was opened by it. */
  readonly onLanded: (cardId: string, isOut: boolean) => void;
}

/** Tells when the list is at rest, once for each return. */
export function useRest({ onReturn, onLanded }: Rest): void {
  const navigation = useNavigation<StackNavigation>();
  const latest = useRef({ onReturn, onLanded });
  useEffect(() => {
    latest.current = { onReturn, onLanded };
  });

  /** The screen itself has arrived, before or after the card that flies home. */
  const hasArrived = useRef(false);
  /** The first arrival is no return. */
  const isTold = useRef(true);
  const tellReturn = useCallback(() => {
    if (
      !hasArrived.current ||
      isTold.current ||
      !navigation.isFocused() ||
      morphContext.value.phase !== MorphPhase.IDLE
    )
      return;
    isTold.current = true;
    latest.current.onReturn();
  }, [navigation]);

  useEffect(() => {
    const leave = () => {
      hasArrived.current = false;
      isTold.current = false;
    };
    if (!navigation.isFocused()) leave();
    return navigation.addListener('blur', leave);
  }, [navigation]);

  useEffect(() => {
    const listeners = followStackTransitions(({ closing }) => {
      hasArrived.current = !closing;
      tellReturn();
    });
    const releases = Object.entries(listeners).map(([event, listener]) => navigation.addListener(event, listener));
    return () => {
      for (const release of releases) release();
    };
  }, [navigation, tellReturn]);

  const land = useCallback(
    (cardId: string, isOut: boolean) => {
      latest.current.onLanded(cardId, isOut);
      tellReturn();
    },
    [tellReturn],
  );
  useAnimatedReaction(
    () => morphContext.value,
    ({ phase, cardId, direction }, before) => {
      if (phase !== MorphPhase.IDLE || !before || before.phase === MorphPhase.IDLE) return;
      scheduleOnRN(land, cardId, direction === MorphDirection.FORWARD);
    },
  );
}
