/** The list itself: a row for each card, as large as the person wants them, and how many there are. */
import { type ReactElement, type Ref, useCallback } from 'react';
import { type FlatList, type ListRenderItemInfo, StyleSheet } from 'react-native';
import Animated, { LinearTransition, type ScrollHandlerProcessed } from 'react-native-reanimated';
import { CARD_UI_THRESHOLDS } from '@/cards/categories/categories';
import { CardSize, useCardSize } from '@/cards/presentation/useCardSize';
import type { CardViewMode } from '@/cards/presentation/useCardViewModePersistence';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Divider } from '@/shared/ui/controls/Divider';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { DURATION_STANDARD, EASING_SYMMETRIC } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { CardListItem } from '../data/projection';
import type { CardListBadge } from '../data/useCardBadges';
import { BIG_CARD_ROW_PADDING_V, BigCardRow, type BigCardRowProps } from './BigCardRow';
import type { CardRowProps } from './rowProps';
import { SmallCardRow } from './SmallCardRow';

/** Few cards make room for one that arrives, and close up when one has gone. In a long list most of that is out of sight. */
const MAKE_ROOM = LinearTransition.duration(DURATION_STANDARD).easing(EASING_SYMMETRIC);

interface CardRowsProps
  extends Pick<CardRowProps, 'onLongPress' | 'returns' | 'onDeleteAnimationComplete'>,
    Pick<BigCardRowProps, 'detailPosition' | 'getChromeBounds'> {
  readonly ref: Ref<FlatList<CardListItem>>;
  readonly cards: readonly CardListItem[];
  readonly badgeOf: (cardId: string) => CardListBadge;
  readonly viewMode: CardViewMode;
  readonly deletingCardId: string | null;
  /** Free above the first row and below the last. */
  readonly insets: { readonly top: number; readonly bottom: number };
  /** Below the last card. */
  readonly footer?: ReactElement;
  readonly onScroll: ScrollHandlerProcessed;
  readonly onPress: (item: CardListItem, options?: { readonly useMorph: boolean }) => void;
}

export function CardRows({
  ref,
  cards,
  badgeOf,
  viewMode,
  deletingCardId,
  returns,
  onDeleteAnimationComplete,
  detailPosition,
  getChromeBounds,
  insets,
  footer,
  onScroll,
  onPress,
  onLongPress,
}: CardRowsProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const slot = useCardSize();
  const smallSlot = useCardSize(CardSize.SMALL);
  const isSmall = viewMode === 'small';

  const renderItem = useCallback(
    ({ item }: ListRenderItemInfo<CardListItem>) => {
      const row = {
        item,
        badge: badgeOf(item.id),
        isDeleting: item.id === deletingCardId,
        returns,
        onDeleteAnimationComplete,
        onPress,
        onLongPress,
      };
      return isSmall ? (
        <SmallCardRow {...row} />
      ) : (
        <BigCardRow {...row} {...{ slot, detailPosition, getChromeBounds }} />
      );
    },
    [
      badgeOf,
      deletingCardId,
      returns,
      onDeleteAnimationComplete,
      onPress,
      onLongPress,
      isSmall,
      slot,
      detailPosition,
      getChromeBounds,
    ],
  );
  const length = isSmall
    ? smallSlot.height + 2 * spacing.sm + StyleSheet.hairlineWidth
    : slot.height + 2 * BIG_CARD_ROW_PADDING_V;

  return (
    <Animated.FlatList
      key={viewMode}
      ref={ref}
      data={cards}
      keyExtractor={({ id }) => id}
      renderItem={renderItem}
      itemLayoutAnimation={cards.length > CARD_UI_THRESHOLDS.SEARCH_ENABLED ? undefined : MAKE_ROOM}
      ItemSeparatorComponent={isSmall ? SmallRowDivider : undefined}
      onScroll={onScroll}
      scrollEventThrottle={16}
      getItemLayout={(_cards, index) => ({ length, offset: insets.top + index * length, index })}
      // Those that are seen at first, and some more.
      initialNumToRender={isSmall ? 12 : 6}
      maxToRenderPerBatch={1}
      updateCellsBatchingPeriod={16}
      windowSize={5}
      showsVerticalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={{
        paddingTop: insets.top,
        paddingBottom: insets.bottom,
        paddingHorizontal: isSmall ? spacing.md : 0,
      }}
      ListFooterComponent={
        cards.length > CARD_UI_THRESHOLDS.SEARCH_ENABLED ? (
          <OrvikText size="body2" color="secondary" style={[styles.count, { marginTop: spacing.xxl }]}>
            {t('card.list.count', { count: cards.length })}
          </OrvikText>
        ) : (
          footer
        )
      }
    />
  );
}

/** Under the names; the pictures stand apart by themselves. */
function SmallRowDivider() {
  const { spacing } = useTheme();
  const { width } = useCardSize(CardSize.SMALL);
  return (
    <Divider
      color="tertiary"
      style={{ marginLeft: spacing.md + width + spacing.sm + spacing.xs, marginRight: spacing.md }}
    />
  );
}

const styles = StyleSheet.create({ count: { textAlign: 'center' } });
