/** Where people find their next card: by looking around, or by a word. */
import type { BottomTabNavigationProp } from '@react-navigation/bottom-tabs';
import type { ParamListBase } from '@react-navigation/native';
import { useCallback, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { useSwipeBack } from '@/cards/detail/useSwipeBack';
import { preloadCardImages } from '@/cards/face/preloading';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useDiscoverMessages } from '@/data/hooks/discover';
import { useCurrentPerson } from '@/data/hooks/persons';
import { CUSTOM_CARD } from '@/data/records/cards/cardMaster';
import { hiddenScreens } from '@/platform/stackTransitions';
import { unreachable } from '@/shared/ui/primitives/unreachable';
import { AnimatedSearchBar, SEARCH_BAR_HEIGHT } from '@/shared/ui/search/AnimatedSearchBar';
import { useTabBar } from '@/shared/ui/tabBar/useTabBar';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { DURATION_FAST } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { isCustomCardOffered } from './data/useDiscoverCategories';
import { useLibraryCards } from './data/useLibraryCards';
import { useShopper } from './data/useShopper';
import { useTabShown } from './data/useTabShown';
import { useTileLanding } from './data/useTileLanding';
import type { LibraryScreenProps } from './routes';
import { useCardSelection } from './selection/useCardSelection';
import { useInteractionGate } from './selection/useInteractionGate';
import { BrowseView } from './views/BrowseView';
import { LibraryHeader } from './views/LibraryHeader';
import { LibrarySkeleton } from './views/LibrarySkeleton';
import { SearchResults } from './views/SearchResults';

const SKELETON_FADE_MS = 80;
/** Pictures that are seen first. */
const WARMED_UP = 4;

type Props = LibraryScreenProps<'CardLibrary'>;

export function CardLibraryScreen({ route, navigation }: Props) {
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  // A page has a way back, which the tab bar would only cover things for.
  const isWithoutTab = useDiscoverMessages();
  const isPage = route.params?.presentation === 'default' || isWithoutTab;
  const isActive = useTabShown();
  const personId = useCurrentPerson()?.id;
  const shopper = useShopper(personId, isActive);
  const cards = useLibraryCards(shopper, isActive);
  const gate = useInteractionGate();
  const { select } = useCardSelection(personId, gate);
  useTileLanding();
  const [query, setQuery] = useSearchWords({ route, navigation }, isActive);
  const isSearching = query.trim() !== '';

  useEffect(() => {
    globalEventEmitter.emit(Events.CARDLIBRARY_OPENED, { trigger: 'discover_tab' }, 'CardLibraryScreen');
  }, []);
  useEffect(() => {
    const first = cards?.featured.slice(0, WARMED_UP) ?? [];
    preloadCardImages(
      first.map(({ frontImageUrl }) => frontImageUrl),
      'high',
    );
  }, [cards]);
  // A tile that was tapped before must not keep what is found now from being opened.
  const { tryBegin, release } = gate;
  useEffect(() => {
    if (query) release();
  }, [query, release]);
  // The form of a card that is in the wallet now would come up again at the next visit.
  useEventSubscription(Events.CARD_ADD_COMPLETED, () => navigation.popToTop());

  const addCustomCard = useCallback(() => {
    if (tryBegin()) navigation.navigate('CardAddScreen', { masterId: CUSTOM_CARD, fromScreen: 'CardLibrary' });
  }, [tryBegin, navigation]);
  const leave = useCallback(() => navigation.navigate('Wallet'), [navigation]);
  const swipeBack = useSwipeBack(isPage, leave);
  const { scrollHandler, scrollY, bottomPadding } = useTabBar({ enabled: !isPage });
  const insets = { topInset: SEARCH_BAR_HEIGHT + spacing.md, bottomInset: bottomPadding + spacing.xl };

  return (
    <GestureDetector gesture={swipeBack}>
      <View style={[styles.screen, { backgroundColor: colors.background.primary }]}>
        <LibraryHeader onBack={isPage ? leave : undefined} />
        <View style={styles.body}>
          <AnimatedSearchBar
            value={query}
            onChangeText={setQuery}
            placeholder={t('card.searchPlaceholder')}
            animatedScrollY={scrollY}
          />
          {cards && (
            <View {...unreachable(isSearching)} style={[styles.body, isSearching && hiddenScreens.hidden]}>
              <BrowseView
                {...{ cards, gate, select }}
                categories={shopper.categories}
                onAddCustomCard={isCustomCardOffered() ? addCustomCard : undefined}
                onScroll={scrollHandler}
                {...insets}
              />
            </View>
          )}
          {!cards && (
            <Animated.View
              entering={FadeIn.delay(DURATION_FAST)}
              exiting={FadeOut.duration(SKELETON_FADE_MS)}
              style={FIXED_POSITION}
            >
              <LibrarySkeleton paddingTop={insets.topInset} />
            </Animated.View>
          )}
          {isActive && (
            <SearchResults
              query={query}
              onCardPress={(masterId) => void select(masterId, 'search')}
              onAddCustomCard={gate.isLocked ? undefined : addCustomCard}
              onScroll={scrollHandler}
              {...insets}
            />
          )}
        </View>
      </View>
    </GestureDetector>
  );
}

/** What is searched for: asked for by whoever opened the screen, then typed, and forgotten when the tab is left. */
function useSearchWords({ route: { params }, navigation }: Props, isActive: boolean) {
  const [query, setQuery] = useState('');
  // Each arrival counts, also with the word that was searched for last.
  useEffect(() => setQuery(params?.searchTerm ?? ''), [params]);
  useEffect(() => {
    if (!isActive) setQuery('');
  }, [isActive]);
  useEffect(() => {
    const showTab = () => navigation.setParams({ presentation: 'tab', searchTerm: undefined });
    const tab = navigation.getParent<BottomTabNavigationProp<ParamListBase>>();
    return tab?.addListener('tabPress', showTab);
  }, [navigation]);
  return [query, setQuery] as const;
}

const styles = StyleSheet.create({ screen: { flex: 1 }, body: { flex: 1 } });
