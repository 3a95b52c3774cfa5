/** In the card's place while its look can still be chosen. */
import { StyleSheet, type ViewStyle } from 'react-native';
import Animated, { type AnimatedStyle } from 'react-native-reanimated';
import type { CardRenderData } from '@/cards/face/types';
import { CardImageSelector, PAGINATION_SIZE_KEY, PAGINATION_SIZE_SPACING_KEY } from '@/cards/images/CardImageSelector';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { MorphView } from '@/shared/ui/morph/context';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Designs } from './useDesigns';

/** A line of text, at the size that people have chosen. */
const CAPTION_HEIGHT = 28;

/** What the choice takes of the room below the card. */
export function useDesignChoiceReach(): number {
  const { size, spacing } = useTheme();
  return size[PAGINATION_SIZE_KEY] + spacing[PAGINATION_SIZE_SPACING_KEY] + CAPTION_HEIGHT;
}

interface DesignChoiceProps {
  readonly designs: Designs;
  readonly displayData: CardRenderData;
  readonly top: number;
  readonly cardContainerRef: MorphView;
  readonly targetAnimatedStyle: AnimatedStyle<ViewStyle>;
}

export function DesignChoice({ designs, displayData, top, cardContainerRef, targetAnimatedStyle }: DesignChoiceProps) {
  const { t } = useTranslation();
  return (
    <Animated.View style={[styles.layer, { top }, targetAnimatedStyle]}>
      <CardImageSelector
        cardData={displayData}
        images={designs.images}
        currentImageIndex={designs.imageIndex}
        onImageSelected={designs.onImageSelected}
        targetRef={cardContainerRef}
      />
      <OrvikText size="body1" color="brand" style={styles.caption}>
        {t('card.shareOrKeep.chooseDesign')}
      </OrvikText>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  layer: { position: 'absolute', left: 0, right: 0, zIndex: 1 },
  caption: { textAlign: 'center' },
});
