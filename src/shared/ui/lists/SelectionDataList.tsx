/**
 * The one list to choose something from, with a search above it, or below it where the thumb is: that one stands on
 * the keyboard while it is open.
 */

import type { ComponentType, ReactElement, Ref } from 'react';
import { FlatList, type FlatListProps, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useChoiceKeys } from '@/platform/arrowKeys';
import { Divider } from '@/shared/ui/controls/Divider';
import { useKeyboard } from '@/shared/ui/motion/useKeyboard';
import { AnnouncedText } from '@/shared/ui/primitives/Announced';
import { OrvikIcon, type OrvikIconProps } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { SCROLLVIEW_PROPS } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { SelectionListRow, SelectionListRowMeta } from './selectionRows';

/** A screen of rows at once: what is below comes while people look. */
const FIRST_ROWS = 16;

interface SelectionSearch {
  readonly input: ReactElement;
  readonly placement?: 'top' | 'bottom';
  readonly keyboardOffset?: {
    readonly enabled?: boolean;
    readonly offset?: number;
    readonly animationDuration?: number;
  };
}

interface SelectionDataListProps<Item> {
  readonly data: ReadonlyArray<SelectionListRow<Item>>;
  readonly renderItem: (item: Item, meta: SelectionListRowMeta) => ReactElement;
  readonly renderHeader?: (title: string, id: string) => ReactElement;
  readonly search?: SelectionSearch | null;
  readonly emptyComponent?: ReactElement;
  /** Between the choices of a section; null for none. */
  readonly itemSeparator?: ReactElement | null;
  readonly listProps?: Partial<FlatListProps<SelectionListRow<Item>>>;
  /** In a sheet that people drag by its content, the sheet's own. */
  readonly list?: ComponentType<FlatListProps<SelectionListRow<Item>>>;
}

const isWithin = <Item,>(row?: SelectionListRow<Item>): boolean => row?.type === 'item' && !row.isSectionEnd;

export function SelectionDataList<Item>({
  data,
  renderItem,
  renderHeader = (title) => <SectionTitle title={title} />,
  search,
  emptyComponent,
  itemSeparator = <RowDivider />,
  listProps,
  list: List = FlatList,
}: SelectionDataListProps<Item>) {
  const { colors, spacing } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const keys: Ref<View> = useChoiceKeys();
  const isSearchBelow = search?.placement === 'bottom';
  const { enabled = true, ...movement } = search?.keyboardOffset ?? {};
  const { offsetStyle, heightStyle } = useKeyboard({
    enabled: isSearchBelow && enabled,
    bottomInset: bottom,
    ...movement,
  });
  return (
    <>
      {isSearchBelow ? null : search?.input}
      <View ref={keys} style={styles.fill}>
        <List
          {...SCROLLVIEW_PROPS}
          data={data}
          keyExtractor={({ type, id }) => `${type}-${id}`}
          renderItem={({ item: row }) =>
            row.type === 'header' ? renderHeader(row.title, row.id) : renderItem(row.data, row)
          }
          initialNumToRender={FIRST_ROWS}
          showsVerticalScrollIndicator={false}
          ItemSeparatorComponent={({ leadingItem }) => (isWithin(leadingItem) ? itemSeparator : null)}
          ListEmptyComponent={emptyComponent}
          ListFooterComponent={isSearchBelow ? <Animated.View style={heightStyle} /> : null}
          {...listProps}
          style={[styles.fill, listProps?.style]}
          contentContainerStyle={[styles.content, listProps?.contentContainerStyle]}
        />
      </View>
      {isSearchBelow ? (
        <Animated.View
          style={[
            { paddingTop: spacing.sm, paddingBottom: bottom + spacing.md },
            { backgroundColor: colors.background.primary },
            offsetStyle,
          ]}
        >
          {search.input}
        </Animated.View>
      ) : null}
    </>
  );
}

function SectionTitle({ title }: { readonly title: string }) {
  const { spacing } = useTheme();
  return (
    <OrvikText
      size="caption2"
      color="secondary"
      accessibilityRole="header"
      style={{ marginHorizontal: spacing.xl, marginBottom: spacing.sm }}
    >
      {title}
    </OrvikText>
  );
}

/** Lies on the section's card. */
function RowDivider() {
  const { colors, spacing } = useTheme();
  return (
    <View style={{ marginHorizontal: spacing.xl, backgroundColor: colors.background.grouped }}>
      <Divider color="secondary" style={{ marginHorizontal: spacing.md }} />
    </View>
  );
}

interface EmptySelectionProps {
  readonly text: string;
  readonly icon?: OrvikIconProps;
}

/** In place of the choices: why there are none. */
export function EmptySelection({ text, icon }: EmptySelectionProps) {
  const { spacing, size } = useTheme();
  return (
    <View style={[styles.empty, { gap: spacing.md, padding: spacing.xxl }]}>
      <OrvikIcon name="search" size={size.m64} color="tertiary" accessible={false} aria-hidden {...icon} />
      <AnnouncedText color="secondary" style={styles.centred}>
        {text}
      </AnnouncedText>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { flexGrow: 1 },
  empty: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  centred: { textAlign: 'center' },
});
