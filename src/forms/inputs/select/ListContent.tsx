/** A list to choose one thing from, in a sheet over the whole height, with a search below or above it. */
import { type ComponentProps, memo, useEffect, useMemo, useState } from 'react';
import { SectionList, StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { PlainObject } from '@/core/util/objects';
import type { SelectConfig } from '@/forms/inputs/kit/inputConfigs';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { useChoiceKeys } from '@/platform/arrowKeys';
import { Divider } from '@/shared/ui/controls/Divider';
import { Header } from '@/shared/ui/headers/Header';
import { SearchInputHeaderContent } from '@/shared/ui/headers/SearchInputHeaderContent';
import type { GivenToContent } from '@/shared/ui/modals/types';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { BOTTOM_INSET_FALLBACK, getBottomInsetPadding, SCROLLVIEW_PROPS } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { groupItems, searchItems, valueField } from './listItems';
import { SelectionRow } from './SelectionRow';

/** A screen of rows at once: what is below comes while people look. */
const FIRST_ROWS = 16;

interface ListContentProps extends Omit<GivenToContent, 'visible'> {
  readonly config: SelectConfig;
  readonly value: unknown;
  readonly onSelect: (item: PlainObject) => void;
}

export function ListContent({ config, value, onSelect, onClose, setFooter, safeAreaBottomInset }: ListContentProps) {
  const { t } = useTranslation();
  const translateLabel = useLabelTranslator();
  const { colors, spacing, size } = useTheme();
  const [query, setQuery] = useState('');
  const sections = useMemo(() => groupItems(searchItems(config, query), config.grouping), [config, query]);
  const isSearchBelow = config.searchPlacement !== 'top';
  const list = useChoiceKeys();
  const paddingBottom = getBottomInsetPadding(safeAreaBottomInset, spacing[BOTTOM_INSET_FALLBACK]);

  useEffect(() => {
    if (!isSearchBelow) return;
    setFooter(<FooterSearch onChange={setQuery} paddingBottom={paddingBottom} />);
    return () => setFooter(null);
  }, [isSearchBelow, setFooter, paddingBottom]);

  const choose = (item: PlainObject) => {
    onSelect(item);
    onClose();
  };
  const emptyMessage = config.data?.length
    ? translateLabel(config.noMatchMessage) || t('common.noMatch')
    : translateLabel(config.emptyDataMessage) || t('search.noResults');

  return (
    <View style={[styles.fill, { backgroundColor: colors.background.primary }]}>
      <Header
        variant="bottomSheet"
        title={translateLabel(config.modalTitle) || t('form.select')}
        leftButton={null}
        rightButton={{ icon: { name: 'close', type: 'material' }, onPress: onClose }}
      />
      {isSearchBelow ? null : <Search query={query} onChange={setQuery} />}
      <View ref={list} style={styles.fill}>
        <SectionList
          {...SCROLLVIEW_PROPS}
          sections={sections}
          keyExtractor={(item, index) => `${item[valueField(config)]}-${index}`}
          initialNumToRender={FIRST_ROWS}
          stickySectionHeadersEnabled={false}
          showsVerticalScrollIndicator={false}
          renderSectionHeader={({ section }) =>
            section.title ? (
              <OrvikText
                size="caption2"
                color="secondary"
                accessibilityRole="header"
                style={{ marginHorizontal: spacing.xl, marginBottom: spacing.sm }}
              >
                {translateLabel(section.title)}
              </OrvikText>
            ) : null
          }
          renderItem={({ item, index, section }) => (
            <SelectionRow
              item={item}
              config={config}
              isSelected={item[valueField(config)] === value}
              isFirst={index === 0}
              isLast={index === section.data.length - 1}
              onSelect={choose}
            />
          )}
          ItemSeparatorComponent={RowDivider}
          SectionSeparatorComponent={null}
          renderSectionFooter={() => <View style={{ height: spacing.xl }} />}
          ListEmptyComponent={
            <View style={[styles.empty, { gap: spacing.md, padding: spacing.xxl }]}>
              <OrvikIcon name="search" size={size.m64} color="tertiary" accessible={false} aria-hidden />
              <OrvikText color="secondary" aria-live="polite" style={styles.centred}>
                {emptyMessage}
              </OrvikText>
            </View>
          }
          style={styles.fill}
          contentContainerStyle={[
            styles.content,
            {
              paddingTop: spacing.sm,
              paddingBottom: paddingBottom + (isSearchBelow ? size.minHeight + spacing.xl : 0),
            },
          ]}
        />
      </View>
    </View>
  );
}

function RowDivider() {
  const { spacing } = useTheme();
  return <Divider color="secondary" style={{ marginHorizontal: spacing.lg + spacing.md }} />;
}

interface SearchProps {
  readonly query: string;
  readonly onChange: (query: string) => void;
  readonly style?: ComponentProps<typeof View>['style'];
}

function Search({ query, onChange, style }: SearchProps) {
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  const room = { paddingHorizontal: spacing.lg, paddingVertical: spacing.sm };
  return (
    <View style={[room, { backgroundColor: colors.background.primary }, style]}>
      <SearchInputHeaderContent searchValue={query} onSearchChange={onChange} placeholder={t('dialCode.searchHint')} />
    </View>
  );
}

/** Holds its text itself: the sheet would otherwise get a new footer with every key. */
const FooterSearch = memo(function FooterSearch({
  onChange,
  paddingBottom,
}: Pick<SearchProps, 'onChange'> & { readonly paddingBottom: number }) {
  const [query, setQuery] = useState('');
  const change = (next: string) => {
    setQuery(next);
    onChange(next);
  };
  return <Search query={query} onChange={change} style={{ paddingBottom }} />;
});

const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { flexGrow: 1 },
  empty: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  centred: { textAlign: 'center' },
});
