/** Things of one size in rows that are evenly spread, or that scroll sideways where the room is short. */
import { Fragment, type ReactNode } from 'react';
import { ScrollView, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { WIDGET_LAYOUT, type WidgetGridLayout } from './layout';

interface AdaptiveWidgetGridProps<Item> {
  readonly items: readonly Item[];
  readonly layout: Pick<WidgetGridLayout, 'columns' | 'widgetWidth' | 'columnGap' | 'needsScroll'>;
  readonly keyOf: (item: Item, index: number) => string;
  readonly renderItem: (item: Item, size: number, index: number) => ReactNode;
  readonly style?: StyleProp<ViewStyle>;
}

export function AdaptiveWidgetGrid<Item>({ items, layout, keyOf, renderItem, style }: AdaptiveWidgetGridProps<Item>) {
  const { columns, widgetWidth, columnGap, needsScroll } = layout;
  const width = columns * widgetWidth + (columns - 1) * columnGap + 2 * WIDGET_LAYOUT.PADDING;
  // A name is nearer to its own circle than to the one below it.
  const rowGap = WIDGET_LAYOUT.ROW_GAP + (widgetWidth * (1 - WIDGET_LAYOUT.CIRCLE)) / 2;
  const rows = (
    <View style={[styles.rows, { width, columnGap, rowGap }, !needsScroll && styles.centred, !needsScroll && style]}>
      {items.map((item, index) => (
        <Fragment key={keyOf(item, index)}>{renderItem(item, widgetWidth, index)}</Fragment>
      ))}
    </View>
  );
  if (!needsScroll) return rows;
  return (
    <ScrollView horizontal showsHorizontalScrollIndicator={false} style={style}>
      {rows}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  rows: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', padding: WIDGET_LAYOUT.PADDING },
  centred: { alignSelf: 'center' },
});
