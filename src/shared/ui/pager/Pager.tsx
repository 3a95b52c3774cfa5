/**
 * Cards side by side, one at a time, with the edges of the neighbours in sight. It keeps three
 * pages drawn, however many there are.
 */
import { type ReactElement, type Ref, useImperativeHandle, useMemo, useRef } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { Easing, type SharedValue } from 'react-native-reanimated';
import { Carousel, type CarouselPanGesture, type CarouselRef } from 'react-native-reanimated-carousel';
import { DURATION_STANDARD, ESSENTIAL_MOTION } from '@/shared/ui/theme/motion';

export const NEIGHBOUR_SCALE = 0.9;
const DRAWN_PAGES = 3;
const TURNING = {
  type: 'timing',
  duration: DURATION_STANDARD,
  easing: Easing.bezier(0.25, 1, 0.5, 1),
  reduceMotion: ESSENTIAL_MOTION,
} as const;

export interface PagerHandle {
  currentIndex(): number;
  scrollTo(index: number, animated?: boolean): void;
}

interface PagerProps<Item> {
  readonly ref?: Ref<PagerHandle>;
  readonly items: readonly Item[];
  readonly keyOf?: (item: Item, index: number) => string;
  readonly renderItem: (item: Item, index: number) => ReactElement;
  /** Read once; `scrollTo` leads to another page later. */
  readonly firstIndex?: number;
  /** The pager rests on a page, whoever brought it there. */
  readonly onSettle?: (index: number) => void;
  readonly scrollEnabled?: boolean;
  readonly width: number;
  readonly height: number;
  /** How far the neighbours are drawn in, in points. */
  readonly parallaxOffset: number;
  readonly progress?: SharedValue<number>;
  readonly style?: StyleProp<ViewStyle>;
}

/**
 * What goes up and down belongs to the page that scrolls. The first ten points leave time for
 * a control on the page, a slide to confirm for one, to take the finger for itself.
 */
const onlySideways = (gesture: CarouselPanGesture): void => {
  gesture.activeOffsetX([-10, 10]).failOffsetY([-10, 10]);
  gesture.config.touchAction = 'pan-y';
};

export function Pager<Item>({
  ref,
  items,
  keyOf,
  renderItem,
  firstIndex = 0,
  onSettle,
  scrollEnabled = true,
  width,
  height,
  parallaxOffset,
  progress,
  style,
}: PagerProps<Item>) {
  const carousel = useRef<CarouselRef>(null);
  const pages = useMemo(() => [...items], [items]);
  useImperativeHandle(
    ref,
    () => ({
      currentIndex: () => carousel.current?.getCurrentIndex() ?? 0,
      scrollTo: (index, animated = true) => carousel.current?.scrollTo({ index, animated }),
    }),
    [],
  );
  return (
    <Carousel
      ref={carousel}
      data={pages}
      keyExtractor={keyOf}
      renderItem={({ item, index }) => renderItem(item, index)}
      defaultIndex={Math.min(firstIndex, Math.max(0, items.length - 1))}
      itemSize={width}
      loop={false}
      scrollEnabled={scrollEnabled}
      renderWindowSize={DRAWN_PAGES}
      progress={progress}
      animation={TURNING}
      layout={{ type: 'parallax', scale: 1, adjacentScale: NEIGHBOUR_SCALE, offset: parallaxOffset }}
      style={[{ width, height }, style]}
      onConfigurePanGesture={onlySideways}
      onSnapToItem={onSettle}
    />
  );
}
