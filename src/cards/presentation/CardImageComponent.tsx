/** A card's picture alone, fitted into its slot. */
import type { ImageLoadEventData } from 'expo-image';
import { memo, useMemo } from 'react';
import type { ImageStyle, StyleProp } from 'react-native';
import { computeCardImageGeometry, getCardBorderRadius, type Size } from '@/cards/cardGeometry';
import { type CardImageChoice, resolveCardImageData } from '@/cards/face/images';
import type { FitMode } from '@/cards/face/types';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import type { ReportedError } from '@/shared/ui/images/errorHandling';
import type { MaybeImageSource } from '@/shared/ui/images/imageSource';
import { IMAGES } from '@/shared/ui/images/pictures';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

export interface CardImageProps {
  readonly slotSize: Size;
  readonly source?: MaybeImageSource;
  readonly preview?: MaybeImageSource;
  /** The picture's own size; without it the picture fills the slot. */
  readonly naturalSize?: Size;
  readonly fitMode?: FitMode;
  readonly transparency?: boolean;
  /** What the card chose, in place of a source. */
  readonly imageInput?: CardImageChoice;
  /** What is pictured: the card's id. */
  readonly sourceKey?: string;
  readonly transition?: 'fade' | 'none';
  readonly transitionDuration?: number;
  /** Null for none. */
  readonly loadingPlaceholder?: MaybeImageSource;
  readonly style?: StyleProp<ImageStyle>;
  readonly onReady?: (event: ImageLoadEventData) => void;
  readonly onError?: (error: ReportedError) => void;
}

/** Short: a list of cards that all fade in slowly looks as if it were late. */
const FADE_MS = 60;

export const sizeOf = ({ width, height }: { width?: number; height?: number } = {}): Size | undefined =>
  width && height ? { width, height } : undefined;

/** Where the picture is drawn, with corners that follow it and not its slot. */
export function useCardImageBox(slotSize: Size, naturalSize: Size | undefined, fitMode: FitMode) {
  const leastRadius = useTheme().borderRadius.xxs;
  const { displayRect } = computeCardImageGeometry(slotSize, naturalSize, fitMode);
  const { width, height } = displayRect;
  return useMemo(
    () => ({ width, height, borderRadius: Math.max(getCardBorderRadius(width), leastRadius) }),
    [width, height, leastRadius],
  );
}

const linkTo = (uri: string | undefined, imageId: string | undefined) => (uri ? { uri, imageId } : undefined);

export const CardImageComponent = memo(function CardImageComponent({
  slotSize,
  fitMode = 'contain',
  imageInput,
  loadingPlaceholder = IMAGES.CARD_DEFAULT,
  transition = 'fade',
  transitionDuration = FADE_MS,
  sourceKey,
  style,
  onReady,
  onError,
  ...given
}: CardImageProps) {
  const chosen = useMemo(() => {
    const data = imageInput && resolveCardImageData(imageInput);
    return {
      source: linkTo(data?.front, data?.imageId),
      preview: linkTo(data?.thumbnail, data?.imageId),
      naturalSize: sizeOf(data),
      transparency: data?.transparency,
    };
  }, [imageInput]);
  const isTransparent = given.transparency ?? chosen.transparency;
  const naturalSize = given.naturalSize ?? chosen.naturalSize;
  const box = useCardImageBox(slotSize, naturalSize, fitMode);
  const fillsSlot = naturalSize && box.width === slotSize.width && box.height === slotSize.height;
  return (
    <CachedImage
      source={given.source ?? chosen.source}
      preview={given.preview ?? chosen.preview}
      placeholder={IMAGES.CARD_DEFAULT}
      loadingPlaceholder={isTransparent ? null : loadingPlaceholder}
      transition={transition}
      transitionDuration={transitionDuration}
      resizeMode={fillsSlot ? 'cover' : fitMode}
      sourceKey={sourceKey}
      style={[box, style]}
      onLoad={onReady}
      onError={onError}
    />
  );
});
CardImageComponent.displayName = 'CardImageComponent';
