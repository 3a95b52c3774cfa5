/** The card on its way from the invitation to its smaller place above the form. */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';
import { type CardFaceData, CardFront } from '@/cards/CardFront';
import { getCardContentSize } from '@/cards/cardGeometry';
import type { MorphView } from '@/shared/ui/morph/context';
import type { ColorMode } from '@/shared/ui/theme/colors';
import { ForcedTheme, useTheme } from '@/shared/ui/theme/ThemeProvider';
import { ANIMATION_TIMING } from '../motion/useExpansionAnimation';
import { FORM_CARD_SCALE, type JoinLayout } from './useJoinLayout';
import type { JoinStage } from './useJoinStages';

interface JoinCardProps {
  readonly stage: JoinStage;
  readonly layout: JoinLayout;
  readonly data: CardFaceData;
  /** Of the form below the card. */
  readonly formMode?: ColorMode;
  /** For a view of the card's full size, whatever it is scaled to. */
  readonly cardRef?: MorphView;
}

export function JoinCard({ stage, layout, data, formMode = 'dark', cardRef }: JoinCardProps) {
  const { mode } = useTheme();
  const size = getCardContentSize(data.image, layout.card);
  const target = stage === 'form' ? FORM_CARD_SCALE : 1;
  const scale = useSharedValue(target);
  useEffect(() => {
    scale.value = withSpring(target, ANIMATION_TIMING.EXPANSION_SPRING);
  }, [target, scale]);
  const shrinking = useAnimatedStyle(() => ({ transform: [{ scale: scale.value }] }));
  return (
    <View pointerEvents="none" style={[styles.slot, layout.card]}>
      <View ref={cardRef} collapsable={false} style={size}>
        <Animated.View style={shrinking}>
          {/* The face's own ground shows as a hairline where a picture ends between two pixels. */}
          <ForcedTheme mode={stage === 'form' ? formMode : mode}>
            <CardFront data={data} slotSize={size} showBadge={false} showInitials={false} />
          </ForcedTheme>
        </Animated.View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({ slot: { alignItems: 'center', justifyContent: 'center' } });
