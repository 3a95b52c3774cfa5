/** The card on its way from the invitation to its smaller place above the form. */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';
import { getCardContentSize } from '@/cards/face/geometry';
import type { MorphView } from '@/cards/morph/context';
import { type CardFaceData, CardFront } from '@/cards/presentation/CardFront';
import { ANIMATION_TIMING } from '../motion/useExpansionAnimation';
import { FORM_CARD_SCALE, type JoinLayout } from './useJoinLayout';
import type { JoinStage } from './useJoinStages';

export interface JoinCardProps {
  readonly stage: JoinStage;
  readonly layout: JoinLayout;
  readonly data: CardFaceData;
  /** For a view of the card's full size, whatever it is scaled to. */
  readonly cardRef?: MorphView;
}

export function JoinCard({ stage, layout, data, cardRef }: JoinCardProps) {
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
          <CardFront data={data} slotSize={size} showBadge={false} showInitials={false} />
        </Animated.View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({ slot: { alignItems: 'center', justifyContent: 'center' } });
