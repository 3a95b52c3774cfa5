/**
 * Cards side by side, one at a time, with the edges of the neighbours in sight. It keeps three
 * pages drawn, however many there are.
 */
import { type ReactElement, type Ref, useImperativeHandle, useMemo, useRef, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Easing, type SharedValue } from 'react-native-reanimated';
import type { CarouselPanGesture, CarouselRef } from 'react-native-reanimated-carousel';
import { LateLibrary, useLibrary } from '@/core/util/lateLibrary';
import { DURATION_STANDARD, ESSENTIAL_MOTION } from '@/shared/ui/theme/motion';

type Library = typeof import('react-native-reanimated-carousel');

/** A fifteenth of what the wallet would wait for, which itself has no pager. */
const library = new LateLibrary<Library>(() => import('react-native-reanimated-carousel'));

/** Called when there is time for it: then the first screen with a pager finds it there. */
export const fetchPager = library.fetch;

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

export function Pager<Item>({ firstIndex = 0, items, ...props }: PagerProps<Item>) {
  const carousel = useLibrary(library);
  const [index, setIndex] = useState(firstIndex);
  const place = Math.min(index, Math.max(0, items.length - 1));
  return carousel ? (
    <Pages {...props} items={items} firstIndex={place} Carousel={carousel.Carousel} />
  ) : (
    <SinglePage {...props} items={items} index={place} onTurn={setIndex} />
  );
}

interface SinglePageProps<Item> extends PagerProps<Item> {
  readonly index: number;
  readonly onTurn: (index: number) => void;
}

/** The page in front stands where it will stay. In a browser without a network dots and buttons still turn it. */
function SinglePage<Item>(props: SinglePageProps<Item>) {
  const { ref, items, keyOf, renderItem, index, onTurn, onSettle, progress, width, height, style } = props;
  useImperativeHandle(
    ref,
    () => ({
      currentIndex: () => index,
      scrollTo: (next) => {
        onTurn(next);
        if (progress) progress.value = next;
        onSettle?.(next);
      },
    }),
    [index, onTurn, onSettle, progress],
  );
  const item = items[index];
  return (
    <View key={item && keyOf?.(item, index)} style={[{ width, height }, style]}>
      {item && renderItem(item, index)}
    </View>
  );
}

interface PagesProps<Item> extends PagerProps<Item>, Pick<Library, 'Carousel'> {}

function Pages<Item>({
  Carousel,
  ref,
  items,
  keyOf,
  renderItem,
  firstIndex,
  onSettle,
  scrollEnabled = true,
  width,
  height,
  parallaxOffset,
  progress,
  style,
}: PagesProps<Item>) {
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
      defaultIndex={firstIndex}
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
