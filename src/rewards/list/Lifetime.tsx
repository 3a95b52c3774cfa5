/** What the brand has given over the years, over its picture until the stamp cards come up. */

import { LinearGradient } from 'expo-linear-gradient';
import { type LayoutChangeEvent, StyleSheet } from 'react-native';
import Animated, { interpolate, type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { useTranslation } from '@/core/i18n/useTranslation';
import { sumOf } from '@/core/util/numbers';
import { getField } from '@/core/util/objects';
import { useWidgetDataByCard } from '@/data/hooks/widgetData';
import type { RewardInstance } from '@/data/records/rewards/rewardInstance';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { RewardSections } from '../rules/sections';
import { earnedWith, formatMoney, stillToEarn } from '../rules/values';

interface Earned {
  readonly cardId: string;
  readonly sections: RewardSections;
  readonly currency?: string;
}

/** In money where the server or the cards tell it, else in rewards. What has ended can't be earned any more. */
function useLifetime({ cardId, sections, currency }: Earned) {
  const { t } = useTranslation();
  const data = useWidgetDataByCard(cardId).find(({ key }) => key === 'reward')?.data;
  const told = getField(data, 'lifetimeEarned', 'number');
  const open = sections.keepEarning.map(({ reward }) => reward);
  const all = [...open, ...[...sections.ready, ...sections.history].map(({ reward }) => reward)];
  const earned = told ?? sumOf(all.map(earnedWith));
  const remaining =
    told === undefined ? sumOf(open.map(stillToEarn)) : (getField(data, 'potentialEarnings', 'number') ?? 0);
  if (earned > 0 || remaining > 0) {
    const amount = formatMoney(remaining, currency);
    const more = remaining > 0 ? t('rewards.lifetimeHero.standToEarnMore', { amount }) : undefined;
    return { value: formatMoney(earned, currency), size: 'display6', more } as const;
  }
  const full = (reward: RewardInstance) =>
    reward.instance.levels.filter((level) => reward.isLevelCompleted(level)).length;
  const completed = sumOf(all.map(full));
  const left = sumOf(open.map((reward) => reward.instance.levels.length - full(reward)));
  return {
    value: completed > 0 ? t('rewards.lifetimeHero.rewardsEarned', { count: completed }) : '0',
    size: 'display5',
    more: left > 0 ? t('rewards.lifetimeHero.moreToEarn', { count: left }) : undefined,
  } as const;
}

interface LifetimeProps extends Earned {
  /** Where it begins at the earliest, and the height that it fills from below. */
  readonly place: { readonly top: number; readonly minHeight: number };
  /** The colour that the picture runs out into. */
  readonly ground: string;
  /** Of the stamp cards that scroll below it. */
  readonly offset: SharedValue<number>;
  readonly onLayout: (event: LayoutChangeEvent) => void;
}

export function Lifetime({ place, ground, offset, onLayout, ...earned }: LifetimeProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const { value, size, more } = useLifetime(earned);
  const leaving = useAnimatedStyle(() => ({
    opacity: interpolate(offset.value, [0, 80], [1, 0], 'clamp'),
    transform: [{ translateY: interpolate(offset.value, [0, 120], [0, -20], 'clamp') }],
  }));
  return (
    <Animated.View
      pointerEvents="none"
      onLayout={onLayout}
      style={[styles.words, place, { paddingHorizontal: spacing.xl }, leaving]}
    >
      <LinearGradient
        colors={[applyOpacity(ground, 0), applyOpacity(ground, 0.6), applyOpacity(ground, 0)]}
        style={FIXED_POSITION}
      />
      <OrvikText size="caption2" weight="bold" style={styles.eyebrow}>
        {t('rewards.lifetimeHero.lifetimeEarned')}
      </OrvikText>
      <OrvikText
        size={size}
        weight="800"
        color="emphasis"
        numberOfLines={1}
        adjustsFontSizeToFit
        minimumFontScale={0.4}
      >
        {value}
      </OrvikText>
      {more ? <OrvikText size="body2">{more}</OrvikText> : null}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  words: { position: 'absolute', left: 0, right: 0, justifyContent: 'flex-end' },
  eyebrow: { textTransform: 'uppercase', letterSpacing: 0.8 },
});
