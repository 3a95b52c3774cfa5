/** All stamp cards of a card: what to fill next, what can be used, and what was. */
import {
  type NavigationProp,
  type ParamListBase,
  StackActions,
  useNavigation,
  useRoute,
} from '@react-navigation/native';
import { LinearGradient } from 'expo-linear-gradient';
import { type ReactNode, useLayoutEffect, useMemo, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getField, getText } from '@/core/util/objects';
import { useWidgetDataByCard } from '@/data/hooks/widgetData';
import type { RewardInstance } from '@/data/records/rewards/rewardInstance';
import { useDoNotDisturb } from '@/shared/ui/browser/useDoNotDisturb';
import { BrandTitle } from '@/shared/ui/headers/BrandTitle';
import { Header } from '@/shared/ui/headers/Header';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { IMAGES } from '@/shared/ui/images/pictures';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { useTargetReady } from '@/shared/ui/navigation/useTargetReady';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { FIXED_POSITION, OVER_CONTENT } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { useBrand } from './hooks/useBrand';
import { useRewardsOfCard } from './hooks/useRewards';
import { HistoryCard, ReadyCard } from './list/EarnedCards';
import { KeepEarningCard } from './list/KeepEarningCard';
import { Nothing } from './list/Nothing';
import { onlyFreshReward, type RewardSections, sortRewards } from './rules/sections';
import { earnedWith, formatMoney, stillToEarn } from './rules/values';

export function RewardsListScreen() {
  const { params } = useRoute();
  const [cardId, widgetKey] = [getText(params, 'cardId') ?? '', getText(params, 'widgetKey') ?? 'reward'];
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const { t } = useTranslation();
  const { colors, spacing, size } = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const { rewards, vouchers, now } = useRewardsOfCard(cardId);
  const { logoUrl, heroUrl, currency } = useBrand(cardId);
  useDoNotDisturb({ isReading: true });
  useScreenBackHandler();
  useTargetReady(widgetKey);

  const sections = useMemo(() => sortRewards(rewards, vouchers, now), [rewards, vouchers, now]);
  const { keepEarning, ready, history } = sections;
  const [only] = useState(() => onlyFreshReward(rewards, sections));
  useLayoutEffect(() => {
    if (!only) return;
    const detail = { rewardSetId: only.reward.instance.id, initialLevelIndex: only.levelIndex, cardId, widgetKey };
    navigation.dispatch(StackActions.replace('RewardDetail', detail));
  }, [only, cardId, widgetKey, navigation]);
  if (only) return null;

  const open = (reward: RewardInstance, initialLevelIndex: number) =>
    navigation.navigate('RewardDetail', { rewardSetId: reward.instance.id, initialLevelIndex, cardId, widgetKey });
  const shared = { currency, onPress: open };
  const isEmpty = keepEarning.length + ready.length + history.length === 0;
  return (
    <View style={[styles.screen, { backgroundColor: colors.background.primary }]}>
      <View pointerEvents="box-none" style={OVER_CONTENT}>
        <Header
          fogGradient
          title={<BrandTitle text={t('rewards.listScreen.title')} logoUrl={logoUrl} />}
          leftButton={{ icon: { name: 'close', type: 'material' } }}
        />
      </View>
      {isEmpty ? (
        <Nothing />
      ) : (
        <ScrollView
          showsVerticalScrollIndicator={false}
          contentContainerStyle={{
            gap: spacing.xl,
            paddingHorizontal: spacing.lg,
            paddingTop: (top || spacing.md) + size.headerBar + spacing.sm,
            paddingBottom: bottom + spacing.xl,
          }}
        >
          <Lifetime cardId={cardId} sections={sections} pictureUrl={heroUrl} currency={currency} />
          <Section>
            {keepEarning.map((item) => (
              <KeepEarningCard key={item.reward.instance.id} item={item} {...shared} />
            ))}
          </Section>
          <Section title={t('rewards.listScreen.sectionAvailable')}>
            {ready.map((item) => (
              <ReadyCard key={item.reward.instance.id} item={item} {...shared} />
            ))}
          </Section>
          <Section title={t('rewards.listScreen.sectionHistory')}>
            {history.map((item) => (
              <HistoryCard key={item.reward.instance.id} item={item} {...shared} />
            ))}
          </Section>
        </ScrollView>
      )}
    </View>
  );
}

function Section({ title, children }: { readonly title?: string; readonly children: readonly ReactNode[] }) {
  const { spacing } = useTheme();
  if (children.length === 0) return null;
  return (
    <View style={{ gap: spacing.md }}>
      {title ? (
        <OrvikText size="caption1" weight="bold" color="secondary" accessibilityRole="header" style={styles.title}>
          {title}
        </OrvikText>
      ) : null}
      {children}
    </View>
  );
}

interface LifetimeProps {
  readonly cardId: string;
  readonly sections: RewardSections;
  readonly pictureUrl?: string;
  readonly currency?: string;
}

const sumOf = (amounts: readonly number[]): number => amounts.reduce((sum, amount) => sum + amount, 0);

/** In money where the server or the cards tell it, else in rewards. What has ended can't be earned any more. */
function useLifetime({ cardId, sections, currency }: LifetimeProps): {
  readonly value: string;
  readonly more?: string;
} {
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
    return { value: formatMoney(earned, currency), more };
  }
  const full = (reward: RewardInstance) =>
    reward.instance.levels.filter((level) => reward.isLevelCompleted(level)).length;
  const completed = sumOf(all.map(full));
  const left = sumOf(open.map((reward) => reward.instance.levels.length - full(reward)));
  return {
    value: completed > 0 ? t('rewards.lifetimeHero.rewardsEarned', { count: completed }) : '0',
    more: left > 0 ? t('rewards.lifetimeHero.moreToEarn', { count: left }) : undefined,
  };
}

const VEIL = ['rgba(0, 0, 0, 0.25)', 'rgba(0, 0, 0, 0.72)'] as const;

/** What the brand has given over the years, on its own picture. */
function Lifetime(props: LifetimeProps) {
  const { t } = useTranslation();
  const { spacing, borderRadius } = useTheme();
  const { value, more } = useLifetime(props);
  return (
    <View style={[styles.hero, { borderRadius: borderRadius.xl, padding: spacing.lg }]}>
      <CachedImage
        source={{ uri: props.pictureUrl }}
        placeholder={IMAGES.OFFER_REWARD_DEFAULT}
        transition="fade"
        style={FIXED_POSITION}
      />
      <LinearGradient colors={VEIL} style={FIXED_POSITION} />
      <OrvikText size="caption2" weight="bold" color="#FFFFFF">
        {t('rewards.lifetimeHero.lifetimeEarned')}
      </OrvikText>
      <OrvikText
        size="display4"
        weight="bold"
        color="#FFFFFF"
        numberOfLines={1}
        adjustsFontSizeToFit
        minimumFontScale={0.5}
      >
        {value}
      </OrvikText>
      {more ? (
        <OrvikText size="body2" color="#FFFFFF">
          {more}
        </OrvikText>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  title: { letterSpacing: 0.8 },
  hero: { minHeight: 180, overflow: 'hidden', justifyContent: 'flex-end' },
});
