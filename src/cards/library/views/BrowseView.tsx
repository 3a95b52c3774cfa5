/** The library as people find it: some large cards, then a row for each category. */
import { useNavigation } from '@react-navigation/native';
import { type ComponentProps, memo, useCallback, useEffect, useMemo } from 'react';
import Animated from 'react-native-reanimated';
import { EmptyPanel } from '@/cards/presentation/EmptyPanel';
import type { CardMasterThumbnail } from '@/cards/search/catalogue';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useStaggerEntrance } from '@/shared/ui/motion/useStaggerEntrance';
import { SCROLLVIEW_PROPS } from '@/shared/ui/theme/layout';
import { useIsMorphing } from '../data/useIsMorphing';
import type { LibraryCards } from '../data/useLibraryCards';
import type { DiscoverCategory } from '../ranking/affinity';
import type { LibraryNavigation } from '../routes';
import type { TappedTile } from '../selection/flyToAddScreen';
import type { SelectCard } from '../selection/useCardSelection';
import type { InteractionGate } from '../selection/useInteractionGate';
import { CategoryRow } from './CategoryRow';
import { CustomCardInvitation } from './CustomCardInvitation';
import { FeaturedCards } from './FeaturedCards';
import { LIBRARY_ENTRANCE, LibrarySection } from './LibrarySection';

interface BrowseViewProps extends Pick<ComponentProps<typeof Animated.FlatList>, 'onScroll'> {
  readonly cards: LibraryCards;
  readonly categories: readonly DiscoverCategory[];
  readonly gate: InteractionGate;
  readonly select: SelectCard;
  /** Absent where people may not add cards of their own. */
  readonly onAddCustomCard?: () => void;
  readonly topInset: number;
  readonly bottomInset: number;
}

export const BrowseView = memo(function BrowseView({
  cards,
  categories,
  gate,
  select,
  onAddCustomCard,
  topInset,
  bottomInset,
  onScroll,
}: BrowseViewProps) {
  const { t } = useTranslation();
  const navigation = useNavigation<LibraryNavigation>();
  const isMorphing = useIsMorphing();
  const entrance = useStaggerEntrance(LIBRARY_ENTRANCE);
  const { enter } = entrance;
  useEffect(enter, [enter]);

  const rows = useMemo(
    () => categories.filter(({ key }) => (cards.categories.get(key)?.results.length ?? 0) > 0),
    [categories, cards],
  );
  const selectFeatured = useCallback(
    ({ id }: CardMasterThumbnail, tile: TappedTile) => select(id, 'featured', tile),
    [select],
  );
  const selectInCategory = useCallback(
    ({ id }: CardMasterThumbnail, tile: TappedTile) => select(id, 'category', tile),
    [select],
  );
  const { tryBegin } = gate;
  const seeAll = useCallback(
    ({ key: categoryKey, title: categoryTitle }: DiscoverCategory) => {
      if (!tryBegin()) return;
      const category = { categoryKey, categoryTitle };
      globalEventEmitter.emit(Events.CARDLIBRARY_CATEGORY_VIEWED, category, 'BrowseView');
      navigation.navigate('CategoryCards', category);
    },
    [tryBegin, navigation],
  );

  if (rows.length === 0 && cards.featured.length === 0) {
    const action = onAddCustomCard && { title: t('card.addCustomCard'), onPress: onAddCustomCard };
    return (
      <EmptyPanel
        icon={{ name: 'card-outline' }}
        title={t('card.categoryEmpty.title')}
        message={t('cardLibrary.empty')}
        {...{ action, topInset, bottomInset }}
      />
    );
  }
  return (
    <Animated.FlatList
      data={rows}
      keyExtractor={({ key }) => key}
      renderItem={({ item, index }) => (
        <LibrarySection entrance={entrance} place={index + 1}>
          <CategoryRow
            category={item}
            results={cards.categories.get(item.key)?.results ?? []}
            count={cards.categories.get(item.key)?.count ?? 0}
            isScrollEnabled={!isMorphing}
            isHeaderDisabled={gate.isLocked}
            onCardPress={selectInCategory}
            onSeeAllPress={seeAll}
          />
        </LibrarySection>
      )}
      ListHeaderComponent={
        cards.featured.length > 0 ? (
          <LibrarySection entrance={entrance} place={0}>
            <FeaturedCards
              cards={cards.featured}
              isScrollEnabled={!isMorphing}
              isPressDisabled={gate.isLocked}
              onCardPress={selectFeatured}
            />
          </LibrarySection>
        ) : null
      }
      ListFooterComponent={onAddCustomCard && <CustomCardInvitation onPress={onAddCustomCard} />}
      initialNumToRender={4}
      windowSize={5}
      onScroll={onScroll}
      scrollEventThrottle={16}
      scrollEnabled={!isMorphing}
      showsVerticalScrollIndicator={false}
      contentContainerStyle={{ paddingTop: topInset, paddingBottom: bottomInset }}
      {...SCROLLVIEW_PROPS}
    />
  );
});
BrowseView.displayName = 'BrowseView';
