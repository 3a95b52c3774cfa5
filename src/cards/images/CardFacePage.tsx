/** One of the faces that a card can have; the person's own photo says so. */
import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { type CardFaceData, CardFront } from '@/cards/CardFront';
import type { Size } from '@/cards/cardGeometry';
import type { CardFaceImage } from '@/cards/face/types';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { toReadablePair } from '@/shared/ui/theme/colors';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

export interface CardFacePageProps {
  readonly cardData: CardFaceData;
  readonly image: CardFaceImage;
  readonly cardSize: Size;
  readonly isOwnPhoto: boolean;
}

export function CardFacePage({ cardData, image, cardSize, isOwnPhoto }: CardFacePageProps) {
  const { id, front } = cardData;
  // Nothing is written over a person's own photo.
  const data = useMemo(() => ({ id, image, front: isOwnPhoto ? undefined : front }), [id, image, front, isOwnPhoto]);
  return (
    <View style={styles.page}>
      <View style={[styles.slot, cardSize]}>
        <CardFront data={data} slotSize={cardSize} showBadge={false} showInitials={false} />
        {isOwnPhoto && <OwnPhotoBadge />}
      </View>
    </View>
  );
}

function OwnPhotoBadge() {
  const { t } = useTranslation();
  const { colors, spacing, borderRadius } = useTheme();
  const place = { top: spacing.sm, left: spacing.sm, paddingHorizontal: spacing.sm, paddingVertical: spacing.xxs };
  const { fill, onFill } = toReadablePair(colors.primary.main, colors.primary.contrastText);
  const look = { backgroundColor: fill, borderRadius: borderRadius.xl };
  return (
    <View pointerEvents="none" style={[styles.badge, place, look]}>
      <OrvikText size="caption1" color={onFill}>
        {t('cardEdit.imageSelector.yourPhoto')}
      </OrvikText>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { alignItems: 'center' },
  slot: { alignItems: 'center', justifyContent: 'center' },
  badge: { position: 'absolute' },
});
