/**
 * The body that offers and tickets share: a card with two faces, the edges of those behind it, and
 * a back that shows either the terms or, bright and still, the code for the staff.
 */
import { type ReactNode, type Ref, useEffect, useImperativeHandle, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useDebounced } from '@/core/util/useDebounced';
import type { Offer } from '@/data/records/offers/offer';
import { edge } from '@/platform/ownColors';
import type { FlipTouch } from '@/shared/ui/motion/flipGeometry';
import { useFlip } from '@/shared/ui/motion/useFlip';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { RecordTheme } from '@/shared/ui/theme/RecordTheme';
import { shadowStyle } from '@/shared/ui/theme/shadows';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { ANIM, OFFER_BORDER_RADIUS_KEY } from '../cardMeasures';
import { TermsFace } from '../TermsFace';
import { CodeFace } from './CodeFace';
import { edgeOffset } from './edges';
import { StackEdges } from './StackEdges';
import { useCodeFace } from './useCodeFace';

const TERMS_MS = 1000;

export type Turn = (touch?: FlipTouch) => void;

export interface TurningCardHandle {
  /** Turns to the code; resolves when the person is done with it, fails when the card goes away before. */
  showCode(): Promise<void>;
  hideCode(): void;
}

interface TurningCardProps {
  readonly ref?: Ref<TurningCardHandle>;
  readonly offer: Offer;
  readonly title: string;
  readonly terms: string;
  /** Of the whole box, with the edges of the cards behind. */
  readonly width: number;
  readonly height: number;
  readonly stackCount: number;
  readonly isActive: boolean;
  /** It has no back: neither terms nor a code. */
  readonly isFrontOnly?: boolean;
  /** A ticket's notches show what lies behind: its stack is only as high as the upper half. */
  readonly edgeHeight?: number;
  readonly onRedemptionActive?: (isActive: boolean) => void;
  /** Gives a face its outline. */
  readonly renderFace: (content: ReactNode, height: number, isFront: boolean) => ReactNode;
  readonly renderFront: (height: number, turn: Turn) => ReactNode;
}

export function TurningCard({
  ref,
  offer,
  title,
  terms,
  width,
  height,
  stackCount,
  isActive,
  isFrontOnly = false,
  edgeHeight = height,
  onRedemptionActive,
  renderFace,
  renderFront,
}: TurningCardProps) {
  const { shadow, borderRadius } = useTheme();
  const target = edgeOffset(stackCount);
  const offset = useSharedValue(target);
  const edges = useSharedValue(1);
  useEffect(() => {
    offset.value = withTiming(target, ANIM);
  }, [offset, target]);

  const flip = useFlip({
    resetKey: offer.id,
    onFlip: () => {
      edges.value = 0;
    },
    onAnimationComplete: () => {
      edges.value = withTiming(1, ANIM);
    },
  });
  const { code, showCode, hideCode } = useCodeFace({ offerId: offer.id, flip, isActive, onRedemptionActive });
  useImperativeHandle(
    ref,
    () => ({
      showCode: () => showCode({ barcode: offer.barcode ?? '', barcodeType: offer.barcodeType || 'CODE128' }),
      hideCode,
    }),
    [offer, showCode, hideCode],
  );
  // Long terms take a while, and nobody reads them who has just come or turns the pages.
  const isRead = useDebounced(isActive, TERMS_MS, false) || flip.isFlipped;
  const { flipToBack, flipToFront } = flip;
  const turns = useMemo(
    () => ({
      toTerms: (touch?: FlipTouch) => flipToBack(touch, width),
      toFront: (touch?: FlipTouch) => flipToFront(touch, width),
    }),
    [flipToBack, flipToFront, width],
  );

  const slot = useAnimatedStyle(() => ({ height: height - offset.value }));
  const faceHeight = height - target;
  return (
    <View style={{ width, height }}>
      <StackEdges offset={offset} visibility={edges} height={edgeHeight} />
      <Animated.View
        style={[
          styles.slot,
          { borderRadius: borderRadius[OFFER_BORDER_RADIUS_KEY] },
          shadowStyle(shadow.secondary),
          slot,
        ]}
      >
        <Animated.View style={[FIXED_POSITION, flip.scaleAnimatedStyle]}>
          <RecordTheme record={offer}>
            <Animated.View {...flip.frontProps} style={[FIXED_POSITION, flip.frontAnimatedStyle]}>
              {renderFace(renderFront(faceHeight, turns.toTerms), faceHeight, true)}
            </Animated.View>
            {isFrontOnly ? null : (
              <Animated.View {...flip.backProps} style={[FIXED_POSITION, flip.backAnimatedStyle]}>
                {renderFace(
                  code ? (
                    <CodeFace title={title} code={code} width={width} height={faceHeight} onDone={hideCode} />
                  ) : isRead ? (
                    <TermsFace title={title} terms={terms} width={width} onTurn={turns.toFront} />
                  ) : null,
                  faceHeight,
                  false,
                )}
              </Animated.View>
            )}
          </RecordTheme>
        </Animated.View>
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({ slot: { ...edge, position: 'absolute', left: 0, right: 0, bottom: 0 } });
