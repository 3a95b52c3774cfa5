/** The card over the flow: one face, or all of them to choose from as soon as the form is there. */
import { View, type ViewStyle } from 'react-native';
import Animated, { type AnimatedStyle } from 'react-native-reanimated';
import type { CardFaceImage, CardRenderData } from '@/cards/face/types';
import { CardImageSelector } from '@/cards/images/CardImageSelector';
import type { MorphView } from '@/shared/ui/morph/context';
import { JoinCard } from './JoinCard';
import { FORM_CARD_SCALE, type JoinLayout } from './useJoinLayout';
import type { JoinStage } from './useJoinStages';

interface FlowCardProps {
  readonly stage: JoinStage;
  readonly layout: JoinLayout;
  readonly data: CardRenderData;
  readonly faces: readonly CardFaceImage[];
  readonly canChoose: boolean;
  readonly selectedImageIndex: number;
  readonly onImageSelected: (index: number) => void;
  /** Where the card's flight begins. */
  readonly cardRef: MorphView;
  readonly style: AnimatedStyle<ViewStyle>;
}

export function FlowCard({
  stage,
  layout,
  data,
  faces,
  canChoose,
  selectedImageIndex,
  onImageSelected,
  cardRef,
  style,
}: FlowCardProps) {
  const { width, height } = layout.card;
  return (
    <Animated.View pointerEvents="box-none" style={style}>
      {canChoose ? (
        // Where the single face stands, which is scaled about its middle.
        <View style={{ marginTop: (height * (1 - FORM_CARD_SCALE)) / 2 }}>
          <CardImageSelector
            cardData={data}
            images={faces}
            currentImageIndex={selectedImageIndex}
            onImageSelected={onImageSelected}
            size={width * FORM_CARD_SCALE}
            targetRef={cardRef}
          />
        </View>
      ) : (
        <JoinCard stage={stage} layout={layout} data={data} cardRef={cardRef} />
      )}
    </Animated.View>
  );
}
