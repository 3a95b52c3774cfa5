/** A list to choose one thing from, in a sheet over the whole height, with a search below or above it. */
import { memo, useEffect, useMemo, useState } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { PlainObject } from '@/core/util/objects';
import type { SelectConfig } from '@/forms/inputs/kit/inputConfigs';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { Header } from '@/shared/ui/headers/Header';
import { EmptySelection, SelectionDataList } from '@/shared/ui/lists/SelectionDataList';
import { type SelectionItemStyles, SelectionListItem } from '@/shared/ui/lists/SelectionListItem';
import { buildSectionedListData } from '@/shared/ui/lists/selectionRows';
import type { GivenToContent } from '@/shared/ui/modals/types';
import { SearchBar } from '@/shared/ui/search/SearchBar';
import { BOTTOM_INSET_FALLBACK, getBottomInsetPadding } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { iconOf } from './iconOf';
import { fieldText, groupItems, labelField, searchItems, valueField } from './listItems';

/**
 * The same props serve both ways of showing the list. Whether setFooter is given decides the kind
 * of header and whether the search may move into a footer.
 */
export interface ListContentProps extends Pick<GivenToContent, 'onClose'> {
  readonly config: SelectConfig;
  readonly value: unknown;
  /**
   * Gets the whole item; the caller takes the value out of it.
   */
  readonly onSelect: (item: PlainObject) => void;
  readonly listItemStyles?: SelectionItemStyles;
  /** A sheet of the app has a footer, which it keeps above the keyboard; the phone's own page sheet has none. */
  readonly setFooter?: GivenToContent['setFooter'];
  readonly safeAreaBottomInset?: number;
}

/**
 * Owns the search text, from which the rows are derived, while the chosen value stays with the
 * caller. Typing sets the query, the query gives new rows, and a tap on a row hands its item to
 * onSelect and closes the list.
 */
export function ListContent({
  config,
  value,
  onSelect,
  listItemStyles,
  onClose,
  setFooter,
  safeAreaBottomInset = 0,
}: ListContentProps) {
  const { t } = useTranslation();
  const translateLabel = useLabelTranslator();
  const { colors, spacing, size } = useTheme();
  const [query, setQuery] = useState('');
  // The search runs before the grouping, so a section whose items all fail the search disappears
  // together with its title. Everything is worked out again when config is another object, so
  // callers should keep its identity while the list is open.
  const rows = useMemo(() => {
    const sections = groupItems(searchItems(config, query), config.grouping);
    return buildSectionedListData(sections.map((one) => ({ ...one, title: translateLabel(one.title) })));
  }, [config, query, translateLabel]);
  const { searchPlacement = 'bottom', itemMapping } = config;
  // Without a footer to put it in, a search placed at the bottom is drawn by the list itself.
  const isInFooter = setFooter !== undefined && searchPlacement === 'bottom';
  // Used once in either layout for the list's own end, and also below the search when that is in
  // the footer. The list then adds the height of a control and some spacing, so that its last row
  // can be scrolled clear of the footer.
  const paddingBottom = getBottomInsetPadding(safeAreaBottomInset, spacing[BOTTOM_INSET_FALLBACK]);

  // The query is left out of the dependencies on purpose: the footer is set again only when its
  // place or padding changes, not while someone types. The cleanup takes the search out of the
  // sheet when the list goes or the search moves.
  useEffect(() => {
    if (!isInFooter) return;
    setFooter(<FooterSearch onChange={setQuery} paddingBottom={paddingBottom} />);
    return () => setFooter(null);
  }, [isInFooter, setFooter, paddingBottom]);

  // Tells a search without a match from a list that had nothing to begin with. With 5 items and a
  // query that fits none, the first branch speaks; with no data or an empty array, the second. An
  // empty translation falls through to the general text.
  const emptyMessage = config.data?.length
    ? translateLabel(config.noMatchMessage) || t('common.noMatch')
    : translateLabel(config.emptyDataMessage) || t('search.noResults');

  return (
    <View style={[styles.fill, { backgroundColor: colors.background.primary }]}>
      <Header
        kind={setFooter ? 'sheet' : 'over'}
        title={translateLabel(config.modalTitle) || t('form.select')}
        onLeave={onClose}
      />
      <SelectionDataList
        data={rows}
        renderItem={(item, meta) => (
          <SelectionListItem
            meta={meta}
            isSelected={item[valueField(config)] === value}
            title={translateLabel(fieldText(item, labelField(config)))}
            subtitle={fieldText(item, itemMapping?.sublabel)}
            value={fieldText(item, itemMapping?.value)}
            emoji={fieldText(item, itemMapping?.emoji)}
            icon={itemMapping?.icon ? iconOf(item[itemMapping.icon]) : undefined}
            image={fieldText(item, itemMapping?.image)}
            styles={listItemStyles}
            onPress={() => {
              // The choice is told before the closing, so that the field's change comes ahead of
              // its blur.
              onSelect(item);
              onClose();
            }}
          />
        )}
        search={isInFooter ? null : { input: <Search query={query} onChange={setQuery} />, placement: searchPlacement }}
        emptyComponent={<EmptySelection text={emptyMessage} />}
        listProps={{
          contentContainerStyle: {
            paddingTop: spacing.sm,
            paddingBottom: paddingBottom + (isInFooter ? size.minHeight + spacing.xl : 0),
          },
        }}
      />
    </View>
  );
}

interface SearchProps {
  readonly query: string;
  readonly onChange: (query: string) => void;
  readonly style?: ViewProps['style'];
}

/**
 * Keeps no text of its own, so it works with the query of the list as well as with that of the
 * footer. A paddingBottom in style wins over the vertical padding set here, which is how the
 * footer makes room for the bottom inset.
 */
function Search({ query, onChange, style }: SearchProps) {
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  const room = { paddingHorizontal: spacing.xl, paddingVertical: spacing.sm };
  return (
    <View style={[room, { backgroundColor: colors.background.primary }, style]}>
      <SearchBar value={query} onChangeText={onChange} placeholder={t('dialCode.searchHint')} />
    </View>
  );
}

/** Holds its text itself: the sheet would otherwise get a new footer with every key. */
const FooterSearch = memo(function FooterSearch({
  onChange,
  paddingBottom,
}: Pick<SearchProps, 'onChange'> & { readonly paddingBottom: number }) {
  const [query, setQuery] = useState('');
  // Sets the text twice: here for the search bar to show, and in the list for the rows to be
  // filtered. Both start out empty.
  const change = (next: string) => {
    setQuery(next);
    onChange(next);
  };
  return <Search query={query} onChange={change} style={{ paddingBottom }} />;
});

const styles = StyleSheet.create({ fill: { flex: 1 } });
