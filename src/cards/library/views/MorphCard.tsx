import { memo, useMemo } from 'react';
import { Pressable } from 'react-native';
import Animated from 'react-native-reanimated';
import { type CardFaceData, CardFront } from '@/cards/CardFront';
import { getCardBorderRadius, type Size } from '@/cards/cardGeometry';
import type { CardMasterThumbnail } from '@/cards/search/catalogue';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { morphInteractionLock } from '@/shared/ui/morph/context';
import { GroundedView } from '@/shared/ui/morph/GroundedView';
import { useSharedElementSource } from '@/shared/ui/morph/useSharedElementSource';
import { useTouchFeedback } from '@/shared/ui/motion/useTouchFeedback';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { TappedTile } from '../selection/flyToAddScreen';

const brandOf = ({ brandShort, brandLong, name }: CardMasterThumbnail): string => brandShort || brandLong || name;

function toFace(card: CardMasterThumbnail): CardFaceData {
  const { id, frontImageUrl, thumbnailUrl, irregularShape = false, imageWidth, imageHeight } = card;
  return {
    id,
    image: {
      source: frontImageUrl ? { uri: frontImageUrl } : undefined,
      preview: thumbnailUrl ? { uri: thumbnailUrl } : undefined,
      irregularShape,
      transparency: irregularShape,
      width: imageWidth,
      height: imageHeight,
      fitMode: 'contain',
    },
    // Read where the picture is missing.
    front: { fullCardName: brandOf(card), showCardName: false },
  };
}

export interface MorphCardProps {
  readonly card: CardMasterThumbnail;
  /** Its id among the places that cards fly from. */
  readonly sourceId: string;
  readonly slot: Size;
  readonly isNew?: boolean;
  readonly enableHaptic?: boolean;
  readonly onPress: (card: CardMasterThumbnail, tile: TappedTile) => void;
}

/** A card that nobody has yet, as large as its place in the library; chosen, it flies to the next screen. */
export const MorphCard = memo(function MorphCard({
  card,
  sourceId,
  slot,
  isNew = false,
  enableHaptic = true,
  onPress,
}: MorphCardProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const face = useMemo(() => toFace(card), [card]);
  const ref = useSharedElementSource(sourceId);
  const touch = useTouchFeedback({
    enableFrameMeasurement: false,
    enableHaptic,
    disabled: morphInteractionLock,
    onPress: () => onPress(card, { sourceId, scale: touch.scale.value, width: slot.width }),
  });
  // What can be read on the card stands together, for people who say what they see.
  const names = new Set([brandOf(card), isNew && t('cardLibrary.badgesNew'), card.name]);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={listTexts(...names)}
      onPress={touch.handlePress}
      onPressIn={touch.handlePressIn}
      onPressOut={touch.handlePressOut}
      style={{ borderRadius: getCardBorderRadius(slot.width) }}
    >
      <Animated.View ref={ref} collapsable={false} style={slot}>
        <GroundedView id={sourceId} style={[slot, touch.animatedStyle]}>
          <CardFront data={face} slotSize={slot} showBadge={false} showInitials={false} />
          {isNew && (
            <OrvikBadge
              size="sm"
              color="brand"
              content={t('cardLibrary.badgesNew')}
              style={{ position: 'absolute', top: spacing.sm, right: spacing.sm }}
            />
          )}
        </GroundedView>
      </Animated.View>
    </Pressable>
  );
});
MorphCard.displayName = 'MorphCard';
