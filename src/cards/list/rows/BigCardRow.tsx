import { memo, useMemo } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { CardFront } from '@/cards/CardFront';
import {
  CARD_LIST_ITEM_MARGIN_KEY,
  getCardBorderRadius,
  getCardContentSize,
  getCardTargetRect,
  type Point,
  type Size,
} from '@/cards/cardGeometry';
import { useTranslation } from '@/core/i18n/useTranslation';
import { onMenuKey } from '@/platform/menuKey';
import type { ChromeBounds } from '@/shared/ui/morph/chrome';
import { morphInteractionLock } from '@/shared/ui/morph/context';
import { GroundedView } from '@/shared/ui/morph/GroundedView';
import { activateForwardMorph } from '@/shared/ui/morph/orchestrator';
import { expectFlight } from '@/shared/ui/morph/pressed';
import { useSharedElementSource } from '@/shared/ui/morph/useSharedElementSource';
import { useTouchFeedback } from '@/shared/ui/motion/useTouchFeedback';
import { SPACING } from '@/shared/ui/theme/tokens';
import type { CardListItem } from '../data/projection';
import { CardListCardOverlay } from './CardListCardOverlay';
import { getRowLabel } from './rowLabel';
import type { CardRowProps } from './rowProps';
import { useDeletionSlide } from './useDeletionSlide';

/** Above and below the card. */
export const BIG_CARD_ROW_PADDING_V = SPACING[CARD_LIST_ITEM_MARGIN_KEY];

export interface BigCardRowProps extends CardRowProps {
  readonly slot: Size;
  /** Where the card stands on the screen that opens, as large as it is here. */
  readonly detailPosition: Point;
  /** Asked when a card is opened: the bars move as the list is scrolled. */
  readonly getChromeBounds: () => ChromeBounds;
  readonly onPress: (item: CardListItem, options: { readonly useMorph: boolean }) => void;
}

/** A card as large as it fits. Opened, it flies to its place on the next screen. */
export const BigCardRow = memo(function BigCardRow({
  item,
  badge,
  slot,
  detailPosition,
  getChromeBounds,
  onPress,
  onLongPress,
  ...deletion
}: BigCardRowProps) {
  const translation = useTranslation();
  const { t } = translation;
  const showMenu = () => onLongPress(item.id);
  const ref = useSharedElementSource(item.id);
  const size = useMemo(() => getCardContentSize(item.image, slot), [item.image, slot]);

  const flight = () => ({
    element: { elementType: 'card', payload: { data: { id: item.id, image: item.image, front: item.front } } } as const,
    targetRect: getCardTargetRect(slot.width + 2 * detailPosition.x, detailPosition, item.image, true),
  });
  const touch = useTouchFeedback({
    enableFrameMeasurement: false,
    enableHaptic: false,
    disabled: morphInteractionLock,
    onPress: () =>
      activateForwardMorph({
        id: item.id,
        ...flight(),
        source: ref,
        borderRadius: getCardBorderRadius(size.width),
        scale: touch.scale.value,
        isTurning: item.shouldAutoFlip,
        chromeBounds: getChromeBounds(),
        navigate: () => onPress(item, { useMorph: true }),
        mayTurnBack: true,
        onReducedMotionSkip: () => onPress(item, { useMorph: false }),
      }),
  });
  const expect = () => expectFlight({ cardId: item.id, ...flight() });
  const slide = useDeletionSlide({ cardId: item.id, reset: touch.reset, ...deletion });

  // What a tap does changes more often than what is seen.
  const face = useMemo(
    () => (
      <>
        <CardFront
          data={item}
          slotSize={size}
          showBadge={false}
          showInitials={false}
          isUnderInitials={Boolean(badge.label)}
          // Each picture that fades in costs frames, and on a fast scroll dozens do at once.
          transition="none"
        />
        <CardListCardOverlay badge={badge} containerWidth={size.width} />
      </>
    ),
    [item, size, badge],
  );

  return (
    <Animated.View style={slide}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={getRowLabel(item, badge, translation)}
        accessibilityHint={t('card.list.cardItemHint')}
        onPress={touch.handlePress}
        // In a browser a press begins later than the touch, which can become a scroll. A mouse has no touch.
        onTouchStart={expect}
        onPressIn={() => {
          touch.handlePressIn();
          expect();
        }}
        onPressOut={touch.handlePressOut}
        onLongPress={showMenu}
        {...onMenuKey(t(item.pinTimestamp ? 'card.actions.repinToTop' : 'card.actions.pinToTop'), showMenu)}
        style={styles.row}
      >
        <View style={[styles.slot, slot]}>
          <Animated.View ref={ref} collapsable={false} style={size}>
            <GroundedView id={item.id} style={[size, touch.animatedStyle]}>
              {face}
            </GroundedView>
          </Animated.View>
        </View>
      </Pressable>
    </Animated.View>
  );
});
BigCardRow.displayName = 'BigCardRow';

const styles = StyleSheet.create({
  // As wide as the window: a focus ring around it would be cut off.
  row: { paddingVertical: BIG_CARD_ROW_PADDING_V, alignItems: 'center', outlineOffset: -2 },
  slot: { alignItems: 'center', justifyContent: 'center' },
});
