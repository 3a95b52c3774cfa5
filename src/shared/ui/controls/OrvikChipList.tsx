/**
 * A scrolling row or column of chips, of which one or several are chosen. The caller draws each
 * chip and keeps the choice.
 *
 * Items are told apart by their keys, since a live query brings the same record as another object.
 */
import { type ReactNode, type Ref, useEffect, useImperativeHandle, useRef } from 'react';
import { ScrollView, type ScrollViewProps, View } from 'react-native';
import { getValue } from '@/core/util/objects';
import { clock } from '@/platform/clock';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

export interface ChipListHandle {
  /** Brings a chip into view; a negative index counts from the end. */
  scrollToIndex(index: number): void;
}

export interface OrvikChipListProps<Item>
  extends Pick<ScrollViewProps, 'style' | 'contentContainerStyle' | 'nestedScrollEnabled' | 'testID'> {
  readonly data: readonly Item[];
  /** The chosen items, or their keys: a new choice comes in the same form. */
  readonly selectedItems?: readonly Item[] | readonly string[];
  readonly onSelectionChange?: (selected: ReadonlyArray<Item | string>) => void;
  readonly isItemSelected?: (item: Item, selectedItems: ReadonlyArray<Item | string>) => boolean;
  /** False leaves the choice as it is. */
  readonly selectable?: boolean;
  readonly renderChip: (item: Item, isSelected: boolean, onPress: () => void, index: number) => ReactNode;
  /** By itself a text or number is its own key, and a record's is its `id`. */
  readonly keyExtractor?: (item: Item, index: number) => string;
  readonly selectionMode?: 'single' | 'multiple';
  /** Whether a press on a chosen chip drops it: usual only among several. */
  readonly allowDeselect?: boolean;
  readonly direction?: 'horizontal' | 'vertical';
  readonly showsScrollIndicator?: boolean;
  /** In the place of chips, where there are none. */
  readonly emptyComponent?: ReactNode;
  /** After the chips. */
  readonly children?: ReactNode;
  readonly ref?: Ref<ChipListHandle>;
}

/** How much of the neighbour stays in sight beside a chip that was scrolled to. */
const PEEK = 16;

const defaultKey = (item: unknown, index: number): string =>
  typeof item === 'object' ? String(getValue(item, 'id') ?? index) : String(item);

export function OrvikChipList<Item>({ ref, ...props }: OrvikChipListProps<Item>) {
  /** Outlives an empty list, after which the row stands where it stood. */
  const offset = useRef(0);
  const { data, children, emptyComponent, style, testID } = props;
  if (data.length > 0 || children) return <Chips {...props} handle={ref} offset={offset} />;
  if (!emptyComponent) return null;
  return (
    <View style={style} testID={testID}>
      {emptyComponent}
    </View>
  );
}

interface ChipsProps<Item> extends Omit<OrvikChipListProps<Item>, 'ref'> {
  readonly handle?: Ref<ChipListHandle>;
  readonly offset: { current: number };
}

function Chips<Item>({
  data,
  selectedItems = [],
  onSelectionChange,
  isItemSelected,
  selectable = true,
  renderChip,
  keyExtractor = defaultKey,
  selectionMode = 'single',
  allowDeselect = selectionMode === 'multiple',
  direction = 'horizontal',
  showsScrollIndicator = false,
  emptyComponent: _emptyComponent,
  children,
  contentContainerStyle,
  handle,
  offset,
  ...rest
}: ChipsProps<Item>) {
  const { spacing } = useTheme();
  const isHorizontal = direction === 'horizontal';
  const list = useRef<ScrollView>(null);
  const width = useRef(0);
  const places = useRef(new Map<number, { readonly x: number; readonly width: number }>());

  const chosenKeys = selectedItems.map((item) =>
    typeof item === 'string' ? item : keyExtractor(item, (data as readonly unknown[]).indexOf(item)),
  );
  const keys = data.map(keyExtractor);

  // Other chips, or a chosen one that has grown, must not take the row away from where the person has scrolled it.
  const content = `${keys.join()} ${chosenKeys.join()}`;
  const cancelReturn = useRef<() => void>(undefined);
  useEffect(() => {
    if (offset.current === 0 || !content) return;
    cancelReturn.current = clock.nextFrame(() => list.current?.scrollTo({ x: offset.current, animated: false }));
    return cancelReturn.current;
  }, [offset, content]);

  useImperativeHandle(handle, () => ({
    scrollToIndex(index) {
      cancelReturn.current?.();
      const place = places.current.get(index < 0 ? data.length + index : index);
      if (!place) return;
      const isInSight = place.x >= offset.current && place.x + place.width <= offset.current + width.current;
      if (!isInSight) list.current?.scrollTo({ x: Math.max(0, place.x - PEEK), animated: true });
    },
  }));

  const isChosen = (item: Item, key: string) => isItemSelected?.(item, selectedItems) ?? chosenKeys.includes(key);
  const choose = (item: Item, key: string) => {
    const isSelected = isChosen(item, key);
    if (!selectable || (isSelected && !allowDeselect)) return;
    const all: ReadonlyArray<Item | string> = selectedItems;
    const others = selectionMode === 'single' ? [] : all.filter((_, index) => chosenKeys[index] !== key);
    onSelectionChange?.(isSelected ? others : [...others, typeof selectedItems[0] === 'string' ? key : item]);
  };

  return (
    <ScrollView
      {...rest}
      ref={list}
      horizontal={isHorizontal}
      showsHorizontalScrollIndicator={showsScrollIndicator}
      showsVerticalScrollIndicator={showsScrollIndicator}
      keyboardShouldPersistTaps="handled"
      scrollEventThrottle={16}
      onScroll={({ nativeEvent }) => {
        offset.current = nativeEvent.contentOffset.x;
      }}
      onLayout={({ nativeEvent }) => {
        width.current = nativeEvent.layout.width;
      }}
      contentContainerStyle={[
        { gap: spacing.sm },
        isHorizontal ? { paddingHorizontal: spacing.lg, alignItems: 'center' } : { paddingVertical: spacing.md },
        contentContainerStyle,
      ]}
    >
      {data.map((item, index) => {
        const key = keys[index] ?? '';
        return (
          <View
            key={key}
            onLayout={({ nativeEvent }) => places.current.set(index, nativeEvent.layout)}
            style={{ flexShrink: 0 }}
          >
            {renderChip(item, isChosen(item, key), () => choose(item, key), index)}
          </View>
        );
      })}
      {children}
    </ScrollView>
  );
}
