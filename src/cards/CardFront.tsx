/**
 * The front of a card as every screen shows it. It draws what it is given and computes nothing, so
 * that long lists and cards in flight redraw only the faces that changed.
 */

import { memo, useCallback, useMemo, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import type { CardFaceFront, CardRenderData } from '@/cards/face/types';
import { logger } from '@/core/log/logger';
import { withoutQuery } from '@/core/util/url';
import type { ReportedError } from '@/shared/ui/images/errorHandling';
import { LightSweep, type LightSweepProps } from '@/shared/ui/motion/LightSweep';
import { ForcedTheme, useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Size } from './cardGeometry';
import { CardImageComponent, type CardImageProps, sizeOf, useCardImageBox } from './presentation/CardImageComponent';
import { CardOverlay, type CardOverlayProps } from './presentation/CardOverlay';

const log = logger('CardFront');

/** What a face reads of a card; without `front` only its picture is drawn. */
export type CardFaceData = Pick<CardRenderData, 'id' | 'image'> & { readonly front?: CardFaceFront };

export interface CardFrontProps extends Partial<LightSweepProps>, Pick<CardOverlayProps, 'isUnderInitials'> {
  readonly data: CardFaceData;
  /** The box that the card has to fit into, in points. */
  readonly slotSize: Size;
  readonly style?: StyleProp<ViewStyle>;
  readonly showBadge?: boolean;
  readonly showInitials?: boolean;
  readonly transition?: CardImageProps['transition'];
  readonly suppressLoadingPlaceholder?: boolean;
  /** After each picture that was loaded. */
  readonly onImageReady?: () => void;
}

export const CardFront = memo(function CardFront({
  data: { id, image, front },
  slotSize,
  style,
  showBadge = true,
  showInitials = true,
  isUnderInitials,
  transition,
  suppressLoadingPlaceholder = false,
  onImageReady,
  shimmerStyle,
  borderStyle,
  shimmerContainerWidth = slotSize.width,
}: CardFrontProps) {
  const { colors } = useTheme();
  const { source, preview, fitMode, transparency, width, height } = image;
  const naturalSize = useMemo(() => sizeOf({ width, height }), [width, height]);
  const box = useCardImageBox(slotSize, naturalSize, fitMode);

  const link = source?.uri ?? preview?.uri;
  const [failedLink, setFailedLink] = useState<string>();
  const hasNoPicture = !link || failedLink === link;

  const handleReady = useCallback(() => {
    setFailedLink(undefined);
    onImageReady?.();
  }, [onImageReady]);
  const handleError = useCallback(
    (error: ReportedError) => {
      setFailedLink(link);
      // Whoever has the signed link of a person's own photo sees the photo.
      log.warn('Image load failed', { cardId: id, uri: link && withoutQuery(link), error: error.message });
    },
    [id, link],
  );

  return (
    <View style={[styles.wrapper, style]}>
      <View style={[styles.face, box, !transparency && { backgroundColor: colors.background.primary }]}>
        <CardImageComponent
          source={source}
          preview={preview}
          naturalSize={naturalSize}
          slotSize={slotSize}
          fitMode={fitMode}
          sourceKey={id}
          transparency={transparency}
          transition={transition}
          loadingPlaceholder={suppressLoadingPlaceholder ? null : undefined}
          onReady={handleReady}
          onError={handleError}
        />
        {front && (
          <ForcedTheme mode="light">
            <CardOverlay
              front={front}
              containerWidth={slotSize.width}
              hasImageError={hasNoPicture}
              showBadge={showBadge}
              showInitials={showInitials}
              isUnderInitials={isUnderInitials}
            />
          </ForcedTheme>
        )}
        {shimmerStyle && (
          <LightSweep
            shimmerStyle={shimmerStyle}
            borderStyle={borderStyle}
            shimmerContainerWidth={shimmerContainerWidth}
            borderRadius={box.borderRadius}
          />
        )}
      </View>
    </View>
  );
});
CardFront.displayName = 'CardFront';

const styles = StyleSheet.create({
  wrapper: { overflow: 'visible' },
  face: { overflow: 'hidden', backfaceVisibility: 'hidden' },
});
