import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { getCardBorderRadius } from '@/cards/cardGeometry';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { COLOR_OVERLAY_HINT } from '@/shared/ui/theme/colors';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { CardListBadge } from '../data/useCardBadges';
import { getCountText, getStateText } from './rowLabel';

/** The badges keep their distance to the corners of a card of this width. */
const FULL_WIDTH = 342;

interface GivingVeilProps {
  readonly children: string;
  readonly containerWidth: number;
}

/** A card that somebody else is to use steps back, and says why. */
function GivingVeil({ children, containerWidth }: GivingVeilProps) {
  return (
    <View style={[FIXED_POSITION, styles.veil, { borderRadius: getCardBorderRadius(containerWidth) }]}>
      <OrvikText size="title2" weight="bold" style={styles.giving}>
        {children}
      </OrvikText>
    </View>
  );
}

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
  const { t } = useTranslation();
  const count = getCountText(badge);
  const state = getStateText(badge, t);
  if (!count && !badge.label && !state) return null;
  return (
    <View pointerEvents="none" style={FIXED_POSITION}>
      {badge.giving && state && <GivingVeil containerWidth={containerWidth}>{state}</GivingVeil>}
      {!badge.giving && state && (
        <OrvikBadge
          color="brand"
          isOnPicture
          content={state}
          style={{ position: 'absolute', top: inset, right: inset, paddingHorizontal: spacing.md }}
        />
      )}
      {count && (
        <OrvikBadge
          size="lg"
          color="error"
          isOnPicture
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

const styles = StyleSheet.create({
  veil: { backgroundColor: COLOR_OVERLAY_HINT, alignItems: 'center', justifyContent: 'center' },
  giving: { color: '#FFFFFF', textAlign: 'center' },
});
