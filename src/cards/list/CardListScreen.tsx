/** The wallet: the person's cards, the one that is wanted next on top. */
import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { type FlatList, type ListRenderItemInfo, StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, { FadeIn, useAnimatedStyle } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { CARD_UI_THRESHOLDS } from '@/cards/categories/categories';
import { getCardDetailPosition } from '@/cards/face/geometry';
import { releaseMorphSuppression } from '@/cards/morph/chrome';
import { morphInteractionLock } from '@/cards/morph/context';
import { landAtTouch } from '@/cards/morph/steps';
import { useCardSize } from '@/cards/presentation/useCardSize';
import { useCardViewModePersistence } from '@/cards/presentation/useCardViewModePersistence';
import { usePinToTop } from '@/cards/presentation/usePinToTop';
import { Events } from '@/core/events/catalogue';
import { useEventSubscriptions } from '@/core/events/hooks';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getPartyServices, hasPartyServices } from '@/core/services';
import { uiThread } from '@/platform/uiThread';
import { useReattachOnFocusAndResume } from '@/shared/ui/motion/useReattach';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { FloatingSearch } from '@/shared/ui/search/FloatingSearch';
import { tabBarRegistry } from '@/shared/ui/tabBar/tabBarRegistry';
import { useTabBar } from '@/shared/ui/tabBar/useTabBar';
import { getFontScale } from '@/shared/ui/theme/fontScale';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { DURATION_FAST } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { useCardDeletion } from './behaviour/useCardDeletion';
import { useCardListScrollHandler } from './behaviour/useCardListScrollHandler';
import { useRest } from './behaviour/useRest';
import { EmptyState } from './chrome/EmptyState';
import { ListChrome } from './chrome/ListChrome';
import { SkeletonCardList } from './chrome/SkeletonCardList';
import type { CardListItem } from './data/projection';
import { useCardListBootstrap } from './data/useCardListBootstrap';
import { useWalletCards } from './data/useWalletCards';
import type { WalletNavigation } from './routes';
import { BIG_CARD_ROW_PADDING_V, BigCardRow } from './rows/BigCardRow';
import { SmallCardRow } from './rows/SmallCardRow';
import { isScannerOffered } from './scannerOffer';
import { useLanding } from './useLanding';

/** A row of categories, for a finger. */
const CHIP_ROW_HEIGHT = 44;
const LIST_MARGIN = 10;
/** The last card can be scrolled clear of the search. */
const SEARCH_SPACE = 100;

export function CardListScreen() {
  const { t } = useTranslation();
  const theme = useTheme();
  const { colors, spacing, size } = theme;
  const insets = useSafeAreaInsets();
  const window = useWindowDimensions();
  const navigation = useNavigation<WalletNavigation>();
  const isFocused = useIsFocused();
  const reattachTick = useReattachOnFocusAndResume();
  const [viewMode, setViewMode] = useCardViewModePersistence();
  /** Null while nobody searches. */
  const [searchText, setSearchText] = useState<string | null>(null);
  const isSearching = searchText !== null;

  const { deletingCardId, excludedIds, returns, triggerDeletionAnimation, handleDeleteAnimationComplete } =
    useCardDeletion();
  const { cards, badgeOf, query, categories, hasCategories, cardCount, hold, applyPendingCards } = useWalletCards(
    searchText ?? '',
    excludedIds,
  );
  const isLoading = useCardListBootstrap(cardCount) && cardCount === 0;

  const [headerHeight, setHeaderHeight] = useState((insets.top || spacing.md) + size.headerBar);
  const chipRowHeight = hasCategories && !isSearching ? CHIP_ROW_HEIGHT * getFontScale() : 0;
  const topInset = headerHeight + chipRowHeight;

  const list = useRef<FlatList<CardListItem>>(null);
  const { scrollOffset: tabBarOffset, scrollY, bottomPadding } = useTabBar();
  const closeEmptySearch = useCallback(() => setSearchText((text) => text || null), []);
  const onMove = useCallback(() => {
    hold();
    closeEmptySearch();
  }, [hold, closeEmptySearch]);
  const scrollHandler = useCardListScrollHandler({ scrollY, tabBarOffset, onMove, onRest: applyPendingCards });
  const scrollToTop = useCallback(() => list.current?.scrollToOffset({ offset: 0, animated: true }), []);

  const reveal = (cardId: string) => {
    setSearchText(null);
    categories.reveal(cardId, isSearching);
  };
  const showInList = useLanding({
    cards,
    reveal,
    getSight: () => ({ top: topInset, bottom: window.height }),
    scrollToIndex: async (index, isAtTop) => {
      if (isAtTop) list.current?.scrollToIndex({ index, animated: false, viewPosition: 0, viewOffset: topInset });
      else if (index > 1) list.current?.scrollToIndex({ index, animated: false, viewPosition: 0.5 });
      else list.current?.scrollToOffset({ offset: 0, animated: false });
    },
    hold,
    release: applyPendingCards,
  });
  useRest({
    onReturn: () => {
      // A sign-out may have come first.
      if (!hasPartyServices()) return;
      getPartyServices().engageService.triggerDeferredDiscovery();
      releaseMorphSuppression();
      triggerDeletionAnimation();
    },
    onLanded: (cardId, isOut) => {
      applyPendingCards();
      if (!isOut) categories.restore(cardId);
      else if (isSearching) reveal(cardId);
    },
  });

  useEffect(() => {
    tabBarRegistry.setSearchPillActive(isFocused && cardCount >= CARD_UI_THRESHOLDS.SEARCH_ENABLED);
    return () => tabBarRegistry.setSearchPillActive(false);
  }, [isFocused, cardCount]);
  useEffect(() => {
    if (!isSearching || !isFocused) return;
    tabBarRegistry.suppress('search');
    return () => tabBarRegistry.unsuppress('search');
  }, [isSearching, isFocused]);
  useEventSubscriptions([
    { event: Events.UI_TABBAR_OPEN_SEARCH, handler: () => setSearchText((text) => text ?? '') },
    { event: Events.UI_CARD_LIST_HIDE_SEARCH, handler: closeEmptySearch },
  ]);

  const pin = usePinToTop((_cardId, isPinned) => {
    if (isPinned) scrollToTop();
  });
  const open = useCallback(
    ({ id: cardId }: CardListItem, { useMorph }: { readonly useMorph: boolean } = { useMorph: false }) => {
      if (!useMorph && isSearching) void showInList(cardId);
      const options = { animation: 'none', ...(useMorph && { gestureEnabled: false }) } as const;
      navigation.navigate('CardDetail', { cardId, morphOnBack: useMorph, options });
    },
    [isSearching, navigation, showInList],
  );

  const slot = useCardSize();
  const detailPosition = useMemo(() => getCardDetailPosition(insets.top, theme), [insets.top, theme]);
  const getChromeBounds = useCallback(
    () => ({
      headerBottom: topInset,
      tabBarTop: window.height - bottomPadding,
      tabBarHiddenByScroll: tabBarOffset.value > 0,
    }),
    [topInset, window.height, bottomPadding, tabBarOffset],
  );
  const renderItem = useCallback(
    ({ item }: ListRenderItemInfo<CardListItem>) => {
      const row = {
        item,
        badge: badgeOf(item.id),
        onLongPress: pin,
        isDeleting: item.id === deletingCardId,
        returns,
        onDeleteAnimationComplete: handleDeleteAnimationComplete,
      };
      if (viewMode === 'small') return <SmallCardRow {...row} onPress={open} />;
      return <BigCardRow {...row} onPress={open} {...{ slot, detailPosition, getChromeBounds }} />;
    },
    [
      badgeOf,
      pin,
      deletingCardId,
      returns,
      handleDeleteAnimationComplete,
      viewMode,
      open,
      slot,
      detailPosition,
      getChromeBounds,
    ],
  );
  const getRowLayout = (_cards: unknown, index: number) => {
    const length = slot.height + 2 * BIG_CARD_ROW_PADDING_V;
    return { length, offset: topInset + LIST_MARGIN + index * length, index };
  };
  const shield = useAnimatedStyle(() => ({ display: morphInteractionLock.value ? 'flex' : 'none' }));
  const addCard = () => navigation.navigate('Library');
  const isEmpty = cards.length === 0 && !isLoading;

  return (
    <View
      style={[styles.screen, { backgroundColor: colors.background.primary }]}
      onStartShouldSetResponderCapture={letCardLand}
    >
      <Animated.FlatList
        key={viewMode}
        ref={list}
        data={cards}
        keyExtractor={({ id }) => id}
        renderItem={renderItem}
        onScroll={scrollHandler}
        scrollEventThrottle={16}
        getItemLayout={viewMode === 'big' ? getRowLayout : undefined}
        onScrollToIndexFailed={({ index, averageItemLength }) =>
          list.current?.scrollToOffset({ offset: index * averageItemLength, animated: false })
        }
        initialNumToRender={6}
        maxToRenderPerBatch={1}
        updateCellsBatchingPeriod={16}
        windowSize={5}
        showsVerticalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={{
          paddingTop: topInset + LIST_MARGIN,
          paddingBottom: isSearching ? SEARCH_SPACE : bottomPadding + insets.bottom + LIST_MARGIN,
        }}
        ListFooterComponent={
          cards.length > CARD_UI_THRESHOLDS.SEARCH_ENABLED ? (
            <OrvikText size="body2" color="secondary" style={[styles.count, { marginTop: spacing.xxl }]}>
              {t('card.list.count', { count: cards.length })}
            </OrvikText>
          ) : null
        }
      />
      {isLoading && (
        <Animated.View entering={FadeIn.delay(DURATION_FAST)} pointerEvents="none" style={FIXED_POSITION}>
          <SkeletonCardList paddingTop={topInset + LIST_MARGIN} viewMode={viewMode} />
        </Animated.View>
      )}
      {isEmpty && (
        <View style={FIXED_POSITION}>
          <EmptyState
            searchTerm={query || undefined}
            onActionPress={addCard}
            topInset={topInset}
            bottomInset={isSearching ? SEARCH_SPACE : bottomPadding}
          />
        </View>
      )}
      <ListChrome
        viewMode={viewMode}
        onViewModeToggle={
          cardCount >= CARD_UI_THRESHOLDS.VIEW_TOGGLE_ENABLED
            ? () => setViewMode(viewMode === 'big' ? 'small' : 'big')
            : undefined
        }
        onAddCardPress={addCard}
        onScannerPress={isScannerOffered() ? () => getPartyServices().orvikCodeService.scanAnything() : undefined}
        onHeaderLayout={(height) => height > 0 && setHeaderHeight(height)}
        chips={categories.chips}
        selected={categories.selected}
        onSelect={categories.select}
        {...{ scrollY, reattachTick, headerHeight, chipRowHeight }}
      />
      {isSearching && (
        <FloatingSearch
          autoFocus
          value={searchText}
          onChange={setSearchText}
          onDismiss={() => setSearchText(null)}
          placeholder={t('card.list.searchPlaceholder')}
        />
      )}
      <Animated.View style={[FIXED_POSITION, styles.shield, shield]} />
    </View>
  );
}

/** Hears of each touch before whatever is touched, and leaves it to that. */
function letCardLand(): boolean {
  uiThread.run(landAtTouch);
  return false;
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  count: { textAlign: 'center' },
  shield: { zIndex: 30 },
});
