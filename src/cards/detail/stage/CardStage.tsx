/** The card's place on its screen, and the handle by which the screen turns it. */
import { type Ref, useImperativeHandle, useMemo, useRef } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { type AnimatedStyle, type SharedValue } from 'react-native-reanimated';
import { type CardFaceData, CardFront } from '@/cards/CardFront';
import { getCardContentSize, type Point } from '@/cards/cardGeometry';
import { getSpokenNames } from '@/cards/cardNames';
import type { CardRenderData } from '@/cards/face/types';
import type { CardHints } from '@/cards/list/routes';
import { CardFull, type CardFullHandle } from '@/cards/presentation/CardFull';
import { useCardSize } from '@/cards/presentation/useCardSize';
import { listTexts } from '@/core/i18n/translate';
import { StepType } from '@/data/records/cards/cardMaster';
import type { MorphView } from '@/shared/ui/morph/context';
import { hasBack } from '../machine/state';
import type { CardRotation } from './useCardRotation';

export interface CardStageHandle {
  /** `onComplete` runs once the card shows that side: at once when it does, or has no other. */
  readonly requestFlip: (side: 'front' | 'back', options?: { readonly onComplete?: () => void }) => void;
  readonly getIsFlipped: () => boolean;
}

interface CardStageProps {
  readonly ref: Ref<CardStageHandle>;
  readonly cardId: string;
  /** Absent until the card's program is there. */
  readonly displayData: CardRenderData | undefined;
  /** Its face until then. */
  readonly hints: CardHints;
  readonly currentStep: StepType;
  readonly position: Point;
  readonly hasLanded: boolean;
  /** It comes turning, and shows its back as soon as it is there. */
  readonly isTurning: boolean;
  /** A tap turns the card. */
  readonly interactable: boolean;
  readonly rotation: CardRotation;
  /** Where flights land, and where they start from. */
  readonly cardContainerRef: MorphView;
  readonly targetAnimatedStyle: AnimatedStyle<ViewStyle>;
  readonly reattachTick: SharedValue<number>;
  readonly onFlip: (isFlipped: boolean) => void;
  readonly onBarcodeReady: () => void;
}

function faceOf(id: string, { source, preview, imageNaturalSize, ...hints }: CardHints): CardFaceData {
  const { irregularShape = false, transparency = false, cardName, balance, balanceCurrency, balanceStyle } = hints;
  return {
    id,
    image: { source, preview, irregularShape, transparency, ...imageNaturalSize, fitMode: 'contain' },
    front: cardName
      ? { fullCardName: cardName, showCardName: false, balance, balanceCurrency, balanceStyle }
      : undefined,
  };
}

export function CardStage({
  ref,
  cardId,
  displayData,
  hints,
  currentStep,
  position,
  hasLanded,
  isTurning,
  interactable,
  rotation,
  cardContainerRef,
  targetAnimatedStyle,
  reattachTick,
  onFlip,
  onBarcodeReady,
}: CardStageProps) {
  const slot = useCardSize();
  const size = getCardContentSize(displayData?.image ?? hints.imageNaturalSize, slot);
  const card = useRef<CardFullHandle>(null);
  // A large code would hold up a card in flight: it is drawn there only if the card needs it at once.
  const hasCode = hasLanded || isTurning;
  const faces = useMemo(
    () => (displayData && !hasCode ? { ...displayData, back: undefined } : displayData),
    [displayData, hasCode],
  );
  useImperativeHandle(
    ref,
    () => ({
      requestFlip: (side, { onComplete } = {}) => {
        const full = card.current;
        if (full && full.isFlipped() !== (side === 'back')) full.flip(undefined, { onComplete, isInterrupting: true });
        else onComplete?.();
      },
      getIsFlipped: () => card.current?.isFlipped() ?? false,
    }),
    [],
  );

  return (
    <Animated.View
      collapsable={false}
      testID="card-stage"
      style={[styles.slot, slot, { top: position.y, left: position.x }, rotation.animatedStyle]}
    >
      <View ref={cardContainerRef} collapsable={false} style={size}>
        {/* The card stays what it is when it may no longer be tapped: somebody may be waiting for its turn to end. */}
        <Animated.View style={[targetAnimatedStyle, { pointerEvents: interactable ? 'auto' : 'none' }]}>
          {faces && hasBack(currentStep) ? (
            <CardFull
              ref={card}
              data={faces}
              containerSize={size}
              onFlip={onFlip}
              isOnEdge={isTurning && !hasLanded}
              onBarcodeReady={onBarcodeReady}
              showBadge={currentStep === StepType.EXPENDED}
              orientationAngle={rotation.orientationAngle}
              reattachTick={reattachTick}
              imageTransition="none"
            />
          ) : (
            // Nothing else on the screen says whose card it is.
            <View
              accessible
              accessibilityRole="image"
              accessibilityLabel={
                displayData ? getSpokenNames(displayData) : listTexts(hints.brandName, hints.cardName)
              }
            >
              <CardFront data={faces ?? faceOf(cardId, hints)} slotSize={size} showBadge={false} transition="none" />
            </View>
          )}
        </Animated.View>
      </View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  // Lying on its side the card reaches over what stands below it.
  slot: { position: 'absolute', alignItems: 'center', justifyContent: 'center', zIndex: 1 },
});
