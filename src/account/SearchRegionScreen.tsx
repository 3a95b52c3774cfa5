/** Finds another country for Discover. */
import { useNavigation, useRoute } from '@react-navigation/native';
import { useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { getAllCountries, getCountryName, getFlagEmoji, searchCountries } from '@/core/countries/countries';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getLanguage } from '@/core/locale/locale';
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { Header } from '@/shared/ui/headers/Header';
import { EmptySelection, SelectionDataList } from '@/shared/ui/lists/SelectionDataList';
import { SelectionListItem } from '@/shared/ui/lists/SelectionListItem';
import { buildSectionedListData } from '@/shared/ui/lists/selectionRows';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { SearchBar } from '@/shared/ui/search/SearchBar';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

const { common } = BASE_SETTINGS.App.region;

interface SearchRegionParams {
  readonly excludeRegions?: readonly string[];
  readonly onSelect?: (code: string) => unknown;
}

/** Those nearby come first. */
function findRegions(query: string, excluded: readonly string[], preferredTitle: string) {
  const isFree = (code: string) => !excluded.includes(code);
  const isCommon = (code: string) => common.includes(code);
  if (query.trim()) {
    const found = searchCountries(query.trim(), getLanguage()).filter(isFree);
    const data = [...found.filter(isCommon), ...found.filter((code) => !isCommon(code))];
    return buildSectionedListData([{ key: 'found', data }]);
  }
  const all = getAllCountries(getLanguage()).map(({ code }) => code);
  return buildSectionedListData([
    { key: 'common', title: preferredTitle, data: common.filter(isFree) },
    { key: 'other', data: all.filter((code) => isFree(code) && !isCommon(code)) },
  ]);
}

export function SearchRegionScreen() {
  const { excludeRegions = [], onSelect }: SearchRegionParams = useRoute().params ?? {};
  const navigation = useNavigation();
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  const [query, setQuery] = useState('');
  const rows = useMemo(() => findRegions(query, excludeRegions, t('regions.preferred')), [query, excludeRegions, t]);
  useScreenBackHandler();

  const choose = (code: string) => {
    onSelect?.(code);
    if (navigation.canGoBack()) navigation.goBack();
  };
  return (
    <View style={[styles.fill, { backgroundColor: colors.background.primary }]}>
      <Header kind="over" title={t('regions.add')} />
      <SelectionDataList
        data={rows}
        renderItem={(code, meta) => (
          <SelectionListItem
            meta={meta}
            emoji={getFlagEmoji(code)}
            title={getCountryName(code, getLanguage()) ?? ''}
            onPress={() => choose(code)}
          />
        )}
        search={{
          placement: 'bottom',
          input: (
            <View style={{ paddingHorizontal: spacing.xl }}>
              <SearchBar value={query} onChangeText={setQuery} placeholder={t('regions.searchHint')} autoFocus />
            </View>
          ),
        }}
        emptyComponent={<EmptySelection text={t('common.noMatch')} />}
        listProps={{ contentContainerStyle: { paddingVertical: spacing.lg } }}
      />
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
