/** Lets a person choose the face of a card: swipe, or tap a dot. With a single face it is just the card. */
import { type Ref, useImperativeHandle, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { CardSize, useCardSize } from '@/cards/presentation/useCardSize';
import { useWindowSize } from '@/platform/windowSize';
import type { MorphView } from '@/shared/ui/morph/context';
import { DURATION_STANDARD } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { SizeKey, SpacingKey } from '@/shared/ui/theme/tokens';
import { CardFacePage } from './CardFacePage';
import { CardFacePager, type CardFacePagerHandle, type CardFacePagerProps } from './CardFacePager';
import { PaginationDot } from './PaginationDot';

export const PAGINATION_SIZE_KEY = 'm6' satisfies SizeKey;
export const PAGINATION_SIZE_SPACING_KEY = 'lg' satisfies SpacingKey;

interface CardImageSelectorHandle {
  /** Both resolve with whether the fade came to its end. */
  readonly show: () => Promise<boolean>;
  readonly hide: () => Promise<boolean>;
  readonly snapTo: (index: number) => Promise<void>;
}

interface CardImageSelectorProps
  extends Pick<
    CardFacePagerProps,
    'cardData' | 'images' | 'currentImageIndex' | 'customSlideIndex' | 'onImageSelected'
  > {
  readonly ref?: Ref<CardImageSelectorHandle>;
  /** The window's width when absent. */
  readonly containerWidth?: number;
  /** A number is the card's width. */
  readonly size?: CardSize | number;
  /** Stands where the chosen card stands, for a flight that lands there. */
  readonly targetRef?: MorphView;
}

const FADE = { duration: DURATION_STANDARD, easing: Easing.inOut(Easing.ease) };

function useFade() {
  const opacity = useSharedValue(1);
  const fadeTo = (to: number) =>
    new Promise<boolean>((resolve) => {
      opacity.value = withTiming(to, FADE, (isFinished) => scheduleOnRN(resolve, isFinished === true));
    });
  return { fadeTo, fadeStyle: useAnimatedStyle(() => ({ opacity: opacity.value })) };
}

export function CardImageSelector({
  ref,
  containerWidth,
  size = CardSize.BIG,
  targetRef,
  ...faces
}: CardImageSelectorProps) {
  const { cardData, images, currentImageIndex, customSlideIndex } = faces;
  const window = useWindowSize();
  const width = containerWidth ?? window.width;
  const cardSize = useCardSize(size);
  const theme = useTheme();
  const pagination = theme.size[PAGINATION_SIZE_KEY] + theme.spacing[PAGINATION_SIZE_SPACING_KEY];

  const pager = useRef<CardFacePagerHandle>(null);
  const progress = useSharedValue(currentImageIndex);
  const { fadeTo, fadeStyle } = useFade();
  const snapTo = async (index: number) => pager.current?.snapTo(index);
  useImperativeHandle(ref, () => ({ show: () => fadeTo(1), hide: () => fadeTo(0), snapTo }));

  const [onlyFace] = images;
  const targetPlace = { ...cardSize, left: (width - cardSize.width) / 2 };
  return (
    <Animated.View style={[{ width, height: cardSize.height + pagination }, fadeStyle]}>
      {images.length > 1 ? (
        <CardFacePager ref={pager} {...faces} width={width} cardSize={cardSize} progress={progress} />
      ) : (
        onlyFace && (
          <CardFacePage cardData={cardData} image={onlyFace} cardSize={cardSize} isOwnPhoto={customSlideIndex === 0} />
        )
      )}
      {images.length > 1 && (
        <View style={[styles.dots, { height: pagination }]}>
          {[...images.keys()].map((page) => (
            <PaginationDot
              key={page}
              index={page}
              total={images.length}
              selected={page === currentImageIndex}
              progress={progress}
              size={theme.size[PAGINATION_SIZE_KEY]}
              spacing={theme.spacing.xs}
              inactiveColor={page === customSlideIndex ? theme.colors.primary.level4 : theme.colors.neutral.level4}
              activeColor={theme.colors.primary.main}
              onPress={snapTo}
            />
          ))}
        </View>
      )}
      {targetRef && (
        <View ref={targetRef} collapsable={false} pointerEvents="none" style={[styles.target, targetPlace]} />
      )}
    </Animated.View>
  );
}
CardImageSelector.displayName = 'CardImageSelector';

const styles = StyleSheet.create({
  dots: { flexDirection: 'row', justifyContent: 'center' },
  target: { position: 'absolute', top: 0 },
});
