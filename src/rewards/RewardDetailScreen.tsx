/** A stamp card, each of its levels a page. */
import { type NavigationProp, type ParamListBase, useNavigation, useRoute } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { getField, getText } from '@/core/util/objects';
import type { RewardInstance } from '@/data/records/rewards/rewardInstance';
import { useWindowSize } from '@/platform/windowSize';
import { useDoNotDisturb } from '@/shared/ui/browser/useDoNotDisturb';
import { Header } from '@/shared/ui/headers/Header';
import { useCarouselLayout } from '@/shared/ui/motion/useCarouselLayout';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { useTargetReady } from '@/shared/ui/navigation/useTargetReady';
import { PageDots } from '@/shared/ui/pager/PageDots';
import { Pager, type PagerHandle } from '@/shared/ui/pager/Pager';
import { unreachable } from '@/shared/ui/primitives/unreachable';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { RewardCard } from './card/RewardCard';
import { useRewardWithVouchers } from './hooks/rewardsWithVouchers';
import { useBrand } from './hooks/useBrand';
import { Nothing } from './list/Nothing';
import { rewardName } from './rules/levels';
import type { Vouchers } from './rules/vouchers';

const EMITTER = 'RewardDetailScreen';
const log = logger(EMITTER);

/** The person looks at it, also at stamps that come meanwhile. */
function useSeen({ instance }: RewardInstance): void {
  const { id } = instance;
  const stamps = instance.transactions.length;
  // biome-ignore lint/correctness/useExhaustiveDependencies: each stamp is news
  useEffect(() => {
    getPartyServices()
      .rewardService.markAsViewed(id)
      .catch((cause: unknown) => log.warn('markAsViewed failed', { id }, cause));
  }, [id, stamps]);
}

/** Tells once of each level that the person sees. */
function useLevelViews({ instance }: RewardInstance, level: number): void {
  const told = useRef(new Set<number>());
  const { id, cardId } = instance;
  const exists = level < instance.levels.length;
  useEffect(() => {
    if (!exists || told.current.has(level)) return;
    told.current.add(level);
    emitSystemEvent(Events.REWARD_VIEW, { id, cardId, level }, undefined, EMITTER);
  }, [id, cardId, level, exists]);
}

/** A push may have brought the full level alone: then its voucher is asked for, once. */
function useMissingVouchers(reward: RewardInstance, vouchers: Vouchers): void {
  const isMissing = reward.instance.levels.some(
    (level) =>
      reward.isLevelCompleted(level) &&
      !level.fullyRedeemedAt &&
      !level.offerIds.some((offerId) => vouchers.has(offerId)),
  );
  useEffect(() => {
    if (isMissing) emitSystemEvent(Events.SYNC_MODEL_REQUESTED, { models: 'Offer' }, undefined, EMITTER);
  }, [isMissing]);
}

export function RewardDetailScreen() {
  const { params } = useRoute();
  const id = getText(params, 'rewardSetId') ?? '';
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { reward, vouchers, now } = useRewardWithVouchers(id);
  const cardId = reward?.instance.cardId ?? getText(params, 'cardId');
  const { logoUrl, currency } = useBrand(cardId);
  useDoNotDisturb({ isReading: true });
  useScreenBackHandler();
  useTargetReady(getText(params, 'widgetKey') ?? 'reward');
  const name = rewardName(reward?.instance) || t('rewards.card.fallbackName');
  return (
    <View style={[styles.screen, { backgroundColor: colors.background.tertiary }]}>
      <Header kind="deeper" containerStyle={styles.clear} title={name} logoUrl={logoUrl} />
      {reward ? (
        <Levels
          key={id}
          name={name}
          reward={reward}
          vouchers={vouchers}
          now={now}
          currency={currency}
          firstLevel={getField(params, 'initialLevelIndex', 'number') ?? 0}
        />
      ) : (
        <Nothing />
      )}
    </View>
  );
}

interface LevelsProps extends Pick<Parameters<typeof RewardCard>[0], 'reward' | 'vouchers' | 'now' | 'currency'> {
  readonly name: string;
  readonly firstLevel: number;
}

function Levels({ name, firstLevel, ...shown }: LevelsProps) {
  const { reward, vouchers } = shown;
  const { instance } = reward;
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const { t } = useTranslation();
  const { width } = useWindowSize();
  const { colors, spacing } = useTheme();
  const pager = useRef<PagerHandle>(null);
  const { cardWidth, cardHeight, parallaxOffset } = useCarouselLayout();
  const [index, setIndex] = useState(() => Math.max(0, Math.min(firstLevel, instance.levels.length - 1)));
  const [seenUntil] = useState(instance.when?.viewed ?? null);
  useSeen(reward);
  useLevelViews(reward, index);
  useMissingVouchers(reward, vouchers);
  const showVoucher = (offerId: string) => navigation.navigate('OfferDetail', { offerId, cardId: instance.cardId });
  const total = instance.levels.length;
  return (
    <>
      <Pager
        ref={pager}
        items={instance.levels}
        keyOf={(_, place) => String(place)}
        renderItem={(_, place) => (
          <View {...unreachable(place !== index)} style={styles.page}>
            <RewardCard
              {...shown}
              levelIndex={place}
              width={cardWidth}
              height={cardHeight}
              isActive={place === index}
              seenUntil={seenUntil}
              onVoucher={showVoucher}
            />
          </View>
        )}
        firstIndex={index}
        onSettle={setIndex}
        width={width}
        height={cardHeight}
        parallaxOffset={parallaxOffset}
        style={{ marginTop: spacing.lg }}
      />
      <PageDots
        count={total}
        index={index}
        name={name}
        text={t('rewards.card.level', { number: index + 1, total })}
        color={colors.text.primary}
        onTurn={(place) => pager.current?.scrollTo(place)}
      />
    </>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  clear: { backgroundColor: 'transparent' },
  page: { alignItems: 'center' },
});
