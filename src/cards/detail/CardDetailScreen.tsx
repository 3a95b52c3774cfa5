/** One card: itself, turned by a tap to its code, and below it what it can do or what it waits for. */
import { useIsFocused } from '@react-navigation/native';
import type { NativeStackScreenProps } from '@react-navigation/native-stack';
import { memo, useCallback, useDeferredValue, useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { getCardContentSize, getCardDetailPosition } from '@/cards/cardGeometry';
import { getSpokenNames } from '@/cards/cardNames';
import { getCategoryTagsForCard } from '@/cards/categories/tags';
import type { WalletRoutes } from '@/cards/list/routes';
import { getCardStep } from '@/cards/presentation/cardStep';
import { useCardSize } from '@/cards/presentation/useCardSize';
import { useRenderDataOf } from '@/cards/useCardRenderData';
import { getPartyServices } from '@/core/services';
import { useCardMaster } from '@/data/hooks/cardMasters';
import { useCard } from '@/data/hooks/cards';
import { clock } from '@/platform/clock';
import { useWindowSize } from '@/platform/windowSize';
import { morphContext } from '@/shared/ui/morph/context';
import { useSharedElementTarget } from '@/shared/ui/morph/useSharedElementTarget';
import { useReattachOnFocusAndResume } from '@/shared/ui/motion/useReattach';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { useScreenAhead } from '@/shared/ui/navigation/useScreenAhead';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { CardDetailBody } from './CardDetailBody';
import { isManualLandscapeLocked, isToolbarVisible, showBottomWidgets, showWidgetArea } from './machine/state';
import { useCardDetailMachine } from './machine/useCardDetailMachine';
import { CardStage, type CardStageHandle } from './stage/CardStage';
import { DesignChoice, useDesignChoiceReach } from './stage/DesignChoice';
import { RotationLock } from './stage/RotationLock';
import { useDesigns } from './stage/useDesigns';
import { CardDetailToolbar } from './toolbar/CardDetailToolbar';
import { useCardChanges } from './toolbar/useCardChanges';
import { useIsCardGone } from './useIsCardGone';
import { useScreenWidgets } from './useScreenWidgets';
import { useSwipeBack } from './useSwipeBack';

type Props = NativeStackScreenProps<WalletRoutes, 'CardDetail'>;

export function CardDetailScreen(props: Props) {
  const { cardId, morphOnBack = false } = props.route.params;
  // While a card flies here its screen is mounted in pieces, between which frames are drawn.
  const isDue = useDeferredValue(true, !morphOnBack);
  // What comes to lie over the card is drawn first.
  const isFocused = useDeferredValue(useIsFocused());
  const [isUnwanted, setUnwanted] = useState(false);
  useScreenBackHandler({ enabled: !isDue, onBack: () => setUnwanted(true) });
  return isDue && <CardDetailContent key={`${cardId}:${morphOnBack}`} {...props} {...{ isUnwanted, isFocused }} />;
}

interface ContentProps extends Props {
  /** The person went back before there was anything that could have led there. */
  readonly isUnwanted: boolean;
  /** A moment ago: before anything is done about it, ask `navigation`. */
  readonly isFocused: boolean;
}

const CardDetailContent = memo(function CardDetailContent({ route, navigation, isUnwanted, isFocused }: ContentProps) {
  const { cardId, morphOnBack = false } = route.params;
  const card = useCard(cardId);
  const cardMaster = useCardMaster(card?.masterId);
  const stored = useRenderDataOf(card, cardMaster);
  const step = getCardStep(card, cardMaster);
  const { designs, renderData } = useDesigns(card, cardMaster, step, stored);
  const position = getCardDetailPosition(useWindowSize(), useSafeAreaInsets().top, useTheme());
  const slot = useCardSize();
  const reattachTick = useReattachOnFocusAndResume();
  const { ref: cardContainerRef, targetAnimatedStyle } = useSharedElementTarget(cardId, reattachTick);
  const stage = useRef<CardStageHandle>(null);
  const [isTurning] = useState(() => morphContext.value.cardId === cardId && morphContext.value.isTurning);

  const { state, dispatch, rotation, interactable, handleBack } = useCardDetailMachine({
    cardId,
    morphOnBack,
    renderData,
    step,
    cardWidth: getCardContentSize(renderData?.image, slot).width,
    cardLayoutY: position.y,
    stage,
    isTurning,
    cardContainerRef,
    getCategories: () => getCategoryTagsForCard(card, cardMaster),
    reattachTick,
    isFocused,
  });
  useScreenBackHandler({ onBack: handleBack });
  useEffect(() => {
    if (isUnwanted) handleBack();
  }, [isUnwanted, handleBack]);
  const { hasLanded } = state.morph;
  const isChoosing = hasLanded && designs.images.length > 0;
  const choiceReach = useDesignChoiceReach();
  // Designs are swiped, too, and a card that lies locked is held by its edges.
  const hasSwipe = isFocused && !isChoosing && state.morph.kind !== 'leaving' && !isManualLandscapeLocked(state);
  const swipe = useSwipeBack(hasSwipe, handleBack);

  const screen = { card, cardMaster, navigation, route, morph: state.morph, dispatch };
  const { topWidgets, bottomWidgets, retry, onTouch } = useScreenWidgets(screen);
  const [screenAhead] = useMemo(() => topWidgets.flatMap(({ screenAhead }) => screenAhead ?? []), [topWidgets]);
  useScreenAhead(hasLanded ? screenAhead : undefined);
  const watchTouch = () => {
    if (hasLanded) onTouch();
    return false;
  };
  const changes = useCardChanges(card, cardMaster, step, navigation);
  useMarkUsed(cardId, hasLanded);
  const isGone = useIsCardGone(card);
  useEffect(() => {
    if (isGone && isFocused && navigation.isFocused() && navigation.canGoBack()) navigation.goBack();
  }, [isGone, isFocused, navigation]);

  const handleFlip = useCallback(
    (flipped: boolean) => {
      dispatch({ type: 'AUTO_FLIPPED' });
      dispatch({ type: 'FLIP_CHANGED', flipped });
    },
    [dispatch],
  );
  const toggleLock = useCallback(() => dispatch({ type: 'MANUAL_LOCK_TOGGLED' }), [dispatch]);
  const handleBarcode = useCallback(() => dispatch({ type: 'BARCODE_READY' }), [dispatch]);
  return (
    <GestureDetector gesture={swipe}>
      <View style={styles.screen} onStartShouldSetResponderCapture={watchTouch}>
        {isChoosing && renderData ? (
          <DesignChoice
            displayData={renderData}
            top={position.y}
            {...{ designs, cardContainerRef, targetAnimatedStyle }}
          />
        ) : (
          <CardStage
            ref={stage}
            displayData={renderData}
            hints={route.params}
            currentStep={step}
            onFlip={handleFlip}
            onBarcodeReady={handleBarcode}
            {...{
              cardId,
              position,
              hasLanded,
              isTurning,
              interactable,
              rotation,
              cardContainerRef,
              targetAnimatedStyle,
              reattachTick,
            }}
          />
        )}
        <CardDetailBody
          top={position.y + slot.height + (isChoosing ? choiceReach : 0)}
          isVisible={showWidgetArea(state)}
          {...{ cardId, cardMaster, step, hasLanded }}
          name={renderData?.cardName}
          spokenName={renderData && getSpokenNames(renderData)}
          widgets={topWidgets}
          onRetryWidgets={retry}
          imageIndex={isChoosing ? designs.imageIndex : undefined}
        />
        {rotation.orientationAngle !== 0 && (
          <RotationLock turn={rotation.orientationAngle} isLocked={state.attrs.manualLock} onToggle={toggleLock} />
        )}
        {showBottomWidgets(state) && (
          <CardDetailToolbar
            isVisible={isToolbarVisible(state)}
            widgets={bottomWidgets}
            onBackPress={handleBack}
            {...changes}
            reattachTick={reattachTick}
          />
        )}
      </View>
    </GestureDetector>
  );
});
CardDetailContent.displayName = 'CardDetailContent';

/** What was used last stands first in the wallet. */
function useMarkUsed(cardId: string, hasLanded: boolean): void {
  useEffect(
    () => (hasLanded ? clock.whenIdle(() => getPartyServices().cardRepository.markUsed(cardId)) : undefined),
    [cardId, hasLanded],
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, overflow: 'hidden' } });
