/** The card at the top of the screens that change it, with the choice of its face where there is one. */
import { StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { type AnimatedStyle } from 'react-native-reanimated';
import { CardFront } from '@/cards/CardFront';
import type { CardFaceImage } from '@/cards/face/types';
import { CardImageSelector } from '@/cards/images/CardImageSelector';
import { useCardSize } from '@/cards/presentation/useCardSize';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useWindowSize } from '@/platform/windowSize';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import type { MorphView } from '@/shared/ui/morph/context';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface CardImageSectionProps {
  readonly cardId: string;
  /** The face that the card has now. */
  readonly face: CardFaceImage | undefined;
  /** Of a card without a brand, as it will stand on its picture. */
  readonly name?: string;
  readonly images: readonly CardFaceImage[];
  readonly currentImageIndex: number;
  readonly customSlideIndex?: number;
  readonly onImageSelected: (index: number) => void;
  readonly showSelector: boolean;
  /** Absent where the brand wants no photos on its cards. */
  readonly onUpload?: () => unknown;
  readonly isUploading: boolean;
  /** Stands exactly where the card does, for a flight. */
  readonly targetRef?: MorphView;
  readonly style?: AnimatedStyle<ViewStyle>;
}

export function CardImageSection({
  cardId,
  face,
  name,
  images,
  currentImageIndex,
  customSlideIndex,
  onImageSelected,
  showSelector,
  onUpload,
  isUploading,
  targetRef,
  style,
}: CardImageSectionProps) {
  const { t } = useTranslation();
  const { spacing, size } = useTheme();
  const { width } = useWindowSize();
  const slot = useCardSize();
  if (!face) return <View style={slot} />;
  const front = name === undefined ? undefined : { fullCardName: name, showCardName: true };
  const data = { id: cardId, image: face, front };
  const corner = { top: slot.height - size.m40 - spacing.sm, right: (width - slot.width) / 2 + spacing.sm };
  return (
    <Animated.View style={[{ width }, style]}>
      {showSelector ? (
        <CardImageSelector
          cardData={data}
          images={images}
          currentImageIndex={currentImageIndex}
          customSlideIndex={customSlideIndex}
          onImageSelected={onImageSelected}
          targetRef={targetRef}
        />
      ) : (
        <View ref={targetRef} collapsable={false} style={[slot, styles.alone]}>
          <CardFront data={data} slotSize={slot} showBadge={false} showInitials={false} />
        </View>
      )}
      {onUpload && (
        <View style={[styles.corner, corner]}>
          <IconButton
            variant="blur"
            size="sm"
            icon={{ name: 'camera-outline' }}
            accessibilityLabel={t('cardEdit.addPhoto')}
            disabled={isUploading}
            onPress={onUpload}
            testID="card-photo"
          />
        </View>
      )}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  alone: { alignSelf: 'center', alignItems: 'center', justifyContent: 'center' },
  corner: { position: 'absolute' },
});
