/** The large cards that the library opens with, one at a time in the middle of the screen. */
import { memo, useMemo } from 'react';
import { ScrollView, StyleSheet, TouchableOpacity, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { pageSnapping } from '@/platform/pageSnapping';
import { useWindowSize } from '@/platform/windowSize';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { FeaturedCard } from '../ranking/featured';
import { MorphCard, type MorphCardProps } from './MorphCard';
import { getFeaturedCardMetrics, getSnapOffsets } from './measures';

interface FeaturedCardsProps {
  readonly cards: readonly FeaturedCard[];
  readonly isScrollEnabled: boolean;
  readonly isPressDisabled: boolean;
  readonly onCardPress: MorphCardProps['onPress'];
}

export const FeaturedCards = memo(function FeaturedCards({
  cards,
  isScrollEnabled,
  isPressDisabled,
  onCardPress,
}: FeaturedCardsProps) {
  const { t } = useTranslation();
  const theme = useTheme();
  const { spacing } = theme;
  const { width } = useWindowSize();
  const metrics = useMemo(() => getFeaturedCardMetrics(width, theme), [width, theme]);
  const { style, ...snapping } = pageSnapping.scrollTo(getSnapOffsets(cards.length, metrics));
  const { slot, gap, leftPadding, rightPadding } = metrics;
  return (
    <ScrollView
      horizontal
      {...snapping}
      style={style}
      bounces={false}
      scrollEnabled={isScrollEnabled}
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={{ paddingLeft: leftPadding, paddingRight: rightPadding, gap }}
    >
      {cards.map((card) => {
        const sourceId = `featured:${card.id}`;
        return (
          <View
            key={card.id}
            style={[pageSnapping.page, { width: slot.width, paddingTop: spacing.xs, paddingBottom: spacing.md }]}
          >
            {/* The card below says the same to a screen reader. */}
            <TouchableOpacity
              aria-hidden
              focusable={false}
              activeOpacity={0.7}
              disabled={isPressDisabled}
              onPress={() => onCardPress(card, { sourceId, width: slot.width })}
              style={{ gap: spacing.xs, marginBottom: spacing.sm }}
            >
              <OrvikText size="tip2" color="warning" weight="bold" style={styles.reason}>
                {t(`cardLibrary.reason.${card.featuredReason}`)}
              </OrvikText>
              <OrvikText size="title2" weight="bold" numberOfLines={1}>
                {card.brandShort || card.name}
              </OrvikText>
            </TouchableOpacity>
            <MorphCard card={card} sourceId={sourceId} slot={slot} onPress={onCardPress} />
          </View>
        );
      })}
    </ScrollView>
  );
});
FeaturedCards.displayName = 'FeaturedCards';

const styles = StyleSheet.create({ reason: { textTransform: 'uppercase', letterSpacing: 1.5 } });
