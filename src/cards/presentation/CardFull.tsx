/** A person's card at its full size: a tap turns it over. */
import { memo, type Ref, useImperativeHandle } from 'react';
import { Pressable, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import Animated, { type SharedValue } from 'react-native-reanimated';
import { getSpokenNames } from '@/cards/cardNames';
import { getBalanceText } from '@/cards/face/balance';
import type { CardRenderData } from '@/cards/face/types';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { edge } from '@/platform/ownColors';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { CardFront, type CardFrontProps } from '../CardFront';
import { CARD_ASPECT_RATIO, getCardBorderRadius, type Size } from '../cardGeometry';
import { CardBack, getPrintedNumber } from './CardBack';
import { CardMode } from './cardModes';
import { type FlipCard, useCardFlip } from './useCardFlip';
import { CardSize, useCardSize } from './useCardSize';

export interface CardFullHandle {
  /** To the other side, as a tap does it. */
  readonly flip: FlipCard;
  /** Whether the card shows its back, or is turning to it. */
  readonly isFlipped: () => boolean;
}

interface CardFullProps extends Pick<CardFrontProps, 'showBadge' | 'showInitials' | 'onImageReady'> {
  readonly ref?: Ref<CardFullHandle>;
  readonly data: CardRenderData;
  readonly size?: CardSize;
  /** In place of `size`. */
  readonly containerSize?: Size;
  readonly style?: StyleProp<ViewStyle>;
  /** Given by an owner who keeps the side himself. */
  readonly isFlipped?: boolean;
  readonly onFlip?: (isFlipped: boolean) => void;
  /** As it lands that has begun to turn in flight. */
  readonly isOnEdge?: boolean;
  readonly interactable?: boolean;
  readonly onBarcodeReady?: () => void;
  /** 1 while the card is turned for landscape right, -1 for landscape left. */
  readonly orientationAngle?: number;
  readonly imageTransition?: CardFrontProps['transition'];
  readonly reattachTick?: SharedValue<number>;
}

/** An upright picture makes a narrow card and a wide one a low card, on which no till could read a code. */
function getBackSlot({ width, height }: Size): Size {
  if (width < height) return { width: height * CARD_ASPECT_RATIO, height };
  return { width, height: Math.max(height, width / CARD_ASPECT_RATIO) };
}

export const CardFull = memo(function CardFull({
  ref,
  data,
  size = CardSize.BIG,
  containerSize,
  style,
  interactable = true,
  showBadge,
  showInitials,
  onImageReady,
  onBarcodeReady,
  imageTransition,
  ...turning
}: CardFullProps) {
  const { t, locale } = useTranslation();
  const { borderRadius } = useTheme();
  const ownSize = useCardSize(size);
  const bigWidth = useCardSize().width;
  const slot = containerSize ?? ownSize;
  const { irregularShape, transparency } = data.image;
  const backSlot = getBackSlot(slot);
  const [beside, above] = [(slot.width - backSlot.width) / 2, (slot.height - backSlot.height) / 2];
  const overhang = { left: beside, right: beside, top: above, bottom: above };
  const flip = useCardFlip({ ...turning, mode: CardMode.FULL, containerWidth: slot.width, interactable });
  const { flipCard, isFlipped } = flip;
  useImperativeHandle(ref, () => ({ flip: flipCard, isFlipped: () => isFlipped }), [flipCard, isFlipped]);

  // The further away a card is, the less it stands out.
  const depth = { elevation: transparency ? 0 : Math.round(1 + 4 * Math.min(slot.width / bigWidth, 1)) };
  const corners = { borderRadius: Math.max(getCardBorderRadius(backSlot.width), borderRadius.xxs) };
  const press = {
    accessibilityRole: 'button',
    accessibilityLabel: listTexts(getSpokenNames(data), getBalanceText(data.front, locale)),
    accessibilityHint: t('card.turnHint'),
    disabled: !interactable,
    onPress: flipCard,
  } as const;
  // The number is a button itself, and none may stand inside another.
  const backPress = getPrintedNumber(data.back)
    ? { disabled: !interactable, onPress: flipCard, accessible: false, tabIndex: -1 as const }
    : press;
  return (
    <Animated.View style={[!irregularShape && slot, flip.scaleAnimatedStyle]}>
      <Animated.View {...flip.frontProps} style={[styles.face, flip.frontAnimatedStyle]}>
        <Pressable {...press}>
          <CardFront
            data={data}
            slotSize={slot}
            style={[depth, style]}
            showBadge={showBadge}
            showInitials={showInitials}
            onImageReady={onImageReady}
            transition={imageTransition}
          />
        </Pressable>
      </Animated.View>
      <Animated.View
        {...flip.backProps}
        style={[FIXED_POSITION, overhang, edge, corners, styles.face, flip.backAnimatedStyle]}
      >
        <Pressable {...backPress}>
          <CardBack
            data={data}
            containerSize={backSlot}
            containerStyle={[corners, depth, style]}
            onBarcodeReady={onBarcodeReady}
            onPress={flipCard}
          />
        </Pressable>
      </Animated.View>
    </Animated.View>
  );
});
CardFull.displayName = 'CardFull';

const styles = StyleSheet.create({
  face: { alignItems: 'center', justifyContent: 'center', backfaceVisibility: 'hidden' },
});
