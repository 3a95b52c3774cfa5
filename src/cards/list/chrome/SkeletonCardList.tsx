/** The shapes of the cards that are on their way, breathing one after the other. */
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { getCardBorderRadius, SKELETON_COUNTS } from '@/cards/cardGeometry';
import { CardSize, useCardSize } from '@/cards/presentation/useCardSize';
import type { CardViewMode } from '@/cards/presentation/useCardViewModePersistence';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useCurrentPerson } from '@/data/hooks/persons';
import { Glow } from '@/shared/ui/motion/Glow';
import { useBreathing } from '@/shared/ui/motion/useBreathing';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { BIG_CARD_ROW_PADDING_V } from '../rows/BigCardRow';

const STAGGER_MS = 200;
const GLOW_PEAK = 0.25;
const LOGO = { size: 40, inset: 12 };

function BigShape({ index }: { readonly index: number }) {
  const { colors, spacing, size, fontSize } = useTheme();
  const slot = useCardSize();
  const part = { backgroundColor: colors.neutral.level3 };
  return (
    <Animated.View
      style={[
        slot,
        styles.big,
        { marginVertical: BIG_CARD_ROW_PADDING_V, borderRadius: getCardBorderRadius(slot.width) },
        { backgroundColor: colors.neutral.level2, padding: spacing.lg, gap: spacing.xs },
        useBreathing(index * STAGGER_MS),
      ]}
    >
      <Glow delay={index * STAGGER_MS} peak={GLOW_PEAK} />
      <View style={[styles.logo, part]} />
      <View style={[part, { width: size.m120, height: fontSize.body1, borderRadius: spacing.xxs }]} />
      <View style={[part, { width: size.m80, height: fontSize.caption2, borderRadius: spacing.xxs }]} />
    </Animated.View>
  );
}

function SmallShape({ index }: { readonly index: number }) {
  const { colors, spacing, size, fontSize } = useTheme();
  const slot = useCardSize(CardSize.SMALL);
  const part = { backgroundColor: colors.neutral.level2 };
  return (
    <Animated.View
      style={[
        styles.small,
        { gap: spacing.md, paddingHorizontal: spacing.xl, paddingVertical: spacing.sm },
        useBreathing(index * STAGGER_MS),
      ]}
    >
      <View style={[slot, part, { borderRadius: getCardBorderRadius(slot.width) }]} />
      <View style={[styles.names, { gap: spacing.xs }]}>
        <View style={[part, { width: size.m80, height: fontSize.caption1, borderRadius: spacing.xxs }]} />
        <View style={[part, { width: size.m100, height: fontSize.body2, borderRadius: spacing.xxs }]} />
      </View>
      <View style={[part, { width: size.m20, height: size.m20, borderRadius: size.m20 / 2 }]} />
    </Animated.View>
  );
}

interface SkeletonCardProps {
  /** Those below begin to breathe later. */
  readonly index: number;
  readonly variant?: CardViewMode;
}

export const SkeletonCard = ({ index, variant = 'big' }: SkeletonCardProps) =>
  variant === 'small' ? <SmallShape index={index} /> : <BigShape index={index} />;

const JUST_NOW_MS = 60_000;

/** Whoever has just signed up gets a first card, and not a whole list. */
function useIsNewcomer(): boolean {
  const registeredAt = useCurrentPerson()?.registeredAt;
  return Boolean(registeredAt && Date.now() - registeredAt.getTime() < JUST_NOW_MS);
}

interface SkeletonCardListProps {
  readonly paddingTop: number;
  readonly viewMode: CardViewMode;
}

export function SkeletonCardList({ paddingTop, viewMode }: SkeletonCardListProps) {
  const { t } = useTranslation();
  const isNewcomer = useIsNewcomer();
  const count = viewMode === 'small' ? SKELETON_COUNTS.SMALL : SKELETON_COUNTS.BIG;
  return (
    <View
      accessible
      accessibilityRole="progressbar"
      accessibilityLabel={t('card.list.loading')}
      style={[styles.list, { paddingTop }]}
    >
      {Array.from({ length: isNewcomer ? 1 : count }, (_, place) => place).map((place) => (
        <SkeletonCard key={place} index={place} variant={viewMode} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1, overflow: 'hidden' },
  big: { alignSelf: 'center', justifyContent: 'flex-end', overflow: 'hidden' },
  logo: {
    position: 'absolute',
    top: LOGO.inset,
    left: LOGO.inset,
    width: LOGO.size,
    height: LOGO.size,
    borderRadius: LOGO.size / 2,
  },
  small: { flexDirection: 'row', alignItems: 'center' },
  names: { flex: 1 },
});
