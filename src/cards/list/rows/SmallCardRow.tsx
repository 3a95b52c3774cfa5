import { memo, useMemo } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { CardFront } from '@/cards/CardFront';
import { getCardContentSize } from '@/cards/cardGeometry';
import { getNameBeside } from '@/cards/cardNames';
import { preloadCard } from '@/cards/face/preloading';
import { CardSize, useCardSize } from '@/cards/presentation/useCardSize';
import { useTranslation } from '@/core/i18n/useTranslation';
import { onMenuKey } from '@/platform/menuKey';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { GroundedView } from '@/shared/ui/morph/GroundedView';
import { useSharedElementSource } from '@/shared/ui/morph/useSharedElementSource';
import { useTouchFeedback } from '@/shared/ui/motion/useTouchFeedback';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { applyOpacity, COLOR_OVERLAY_HINT } from '@/shared/ui/theme/colors';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { CardListItem } from '../data/projection';
import { getCountText, getRowLabel, getStateText } from './rowLabel';
import type { CardRowProps } from './rowProps';
import { useDeletionSlide } from './useDeletionSlide';

interface SmallCardRowProps extends CardRowProps {
  readonly onPress: (item: CardListItem) => void;
}

/** The small picture is large enough here, and the first that is there. */
const withSmallPicture = (item: CardListItem): CardListItem =>
  item.image.preview ? { ...item, image: { ...item.image, source: item.image.preview, preview: undefined } } : item;

/** A card as one line of a compact list. */
export const SmallCardRow = memo(function SmallCardRow({
  item,
  badge,
  onPress,
  onLongPress,
  ...deletion
}: SmallCardRowProps) {
  const translation = useTranslation();
  const { t } = translation;
  const showMenu = () => onLongPress(item.id);
  const { colors, spacing } = useTheme();
  const slot = useCardSize(CardSize.SMALL);
  const ref = useSharedElementSource(item.id);
  const size = getCardContentSize(item.image, slot);
  const face = useMemo(() => withSmallPicture(item), [item]);
  const count = getCountText(badge);
  const state = getStateText(badge, t);
  const brandName = getNameBeside(item.brandName, item.cardName);

  const touch = useTouchFeedback({
    enableFrameMeasurement: false,
    enableHaptic: false,
    onPress: () => {
      preloadCard(item);
      onPress(item);
    },
  });
  const slide = useDeletionSlide({ cardId: item.id, reset: touch.reset, ...deletion });

  return (
    <Animated.View style={slide}>
      <View aria-hidden style={{ paddingHorizontal: spacing.md, paddingVertical: spacing.sm }}>
        <Animated.View style={[styles.line, { gap: spacing.xs }, touch.animatedStyle]}>
          <View style={[styles.slot, slot, { marginRight: spacing.sm }]}>
            <Animated.View ref={ref} collapsable={false} style={[size, badge.giving && styles.given]}>
              <GroundedView id={item.id} style={size}>
                <CardFront data={face} slotSize={size} showBadge={false} showInitials={false} />
              </GroundedView>
            </Animated.View>
          </View>
          <View style={[styles.names, { gap: spacing.xxs }]}>
            {(state || brandName) && (
              <OrvikText size="caption2" color={state ? 'brand' : 'tertiary'} numberOfLines={1}>
                {state ?? brandName}
              </OrvikText>
            )}
            <OrvikText size="body2" numberOfLines={1}>
              {item.cardName}
            </OrvikText>
          </View>
          {badge.label && <OrvikBadge size="md" color={COLOR_OVERLAY_HINT} content={badge.label} />}
          {count && <OrvikBadge color="error" content={count} />}
        </Animated.View>
      </View>
      {/* Over the row and not around it: its name says in words what stands there in figures and signs. */}
      <Pressable
        testID="cardlist-card-small"
        accessibilityRole="button"
        accessibilityLabel={getRowLabel(item, badge, translation)}
        accessibilityHint={t('card.list.cardItemHint')}
        android_ripple={{ color: applyOpacity(colors.text.inverse, 0.13) }}
        onPress={touch.handlePress}
        onPressIn={touch.handlePressIn}
        onPressOut={touch.handlePressOut}
        onLongPress={showMenu}
        {...onMenuKey(t(item.pinTimestamp ? 'card.actions.repinToTop' : 'card.actions.pinToTop'), showMenu)}
        style={FIXED_POSITION}
      />
    </Animated.View>
  );
});
SmallCardRow.displayName = 'SmallCardRow';

const styles = StyleSheet.create({
  given: { opacity: 0.5 },
  line: { flexDirection: 'row', alignItems: 'center' },
  slot: { alignItems: 'center', justifyContent: 'center' },
  names: { flex: 1 },
});
