/** The best cards of a category, and the way to all of them. */
import { memo, useState } from 'react';
import { ScrollView, StyleSheet, TouchableOpacity, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useWindowSize } from '@/platform/windowSize';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { DiscoverCategory } from '../ranking/affinity';
import type { CategoryCards } from '../ranking/categoryCards';
import { isNewCard } from '../ranking/featured';
import { MorphCard, type MorphCardProps } from './MorphCard';
import { getTileSize } from './measures';

const MOST_SHOWN = 10;

interface CategoryRowProps extends CategoryCards {
  readonly category: DiscoverCategory;
  readonly isScrollEnabled: boolean;
  readonly isHeaderDisabled: boolean;
  readonly onCardPress: MorphCardProps['onPress'];
  readonly onSeeAllPress: (category: DiscoverCategory) => void;
}

export const CategoryRow = memo(function CategoryRow({
  category,
  results,
  count,
  isScrollEnabled,
  isHeaderDisabled,
  onCardPress,
  onSeeAllPress,
}: CategoryRowProps) {
  const { t } = useTranslation();
  const { colors, spacing, size } = useTheme();
  const slot = getTileSize(useWindowSize().width);
  const [shownAt] = useState(() => Date.now());
  return (
    <View style={{ marginBottom: spacing.xl }}>
      <TouchableOpacity
        accessibilityRole="button"
        accessibilityHint={t('cardLibrary.seeAll')}
        disabled={isHeaderDisabled}
        onPress={() => onSeeAllPress(category)}
        style={[styles.header, { minHeight: size.minHeight, paddingHorizontal: spacing.xl, gap: spacing.sm }]}
      >
        <OrvikText weight="bold" numberOfLines={1} style={styles.title}>
          {category.title}
        </OrvikText>
        <View
          aria-hidden
          style={[styles.count, { backgroundColor: colors.neutral.level3, paddingHorizontal: spacing.sm }]}
        >
          <OrvikText size="caption1" weight="bold" color="secondary">
            {`${count}`}
          </OrvikText>
        </View>
        <View style={styles.space} />
        <OrvikIcon name="chevron_right" type="material" size="title1" color="tertiary" />
      </TouchableOpacity>
      <ScrollView
        horizontal
        scrollEnabled={isScrollEnabled}
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={{ paddingHorizontal: spacing.xl, gap: spacing.md }}
      >
        {results.slice(0, MOST_SHOWN).map((card) => (
          <MorphCard
            key={card.id}
            card={card}
            sourceId={`category:${category.key}:${card.id}`}
            slot={slot}
            isNew={isNewCard(card, shownAt)}
            enableHaptic={false}
            onPress={onCardPress}
          />
        ))}
      </ScrollView>
    </View>
  );
});
CategoryRow.displayName = 'CategoryRow';

const styles = StyleSheet.create({
  header: { flexDirection: 'row', alignItems: 'center' },
  title: { flexShrink: 1 },
  count: { borderRadius: 999, paddingVertical: 2 },
  space: { flex: 1 },
});
