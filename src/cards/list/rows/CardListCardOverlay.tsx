import { memo } from 'react';
import { View } from 'react-native';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { COLOR_OVERLAY_HINT } from '@/shared/ui/theme/colors';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { CardListBadge } from '../data/useCardBadges';
import { getCountText } from './rowLabel';

/** The badges keep their distance to the corners of a card of this width. */
const FULL_WIDTH = 342;

/** What is new about a big card, and what tells it from others of its brand. */
export const CardListCardOverlay = memo(function CardListCardOverlay({
  badge,
  containerWidth,
}: {
  readonly badge: CardListBadge;
  readonly containerWidth: number;
}) {
  const { spacing } = useTheme();
  const inset = spacing.sm * (containerWidth / FULL_WIDTH);
  const count = getCountText(badge);
  if (!count && !badge.label) return null;
  return (
    <View pointerEvents="none" style={FIXED_POSITION}>
      {count && (
        <OrvikBadge
          size="lg"
          color="error"
          content={count}
          style={{ position: 'absolute', top: inset, right: inset }}
        />
      )}
      {badge.label && (
        <OrvikBadge
          size="xl"
          color={COLOR_OVERLAY_HINT}
          content={badge.label}
          style={{ position: 'absolute', bottom: inset, left: inset }}
        />
      )}
    </View>
  );
});
CardListCardOverlay.displayName = 'CardListCardOverlay';
