/** A card's faces side by side, with the edges of the neighbours in sight. */
import { type Ref, useCallback, useEffect, useImperativeHandle, useRef } from 'react';
import type { SharedValue } from 'react-native-reanimated';
import type { Size } from '@/cards/cardGeometry';
import type { CardFaceImage } from '@/cards/face/types';
import { NEIGHBOUR_SCALE, Pager, type PagerHandle } from '@/shared/ui/pager/Pager';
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
  const pager = useRef<PagerHandle>(null);
  const waiting = useRef<(() => void)[]>([]);

  const release = useCallback(() => {
    for (const resolve of waiting.current.splice(0)) resolve();
  }, []);
  useEffect(() => release, [release]);

  const snapTo = useCallback(
    (index: number) =>
      new Promise<void>((resolve) => {
        if (!pager.current || pager.current.currentIndex() === index) return resolve();
        waiting.current.push(resolve);
        pager.current.scrollTo(index);
      }),
    [],
  );
  useImperativeHandle(ref, () => ({ snapTo }), [snapTo]);

  useEffect(() => {
    const frame = requestAnimationFrame(() => void snapTo(currentImageIndex));
    return () => cancelAnimationFrame(frame);
  }, [currentImageIndex, snapTo]);

  return (
    <Pager
      ref={pager}
      items={images}
      renderItem={(image, index) => (
        <CardFacePage cardData={cardData} image={image} cardSize={cardSize} isOwnPhoto={index === customSlideIndex} />
      )}
      firstIndex={currentImageIndex}
      width={width}
      height={cardSize.height}
      parallaxOffset={width - NEIGHBOUR_SCALE * cardSize.width - spacing.xxl}
      progress={progress}
      onSettle={(index) => {
        release();
        if (index !== currentImageIndex && index < images.length) onImageSelected(index);
      }}
    />
  );
}
