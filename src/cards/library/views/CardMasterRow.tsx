import { memo, useMemo, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { CardFront } from '@/cards/CardFront';
import { getNameBeside } from '@/cards/cardNames';
import { preloadCardImages } from '@/cards/face/preloading';
import { getCardMasterPreviewData } from '@/cards/face/renderData';
import { CardSize, useCardSize } from '@/cards/presentation/useCardSize';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useRealmObject } from '@/data/hooks/live';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { useTouchFeedback } from '@/shared/ui/motion/useTouchFeedback';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { isNewCard } from '../ranking/featured';

interface CardMasterRowProps {
  readonly masterId: string;
  readonly onPress: (masterId: string) => void;
}

/** A card that nobody has yet, as one line of a list. */
export const CardMasterRow = memo(function CardMasterRow({ masterId, onPress }: CardMasterRowProps) {
  const { t } = useTranslation();
  const { spacing, size, isNarrow } = useTheme();
  const slot = useCardSize(CardSize.SMALL);
  const master = useRealmObject<CardMaster>('CardMaster', masterId);
  const data = useMemo(() => master && getCardMasterPreviewData(master), [master]);
  const [shownAt] = useState(() => Date.now());
  /** The next screen shows it large. */
  const preloadFront = () => preloadCardImages([master?.images[0]?.front], 'high');
  const touch = useTouchFeedback({
    enableFrameMeasurement: false,
    enableHaptic: false,
    onPress: () => {
      preloadFront();
      onPress(masterId);
    },
  });
  if (!master || !data) return null;

  const { cardName, image } = data;
  const brandName = getNameBeside(data.brandName, cardName);
  // The small picture is large enough here.
  const face = { id: masterId, image: { ...image, source: image.preview ?? image.source, preview: undefined } };
  return (
    <Pressable
      testID="cardlist-card-small"
      accessibilityRole="button"
      accessibilityHint={t('card.list.cardItemHint')}
      onPress={touch.handlePress}
      onPressIn={() => {
        preloadFront();
        touch.handlePressIn();
      }}
      onPressOut={touch.handlePressOut}
      style={{ paddingHorizontal: spacing.xl, paddingVertical: spacing.sm, minHeight: size.minHeight }}
    >
      <Animated.View style={[styles.line, { gap: spacing.md }, touch.animatedStyle]}>
        <View style={slot}>
          <CardFront data={face} slotSize={slot} />
          {isNewCard(master, shownAt) && (
            <OrvikBadge size="xs" color="brand" content={t('cardLibrary.badgesNew')} style={styles.badge} />
          )}
        </View>
        <View style={[styles.names, { gap: spacing.xxs }]}>
          {brandName ? (
            <OrvikText size="caption2" color="tertiary" numberOfLines={1}>
              {brandName}
            </OrvikText>
          ) : null}
          <OrvikText
            size="body2"
            numberOfLines={isNarrow ? 3 : 1}
            adjustsFontSizeToFit={isNarrow}
            minimumFontScale={0.7}
          >
            {cardName}
          </OrvikText>
        </View>
      </Animated.View>
    </Pressable>
  );
});
CardMasterRow.displayName = 'CardMasterRow';

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center' },
  names: { flex: 1 },
  badge: { position: 'absolute', top: -6, right: -6 },
});
