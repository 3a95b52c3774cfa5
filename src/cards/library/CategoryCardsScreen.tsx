/** All cards of a category, the most popular first, and a search among them. */
import type { NativeStackScreenProps } from '@react-navigation/native-stack';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { type FlatList, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { preloadCardImages } from '@/cards/face/preloading';
import { EmptyPanel } from '@/cards/presentation/EmptyPanel';
import { type CardMasterThumbnail, useCatalogue } from '@/cards/search/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useCurrentPerson } from '@/data/hooks/persons';
import { CUSTOM_CARD } from '@/data/records/cards/cardMaster';
import { clock } from '@/platform/clock';
import { useRegions } from '@/settings/installation/hooks/useRegions';
import { Header } from '@/shared/ui/headers/Header';
import { useScrollBehavior } from '@/shared/ui/scrolling/useScrollBehavior';
import { AnimatedSearchBar, SEARCH_BAR_HEIGHT } from '@/shared/ui/search/AnimatedSearchBar';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { readDiscoverCategories } from './data/useDiscoverCategories';
import { useScrollEnabled } from './data/useIsMorphing';
import { getCategoryCards } from './ranking/categoryCards';
import type { LibraryRoutes } from './routes';
import { useCardSelection } from './selection/useCardSelection';
import { CardMasterList } from './views/CardMasterList';
import { SearchResults } from './views/SearchResults';

/** Pictures that are there before somebody scrolls. */
const PRELOADED = 40;
const NO_TAGS: readonly string[] = [];

export function CategoryCardsScreen({ route, navigation }: NativeStackScreenProps<LibraryRoutes, 'CategoryCards'>) {
  const { categoryKey, categoryTitle } = route.params;
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const catalogue = useCatalogue();
  const regions = useRegions();
  const { select } = useCardSelection(useCurrentPerson()?.id);
  const scrollEnabled = useScrollEnabled();
  const { scrollHandler, scrollY } = useScrollBehavior();
  const [query, setQuery] = useState('');
  const list = useRef<FlatList<CardMasterThumbnail>>(null);

  const tags = useMemo(
    () => readDiscoverCategories().find(({ key }) => key === categoryKey)?.tags ?? NO_TAGS,
    [categoryKey],
  );
  const cards = useMemo(
    () => catalogue && getCategoryCards(catalogue, { tags }, regions, undefined, Number.POSITIVE_INFINITY).results,
    [catalogue, tags, regions],
  );
  useEffect(() => {
    const first = cards?.slice(0, PRELOADED) ?? [];
    return clock.whenIdle(() =>
      preloadCardImages(
        first.map(({ thumbnailUrl, frontImageUrl }) => thumbnailUrl ?? frontImageUrl),
        'normal',
      ),
    );
  }, [cards]);

  const search = (text: string) => {
    if (!text) list.current?.scrollToOffset({ offset: 0, animated: true });
    setQuery(text);
  };
  const selectCard = useCallback((masterId: string) => void select(masterId, 'category'), [select]);
  const insets = { topInset: SEARCH_BAR_HEIGHT, bottomInset: bottom + spacing.xl };
  const shared = { onCardPress: selectCard, onScroll: scrollHandler, scrollEnabled, ...insets };
  return (
    <View style={[styles.screen, { backgroundColor: colors.background.primary }]}>
      <Header kind="deeper" title={categoryTitle} />
      <View style={styles.screen}>
        <AnimatedSearchBar
          value={query}
          onChangeText={search}
          placeholder={t('card.searchPlaceholder')}
          animatedScrollY={scrollY}
        />
        {cards?.length === 0 ? (
          <EmptyPanel
            icon={{ name: 'folder-open', type: 'material' }}
            title={t('card.categoryEmpty.title')}
            message={t('card.categoryEmpty.subtitle')}
            {...insets}
          />
        ) : (
          <CardMasterList ref={list} cards={cards ?? []} {...shared} />
        )}
        <SearchResults
          query={query}
          categoryTags={tags}
          onAddCustomCard={() =>
            navigation.navigate('CardAddScreen', { masterId: CUSTOM_CARD, fromScreen: 'CardLibrary' })
          }
          {...shared}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1 } });
