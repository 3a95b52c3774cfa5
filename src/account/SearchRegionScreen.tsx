/** Finds another country for Discover. */
import { useNavigation, useRoute } from '@react-navigation/native';
import { useMemo, useState } from 'react';
import { SectionList, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { getAllCountries, getCountryName, getFlagEmoji, searchCountries } from '@/core/countries/countries';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getLanguage } from '@/core/locale/locale';
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { useChoiceKeys } from '@/platform/arrowKeys';
import { Divider } from '@/shared/ui/controls/Divider';
import { ListItem } from '@/shared/ui/controls/ListItem';
import { Header } from '@/shared/ui/headers/Header';
import { SearchInputHeaderContent } from '@/shared/ui/headers/SearchInputHeaderContent';
import { useKeyboard } from '@/shared/ui/motion/useKeyboard';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { SCROLLVIEW_PROPS } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

const { common } = BASE_SETTINGS.App.region;

interface SearchRegionParams {
  readonly excludeRegions?: readonly string[];
  readonly onSelect?: (code: string) => unknown;
}

interface Section {
  readonly title?: 'regions.preferred';
  readonly data: readonly string[];
}

/** Those nearby come first. */
function findRegions(query: string, excluded: readonly string[]): readonly Section[] {
  const isFree = (code: string) => !excluded.includes(code);
  const isCommon = (code: string) => common.includes(code);
  if (query.trim()) {
    const found = searchCountries(query.trim(), getLanguage()).filter(isFree);
    const sorted = [...found.filter(isCommon), ...found.filter((code) => !isCommon(code))];
    return sorted.length > 0 ? [{ data: sorted }] : [];
  }
  const all = getAllCountries(getLanguage()).map(({ code }) => code);
  const sections: readonly Section[] = [
    { title: 'regions.preferred', data: common.filter(isFree) },
    { data: all.filter((code) => isFree(code) && !isCommon(code)) },
  ];
  return sections.filter(({ data }) => data.length > 0);
}

export function SearchRegionScreen() {
  const { excludeRegions = [], onSelect }: SearchRegionParams = useRoute().params ?? {};
  const navigation = useNavigation();
  const { t } = useTranslation();
  const { colors, spacing, size, borderRadius } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const { offsetStyle } = useKeyboard({ bottomInset: bottom });
  const [query, setQuery] = useState('');
  const sections = useMemo(() => findRegions(query, excludeRegions), [query, excludeRegions]);
  const keys = useChoiceKeys();
  useScreenBackHandler();

  const choose = (code: string) => {
    onSelect?.(code);
    if (navigation.canGoBack()) navigation.goBack();
  };
  const corner = borderRadius.xl;
  return (
    <View style={[styles.fill, { backgroundColor: colors.background.primary }]}>
      <Header
        variant="pageSheet"
        largeTitle
        title={t('regions.add')}
        leftButton={null}
        rightButton={{ icon: { name: 'close', type: 'material' } }}
      />
      <View ref={keys} style={styles.fill}>
        <SectionList
          {...SCROLLVIEW_PROPS}
          sections={sections}
          keyExtractor={(code) => code}
          initialNumToRender={16}
          stickySectionHeadersEnabled={false}
          renderSectionHeader={({ section: { title } }) =>
            title ? (
              <OrvikText
                size="caption2"
                color="secondary"
                accessibilityRole="header"
                style={{ marginHorizontal: spacing.md, marginBottom: spacing.sm }}
              >
                {t(title)}
              </OrvikText>
            ) : null
          }
          renderItem={({ item: code, index, section: { data } }) => (
            <ListItem
              emoji={getFlagEmoji(code)}
              title={getCountryName(code, getLanguage()) ?? ''}
              chevronIcon={null}
              onPress={() => choose(code)}
              containerStyle={[
                { backgroundColor: colors.background.grouped },
                index === 0 && { borderTopLeftRadius: corner, borderTopRightRadius: corner },
                index === data.length - 1 && { borderBottomLeftRadius: corner, borderBottomRightRadius: corner },
              ]}
            />
          )}
          ItemSeparatorComponent={RowDivider}
          SectionSeparatorComponent={null}
          renderSectionFooter={() => <View style={{ height: spacing.xl }} />}
          ListEmptyComponent={
            <View style={[styles.empty, { gap: spacing.md, padding: spacing.xxl }]}>
              <OrvikIcon name="search" size={size.m64} color="tertiary" aria-hidden />
              <OrvikText color="secondary" aria-live="polite">
                {t('common.noMatch')}
              </OrvikText>
            </View>
          }
          contentContainerStyle={{ paddingHorizontal: spacing.xl, paddingTop: spacing.lg }}
        />
      </View>
      <Animated.View
        style={[
          { paddingHorizontal: spacing.xl, paddingTop: spacing.sm, paddingBottom: bottom + spacing.md },
          { backgroundColor: colors.background.primary },
          offsetStyle,
        ]}
      >
        <SearchInputHeaderContent
          searchValue={query}
          onSearchChange={setQuery}
          placeholder={t('regions.searchHint')}
          autoFocus
        />
      </Animated.View>
    </View>
  );
}

function RowDivider() {
  const { colors, spacing } = useTheme();
  return (
    <View style={{ backgroundColor: colors.background.grouped }}>
      <Divider color="secondary" style={{ marginHorizontal: spacing.lg }} />
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 }, empty: { alignItems: 'center' } });
