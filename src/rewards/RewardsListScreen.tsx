/** All stamp cards of a card: what to fill next, what can be used, and what was. */
import {
  type NavigationProp,
  type ParamListBase,
  StackActions,
  useFocusEffect,
  useNavigation,
  useRoute,
} from '@react-navigation/native';
import { type ReactNode, useLayoutEffect, useMemo, useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { type AnimatedStyle, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getText } from '@/core/util/objects';
import type { RewardInstance } from '@/data/records/rewards/rewardInstance';
import { useAnimatedScrollHandler } from '@/platform/scrolling';
import { useWindowSize } from '@/platform/windowSize';
import { useDoNotDisturb } from '@/shared/ui/browser/useDoNotDisturb';
import { Header } from '@/shared/ui/headers/Header';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { useSectionStyle, useStaggerEntrance } from '@/shared/ui/motion/useStaggerEntrance';
import { useTargetReady } from '@/shared/ui/navigation/useTargetReady';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { getContrastMode } from '@/shared/ui/theme/colors';
import { FIXED_TOP_POSITION, OVER_CONTENT } from '@/shared/ui/theme/layout';
import { ForcedTheme, useTheme } from '@/shared/ui/theme/ThemeProvider';
import { useRewardsOfCard } from './hooks/rewardsWithVouchers';
import { useBrand } from './hooks/useBrand';
import { BrandGround } from './list/BrandGround';
import { HistoryCard, ReadyCard } from './list/EarnedCards';
import { KeepEarningCard } from './list/KeepEarningCard';
import { Lifetime } from './list/Lifetime';
import { Nothing } from './list/Nothing';
import { onlyFreshReward, type RewardSections, sortRewards } from './rules/sections';

export function RewardsListScreen() {
  const { params } = useRoute();
  const [cardId, widgetKey] = [getText(params, 'cardId') ?? '', getText(params, 'widgetKey') ?? 'reward'];
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const { colors } = useTheme();
  const { rewards, vouchers, now } = useRewardsOfCard(cardId);
  const brand = useBrand(cardId);
  useDoNotDisturb({ isReading: true });
  useScreenBackHandler();
  useTargetReady(widgetKey);

  const sections = useMemo(() => sortRewards(rewards, vouchers, now), [rewards, vouchers, now]);
  const [only] = useState(() => onlyFreshReward(rewards, sections));
  useLayoutEffect(() => {
    if (!only) return;
    const detail = { rewardSetId: only.reward.instance.id, initialLevelIndex: only.levelIndex, cardId, widgetKey };
    navigation.dispatch(StackActions.replace('RewardDetail', detail));
  }, [only, cardId, widgetKey, navigation]);
  if (only) return null;

  const open = (reward: RewardInstance, initialLevelIndex: number) =>
    navigation.navigate('RewardDetail', { rewardSetId: reward.instance.id, initialLevelIndex, cardId, widgetKey });
  const ground = brand.ground ?? colors.background.primary;
  return (
    <ForcedTheme mode={getContrastMode(ground)}>
      <StampCards cardId={cardId} sections={sections} brand={brand} ground={ground} onOpen={open} />
    </ForcedTheme>
  );
}

interface StampCardsProps {
  readonly cardId: string;
  readonly sections: RewardSections;
  readonly brand: ReturnType<typeof useBrand>;
  readonly ground: string;
  readonly onOpen: (reward: RewardInstance, levelIndex: number) => void;
}

/** Shares of the window: where the cards begin at the earliest, and how far the picture reaches. */
const ANCHOR = 0.4;
const PICTURE = 0.7;

function StampCards({ cardId, sections, brand, ground, onOpen }: StampCardsProps) {
  const { t } = useTranslation();
  const { spacing, size } = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const { height } = useWindowSize();
  const offset = useSharedValue(0);
  const onScroll = useAnimatedScrollHandler({
    onScroll: ({ contentOffset }) => {
      'worklet';
      offset.value = contentOffset.y;
    },
  });
  const entrance = useStaggerEntrance({ sections: 3, hero: true });
  useFocusEffect(entrance.enter);
  const arrivals = [useSectionStyle(entrance, 0), useSectionStyle(entrance, 1), useSectionStyle(entrance, 2)] as const;

  const anchor = Math.round(height * ANCHOR);
  const bar = (top || spacing.md) + size.headerBar;
  const lifetime = { top: bar, minHeight: Math.max(0, Math.round(anchor * 1.16) - top - bar) };
  const [lifetimeHeight, setLifetimeHeight] = useState(lifetime.minHeight);

  const { keepEarning, ready, history } = sections;
  const { currency, color: brandColor } = brand;
  const shared = { currency, onPress: onOpen };
  const isEmpty = keepEarning.length + ready.length + history.length === 0;
  const paddingTop = Math.max(anchor, bar + lifetimeHeight + spacing.md) + spacing.xxl;
  // The cards pass over the title, which can be read through them.
  const untilTitle = paddingTop - bar;
  const title = useAnimatedStyle(() => ({
    opacity: Math.max(0, Math.min(1, (untilTitle - offset.value) / spacing.xl)),
  }));
  return (
    <View style={[styles.screen, { backgroundColor: ground }]}>
      <BrandGround
        pictureUrl={brand.heroUrl}
        color={ground}
        height={Math.round(height * PICTURE)}
        offset={offset}
        entrance={entrance.heroStyle}
      />
      {/* Below the cards, which pass below the way out. */}
      <View style={FIXED_TOP_POSITION}>
        <Header
          kind="over"
          title={t('rewards.listScreen.title')}
          onLeave={null}
          containerStyle={styles.clear}
          titleRowAnimatedStyle={title}
        />
      </View>
      {isEmpty ? (
        <Nothing />
      ) : (
        <>
          <Lifetime
            cardId={cardId}
            sections={sections}
            currency={currency}
            place={lifetime}
            ground={ground}
            offset={offset}
            onLayout={({ nativeEvent }) => setLifetimeHeight(nativeEvent.layout.height)}
          />
          <Animated.ScrollView
            onScroll={onScroll}
            scrollEventThrottle={16}
            showsVerticalScrollIndicator={false}
            contentContainerStyle={{
              paddingHorizontal: spacing.xl,
              paddingTop,
              paddingBottom: bottom + spacing.xl,
            }}
          >
            <Section arrival={arrivals[0]}>
              {keepEarning.map((item) => (
                <KeepEarningCard
                  key={item.reward.instance.id}
                  item={item}
                  brandColor={brandColor}
                  isOnly={keepEarning.length === 1}
                  {...shared}
                />
              ))}
            </Section>
            <Section title={t('rewards.listScreen.sectionAvailable')} arrival={arrivals[1]}>
              {ready.map((item) => (
                <ReadyCard key={item.reward.instance.id} item={item} {...shared} />
              ))}
            </Section>
            <Section title={t('rewards.listScreen.sectionHistory')} arrival={arrivals[2]}>
              {history.map((item) => (
                <HistoryCard key={item.reward.instance.id} item={item} {...shared} />
              ))}
            </Section>
          </Animated.ScrollView>
        </>
      )}
      <View pointerEvents="box-none" style={OVER_CONTENT}>
        <Header kind="over" containerStyle={styles.clear} />
      </View>
    </View>
  );
}

interface SectionProps {
  readonly title?: string;
  readonly arrival: AnimatedStyle<ViewStyle>;
  readonly children: readonly ReactNode[];
}

function Section({ title, arrival, children }: SectionProps) {
  const { spacing } = useTheme();
  if (children.length === 0) return null;
  return (
    <Animated.View style={[{ gap: spacing.md, paddingBottom: spacing.xl }, arrival]}>
      {title ? (
        <OrvikText size="caption1" weight="600" color="tertiary" accessibilityRole="header" style={styles.title}>
          {title}
        </OrvikText>
      ) : null}
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  clear: { backgroundColor: 'transparent' },
  title: { letterSpacing: 0.8 },
});
