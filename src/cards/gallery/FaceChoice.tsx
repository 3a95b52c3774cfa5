/** The faces that a card can be given, and the light that runs over a new one. */
import { useState } from 'react';
import { View } from 'react-native';
import { CardFront } from '@/cards/CardFront';
import type { CardFaceImage } from '@/cards/face/types';
import { CardImageSelector } from '@/cards/images/CardImageSelector';
import { useCardSize } from '@/cards/presentation/useCardSize';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { facePicture } from '@/shared/ui/gallery/facePicture';
import { Section } from '@/shared/ui/gallery/parts';
import { useShimmerAnimation } from '@/shared/ui/motion/useShimmerAnimation';

const face = (from: string, to: string): CardFaceImage => ({
  ...facePicture(from, to),
  irregularShape: false,
  transparency: false,
  fitMode: 'contain',
});
const FACES = [face('#0f766e', '#134e4a'), face('#fde68a', '#f59e0b'), face('#7c3aed', '#db2777')] as const;
const [TEAL] = FACES;

function Choice({ images, customSlideIndex }: { images: readonly CardFaceImage[]; customSlideIndex?: number }) {
  const [chosen, setChosen] = useState(0);
  return (
    <View style={{ marginHorizontal: -16 }}>
      <CardImageSelector
        cardData={{ id: 'choice', image: TEAL }}
        images={images}
        currentImageIndex={chosen}
        customSlideIndex={customSlideIndex}
        onImageSelected={setChosen}
      />
    </View>
  );
}

function Presented() {
  const slot = useCardSize();
  return <CardFront data={{ id: 'new', image: TEAL }} slotSize={slot} {...useShimmerAnimation(slot.width)} />;
}

export default function FaceChoice() {
  const [round, setRound] = useState(0);
  return (
    <>
      <Section title="Several faces, the last one a photo">
        <Choice images={FACES} customSlideIndex={2} />
      </Section>
      <Section title="One face">
        <Choice images={[TEAL]} />
      </Section>
      <Section title="Presented">
        <Presented key={round} />
        <OrvikButton title="Again" size="sm" onPress={() => setRound(round + 1)} />
      </Section>
    </>
  );
}
