/**
 * Rows under headings, all of one height: so the list can open at any of them at once and knows which
 * one the person sees first, however many there are.
 */
import { type ReactElement, type Ref, useImperativeHandle, useMemo, useRef } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useWindowSize } from '@/platform/windowSize';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { getFontScale } from '@/shared/ui/theme/fontScale';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

export interface RowListHandle {
  /** The first row that is still in sight. */
  firstVisible(): string | undefined;
}

interface RowSection {
  readonly title: string;
  readonly ids: readonly string[];
}

export interface RowListProps {
  readonly ref?: Ref<RowListHandle>;
  readonly sections: readonly RowSection[];
  /** Without enlarged text. */
  readonly rowHeight: number;
  /** The row at the top when the list opens. */
  readonly initialId?: string;
  readonly paddingTop: number;
  readonly renderRow: (id: string) => ReactElement | null;
}

interface Entry {
  readonly key: string;
  readonly title?: string;
  readonly id?: string;
  readonly top: number;
  readonly height: number;
}

export function RowList({ ref, sections, rowHeight, initialId, paddingTop, renderRow }: RowListProps) {
  const { spacing } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const { height: windowHeight } = useWindowSize();
  const offset = useRef(0);
  const scale = Math.max(1, getFontScale());
  const [headingHeight, height] = [(spacing.xxl + spacing.xl) * scale, rowHeight * scale];

  const entries = useMemo(() => {
    let top = 0;
    const add = (entry: Omit<Entry, 'top'>): Entry => {
      const placed = { ...entry, top };
      top += entry.height;
      return placed;
    };
    return sections.flatMap(({ title, ids }) => [
      add({ key: title, title, height: headingHeight }),
      ...ids.map((id) => add({ key: id, id, height })),
    ]);
  }, [sections, headingHeight, height]);

  useImperativeHandle(
    ref,
    () => ({
      firstVisible: () => {
        const rows = entries.filter(({ id }) => id);
        const first = rows.find((entry) => entry.top + entry.height > offset.current + 1) ?? rows.at(-1);
        return first?.id;
      },
    }),
    [entries],
  );

  const first = entries.findIndex(({ id }) => id !== undefined && id === initialId);
  // With its heading, where it is the first below one.
  const wanted = entries[first - 1]?.title ? first - 1 : first;
  const end = entries.reduce((sum, entry) => sum + entry.height, 0);
  // What is drawn first has to fill the screen: the rows above it come a moment later.
  const tooLate = entries.findIndex(({ top }) => end - top < windowHeight - paddingTop);
  const start = Math.min(wanted, tooLate - 1);
  const list = useRef<FlatList>(null);
  const isOpen = useRef(false);
  const open = (): void => {
    if (!isOpen.current && wanted > start) list.current?.scrollToEnd({ animated: false });
    isOpen.current = true;
  };
  return (
    <FlatList
      ref={list}
      data={entries}
      keyExtractor={({ key }) => key}
      getItemLayout={(_, index) => {
        const { top = 0, height: length = 0 } = entries[index] ?? {};
        // Without the room above the rows: one that the list opens at stands below the header then.
        return { index, offset: top, length };
      }}
      initialScrollIndex={start > 0 ? start : undefined}
      onContentSizeChange={open}
      initialNumToRender={10}
      windowSize={7}
      scrollEventThrottle={16}
      onScroll={({ nativeEvent }) => {
        offset.current = nativeEvent.contentOffset.y;
      }}
      showsVerticalScrollIndicator={false}
      contentContainerStyle={{ paddingTop, paddingBottom: bottom + spacing.lg, paddingHorizontal: spacing.xl }}
      renderItem={({ item: { title, id, height: itemHeight } }) =>
        title ? (
          <View style={[styles.heading, { height: itemHeight, paddingBottom: spacing.sm }]}>
            <OrvikText size="caption1" weight="bold" color="secondary" accessibilityRole="header" numberOfLines={1}>
              {title}
            </OrvikText>
          </View>
        ) : (
          <View style={{ height: itemHeight }}>{id ? renderRow(id) : null}</View>
        )
      }
    />
  );
}

const styles = StyleSheet.create({ heading: { justifyContent: 'flex-end' } });
