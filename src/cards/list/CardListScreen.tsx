/** The wallet: the person's cards, the one that is wanted next on top. */

import { useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { type FlatList, StyleSheet, View } from 'react-native';
import Animated, { FadeIn, FadeOut, useAnimatedStyle } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { CARD_LIST_MARGIN, getCardDetailPosition } from '@/cards/cardGeometry';
import { CARD_UI_THRESHOLDS } from '@/cards/categories/categories';
import { useCardViewModePersistence } from '@/cards/presentation/useCardViewModePersistence';
import { usePinToTop } from '@/cards/presentation/usePinToTop';
import { app } from '@/core/device/deviceFacts';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getPartyServices, hasPartyServices } from '@/core/services';
import { isOrvikID } from '@/data/records/cards/cardMaster';
import { uiThread } from '@/platform/uiThread';
import { useWindowSize } from '@/platform/windowSize';
import { scanAnything } from '@/scanning/scanAnything';
import { releaseMorphSuppression } from '@/shared/ui/morph/chrome';
import { morphInteractionLock } from '@/shared/ui/morph/context';
import { landAtTouch } from '@/shared/ui/morph/steps';
import { useReattachOnFocusAndResume } from '@/shared/ui/motion/useReattach';
import { FloatingSearch } from '@/shared/ui/search/FloatingSearch';
import { useTabBar } from '@/shared/ui/tabBar/useTabBar';
import { getFontScale } from '@/shared/ui/theme/fontScale';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { DURATION_FAST } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { useCardDeletion } from './behaviour/useCardDeletion';
import { showBars, useCardListScrollHandler } from './behaviour/useCardListScrollHandler';
import { useListSearch, useSearchPill } from './behaviour/useListSearch';
import { useOpenCard } from './behaviour/useOpenCard';
import { useRestingPlace } from './behaviour/useRestingPlace';
import { EmptyState, FirstCardInvitation } from './chrome/EmptyState';
import { ListChrome } from './chrome/ListChrome';
import { SkeletonCardList } from './chrome/SkeletonCardList';
import type { CardListItem } from './data/projection';
import { useCardListBootstrap } from './data/useCardListBootstrap';
import { useWalletCards } from './data/useWalletCards';
import type { WalletNavigation } from './routes';
import { CardRows } from './rows/CardRows';
import { isScannerOffered } from './scannerOffer';

/** A row of categories, for a finger. */
const CHIP_ROW_HEIGHT = 44;
/** The last card can be scrolled clear of the search. */
const SEARCH_SPACE = 100;

export function CardListScreen() {
  const { t } = useTranslation();
  const theme = useTheme();
  const safeArea = useSafeAreaInsets();
  const window = useWindowSize();
  const navigation = useNavigation<WalletNavigation>();
  const reattachTick = useReattachOnFocusAndResume();
  const [viewMode, setViewMode] = useCardViewModePersistence();
  const search = useListSearch();
  const { isSearching } = search;

  const { deletingCardId, excludedIds, returns, triggerDeletionAnimation, handleDeleteAnimationComplete } =
    useCardDeletion();
  const wallet = useWalletCards(search.text ?? '', excludedIds);
  const { cards, badgeOf, categories, cardCount, hold, release } = wallet;
  const { arrival, retry } = useCardListBootstrap(cardCount);
  useSearchPill(cardCount);
  useRestingPlace(cardCount > 0);
  useEffect(() => {
    if (!deletingCardId) return;
    hold('deletion');
    return () => release('deletion');
  }, [deletingCardId, hold, release]);

  const [headerHeight, setHeaderHeight] = useState((safeArea.top || theme.spacing.md) + theme.size.headerBar);
  const chipRowHeight = wallet.hasCategories && !isSearching ? CHIP_ROW_HEIGHT * getFontScale() : 0;
  const topInset = headerHeight + chipRowHeight;

  const list = useRef<FlatList<CardListItem>>(null);
  const { scrollOffset: tabBarOffset, scrollY, bottomPadding } = useTabBar();
  const { closeEmpty } = search;
  const onMove = useCallback(() => {
    hold('touch');
    closeEmpty();
  }, [hold, closeEmpty]);
  const onRest = useCallback(() => release('touch'), [release]);
  const scrollHandler = useCardListScrollHandler({ scrollY, tabBarOffset, onMove, onRest });
  const scrollToTop = useCallback(() => list.current?.scrollToOffset({ offset: 0, animated: true }), []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is found, of another category or size begins at its top.
  useEffect(() => {
    list.current?.scrollToOffset({ offset: 0, animated: false });
    // A list that is new says nothing of where it stands.
    scrollY.value = 0;
  }, [wallet.query, categories.selected, viewMode]);

  const open = useOpenCard({
    list,
    wallet,
    search,
    viewMode,
    topInset,
    showBars: () => showBars(tabBarOffset),
    onReturn: () => {
      // A sign-out may have come first.
      if (!hasPartyServices()) return;
      getPartyServices().engageService.triggerDeferredDiscovery();
      releaseMorphSuppression();
      // A list that was scrolled down has neither a title nor a way to another tab.
      showBars(tabBarOffset);
      triggerDeletionAnimation();
    },
  });
  const pin = usePinToTop((_cardId, isPinned) => {
    if (isPinned) scrollToTop();
  });
  const detailPosition = useMemo(
    () => getCardDetailPosition(window, safeArea.top, theme),
    [window, safeArea.top, theme],
  );
  const getChromeBounds = useCallback(
    () => ({
      headerBottom: topInset,
      tabBarTop: window.height - bottomPadding,
      tabBarHiddenByScroll: tabBarOffset.value > 0,
    }),
    [topInset, window.height, bottomPadding, tabBarOffset],
  );
  const shield = useAnimatedStyle(() => ({ display: morphInteractionLock.value ? 'flex' : 'none' }));
  const addCard = () => navigation.navigate('Library');
  const isEmpty = cards.length === 0;
  const hasOnlyOurs = !isEmpty && wallet.query === '' && cards.every(({ masterId }) => isOrvikID(masterId));
  const isAwaited = arrival === 'awaited' && cardCount === 0;
  // Whoever has chosen the small cards finds back from them also with fewer.
  const hasViewToggle =
    !theme.isNarrow && (cardCount >= CARD_UI_THRESHOLDS.VIEW_TOGGLE_ENABLED || (viewMode === 'small' && cardCount > 0));

  return (
    <View
      style={[styles.screen, { backgroundColor: theme.colors.background.primary }]}
      onStartShouldSetResponderCapture={letCardLand}
    >
      {/* Before the cards, which are many for whoever goes from one thing to the next. */}
      <ListChrome
        viewMode={viewMode}
        onViewModeToggle={hasViewToggle ? () => setViewMode(viewMode === 'big' ? 'small' : 'big') : undefined}
        onAddCardPress={addCard}
        onScannerPress={isScannerOffered() ? () => scanAnything() : undefined}
        onTitlePress={scrollToTop}
        onTitleLongPress={app.isProduction ? undefined : () => navigation.navigate('DebugDashboard')}
        onHeaderLayout={(height) => height > 0 && setHeaderHeight(height)}
        chips={categories.chips}
        selected={categories.selected}
        onSelect={categories.select}
        {...{ scrollY, reattachTick, headerHeight, chipRowHeight }}
      />
      <CardRows
        ref={list}
        onDeleteAnimationComplete={handleDeleteAnimationComplete}
        insets={{
          top: topInset + CARD_LIST_MARGIN,
          bottom: isSearching ? SEARCH_SPACE : bottomPadding + safeArea.bottom + CARD_LIST_MARGIN,
        }}
        footer={hasOnlyOurs ? <FirstCardInvitation onAddCard={addCard} /> : undefined}
        onScroll={scrollHandler}
        onPress={open}
        onLongPress={pin}
        {...{ cards, badgeOf, viewMode, deletingCardId, returns, detailPosition, getChromeBounds }}
      />
      {isAwaited && (
        <Animated.View
          entering={FadeIn.delay(DURATION_FAST)}
          // The card appears under its shape, and nothing is empty meanwhile.
          exiting={FadeOut.duration(DURATION_FAST)}
          pointerEvents="none"
          style={FIXED_POSITION}
        >
          <SkeletonCardList paddingTop={topInset + CARD_LIST_MARGIN} viewMode={viewMode} />
        </Animated.View>
      )}
      {isEmpty && !isAwaited && (
        <View style={FIXED_POSITION}>
          <EmptyState
            searchTerm={wallet.query || undefined}
            onAddCard={addCard}
            onRetry={arrival === 'missed' && cardCount === 0 ? retry : undefined}
            topInset={topInset}
            bottomInset={isSearching ? SEARCH_SPACE : bottomPadding}
          />
        </View>
      )}
      {search.text !== null && (
        <FloatingSearch
          autoFocus
          value={search.text}
          onChange={search.setText}
          onDismiss={search.close}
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
  shield: { zIndex: 30 },
});
