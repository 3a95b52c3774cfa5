/** A card's faces side by side, with the edges of the neighbours in sight. */
import { type Ref, useCallback, useEffect, useImperativeHandle, useMemo, useRef } from 'react';
import { Easing, type SharedValue } from 'react-native-reanimated';
import { Carousel, type CarouselPanGesture, type CarouselRef } from 'react-native-reanimated-carousel';
import type { Size } from '@/cards/cardGeometry';
import type { CardFaceImage } from '@/cards/face/types';
import { DURATION_STANDARD, ESSENTIAL_MOTION } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { CardFacePage, type CardFacePageProps } from './CardFacePage';

export interface CardFacePagerHandle {
  /** Resolves once the pager rests, at once when it already shows the page. */
  readonly snapTo: (index: number) => Promise<void>;
}

export interface CardFacePagerProps extends Pick<CardFacePageProps, 'cardData'> {
  readonly ref?: Ref<CardFacePagerHandle>;
  readonly images: readonly CardFaceImage[];
  readonly currentImageIndex: number;
  readonly customSlideIndex?: number;
  readonly onImageSelected: (index: number) => void;
  readonly width: number;
  readonly cardSize: Size;
  readonly progress: SharedValue<number>;
}

const NEIGHBOUR_SCALE = 0.9;
const TURNING = {
  type: 'timing',
  duration: DURATION_STANDARD,
  easing: Easing.bezier(0.25, 1, 0.5, 1),
  reduceMotion: ESSENTIAL_MOTION,
} as const;

/** What goes up and down belongs to the screen that scrolls around the pager. */
const onlySideways = (gesture: CarouselPanGesture): void => {
  gesture.activeOffsetX([-10, 10]).failOffsetY([-10, 10]);
  gesture.config.touchAction = 'pan-y';
};

export function CardFacePager({
  ref,
  cardData,
  images,
  currentImageIndex,
  customSlideIndex,
  onImageSelected,
  width,
  cardSize,
  progress,
}: CardFacePagerProps) {
  const { spacing } = useTheme();
  const carousel = useRef<CarouselRef>(null);
  const waiting = useRef<(() => void)[]>([]);
  const pages = useMemo(() => [...images], [images]);

  const release = useCallback(() => {
    for (const resolve of waiting.current.splice(0)) resolve();
  }, []);
  useEffect(() => release, [release]);

  const snapTo = useCallback(
    (index: number) =>
      new Promise<void>((resolve) => {
        if (!carousel.current || carousel.current.getCurrentIndex() === index) return resolve();
        waiting.current.push(resolve);
        carousel.current.scrollTo({ index });
      }),
    [],
  );
  useImperativeHandle(ref, () => ({ snapTo }), [snapTo]);

  useEffect(() => {
    const frame = requestAnimationFrame(() => void snapTo(currentImageIndex));
    return () => cancelAnimationFrame(frame);
  }, [currentImageIndex, snapTo]);

  return (
    <Carousel
      ref={carousel}
      data={pages}
      renderItem={({ item, index }) => (
        <CardFacePage cardData={cardData} image={item} cardSize={cardSize} isOwnPhoto={index === customSlideIndex} />
      )}
      defaultIndex={currentImageIndex}
      itemSize={width}
      loop={false}
      progress={progress}
      animation={TURNING}
      layout={{
        type: 'parallax',
        scale: 1,
        adjacentScale: NEIGHBOUR_SCALE,
        offset: width - NEIGHBOUR_SCALE * cardSize.width - spacing.xxl,
      }}
      style={{ width, height: cardSize.height }}
      onConfigurePanGesture={onlySideways}
      onSnapToItem={(index) => {
        release();
        if (index !== currentImageIndex && index < images.length) onImageSelected(index);
      }}
    />
  );
}
