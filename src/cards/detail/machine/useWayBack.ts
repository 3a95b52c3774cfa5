/**
 * The way back from an opened card: it turns to its front, the wallet shows its row, and the card flies
 * into it. Where nothing can fly, the screen just closes.
 */
import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { type RefObject, useCallback, useEffect, useRef } from 'react';
import { getCardBorderRadius } from '@/cards/cardGeometry';
import type { CardRenderData } from '@/cards/face/types';
import type { WalletRoutes } from '@/cards/list/routes';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { clock } from '@/platform/clock';
import type { MorphView } from '@/shared/ui/morph/context';
import { activateBackwardMorph } from '@/shared/ui/morph/orchestrator';
import { isMotionReduced } from '@/shared/ui/motion/reducedMotion';
import { useCloseScreen } from '@/shared/ui/navigation/useCloseScreen';
import type { CardStageHandle } from '../stage/CardStage';
import { STUCK_THRESHOLD_MS } from './state';

const EMITTER = 'useCardDetailMachine';
const log = logger(EMITTER);

interface WayBack {
  readonly cardId: string;
  readonly morphOnBack: boolean;
  readonly renderData: CardRenderData | undefined;
  /** The card's width on the stage. */
  readonly cardWidth: number;
  readonly stage: RefObject<CardStageHandle | null>;
  readonly cardContainerRef: MorphView;
  readonly getCategories: () => readonly string[];
  /** The screen is about to close: nothing on it may begin any more. */
  readonly onLeave: () => void;
}

/** Asked again on the way, the screen closes at once. It closes once, whoever comes late. */
export function useWayBack(given: WayBack): () => void {
  const navigation = useNavigation<NavigationProp<WalletRoutes, 'CardDetail'>>();
  const close = useCloseScreen();
  const latest = useRef(given);
  useEffect(() => {
    latest.current = given;
  });
  const progress = useRef<'here' | 'leaving' | 'gone'>('here');
  const watchdog = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => {
    progress.current = 'here';
    return () => {
      progress.current = 'gone';
      clearTimeout(watchdog.current);
    };
  }, []);

  return useCallback(() => {
    const { cardId, morphOnBack, stage, onLeave } = latest.current;
    const leave = () => {
      if (progress.current === 'gone' || !navigation.canGoBack()) return;
      progress.current = 'gone';
      clearTimeout(watchdog.current);
      close();
    };
    const leaveStill = () => {
      if (progress.current === 'gone') return;
      navigation.setParams({ options: { animation: 'none', animationDuration: 0 } });
      clock.nextFrame(leave);
    };
    const fly = () => {
      const { renderData, cardWidth, cardContainerRef, getCategories } = latest.current;
      if (progress.current === 'gone' || !renderData) return leave();
      const land = (destinationRect: Parameters<typeof activateBackwardMorph>[0]['destinationRect'] | null) => {
        if (progress.current === 'gone') return;
        if (!destinationRect) return leaveStill();
        activateBackwardMorph({
          id: cardId,
          element: { elementType: 'card', payload: { data: renderData } },
          target: cardContainerRef,
          borderRadius: getCardBorderRadius(cardWidth),
          destinationRect,
          navigate: leave,
          fallback: leaveStill,
        });
      };
      const request = { cardId, cardCategories: getCategories(), callback: land };
      globalEventEmitter.emit(Events.UI_CARD_LIST_PREPARE_FOR_LANDING, request, EMITTER);
    };

    if (progress.current === 'leaving') return leave();
    progress.current = 'leaving';
    onLeave();
    const hasList = navigation.getState().routes.some(({ name }) => name === 'CardsList');
    const canFly = morphOnBack && hasList && !isMotionReduced();
    watchdog.current = setTimeout(() => {
      log.warn('The way back took too long', { cardId });
      leaveStill();
    }, STUCK_THRESHOLD_MS);
    const onComplete = canFly ? fly : leave;
    // The flight back to the wallet is drawn with the card's front.
    if (stage.current) stage.current.requestFlip('front', { onComplete });
    else onComplete();
  }, [navigation, close]);
}
