/** The front of one level: what it gives, its stamps, and what is still missing. */

import { LinearGradient } from 'expo-linear-gradient';
import { useEffect } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated, { interpolate, type SharedValue, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import type { Translate } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatDateTime } from '@/core/time/formatDateTime';
import { happened } from '@/core/time/happened';
import { isOver } from '@/core/time/period';
import { selectRewardHeroImageUrl } from '@/data/records/pictures';
import type { RewardInstance } from '@/data/records/rewards/rewardInstance';
import { PosterFace } from '@/offers/PosterFace';
import { TearLine } from '@/offers/TearLine';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { IMAGES } from '@/shared/ui/images/pictures';
import type { FlipTouch } from '@/shared/ui/motion/flipGeometry';
import { useSectionStyle, useStaggerEntrance } from '@/shared/ui/motion/useStaggerEntrance';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { levelName } from '../rules/levels';
import { readStampRules } from '../rules/stampRules';
import { formatMoney, worthOfLevel } from '../rules/values';
import { type LevelVoucher, type Vouchers, voucherOfLevel } from '../rules/vouchers';
import { Glint } from './Glint';
import { GREEN } from './inks';
import { StampGrid } from './StampGrid';
import { urgeOn } from './urging';

export interface LevelProps {
  readonly reward: RewardInstance;
  readonly levelIndex: number;
  readonly vouchers: Vouchers;
  readonly now: Date;
  readonly currency?: string;
  readonly width: number;
  readonly height: number;
  /** The page in front. */
  readonly isActive: boolean;
  /** When the person last looked at the card. */
  readonly seenUntil: Date | null;
  readonly onVoucher: (offerId: string) => void;
}

interface RewardFrontProps extends LevelProps {
  readonly onTurn: (touch?: FlipTouch) => void;
}

/** Below it the stamps make room for the words. */
const SMALL_CARD = 500;
const SOON_MS = 7 * 86_400_000;

type Status = 'completed' | 'current' | 'locked' | 'over';

function statusOf(reward: RewardInstance, levelIndex: number): Status {
  const status = reward.getLevelStatus(levelIndex);
  return status !== 'completed' && reward.isExpired ? 'over' : status;
}

const day = (time: Date): string => formatDateTime(time).format('lyx');

/** Until when a voucher can be used, or since when it can't any more. */
function voucherTime({ status, redeemedAt, endTime }: LevelVoucher, now: Date, t: Translate): string | undefined {
  if (status === 'redeemed') return redeemedAt && t('offer.time.redeemedOn', { date: day(redeemedAt) });
  if (!endTime) return undefined;
  if (isOver(endTime, now)) return t('offer.time.expiredOn', { date: day(endTime) });
  // Taken back before its time.
  if (status === 'expired') return undefined;
  return endTime.getTime() - now.getTime() < SOON_MS
    ? t('offer.time.expiringIn', { date: formatDateTime(endTime).fromNow() })
    : t('offer.time.expiresOn', { date: day(endTime) });
}

interface Said {
  /** Over the picture, below what the card is filled for. */
  readonly subtitle?: string;
  /** Below the stamps. */
  readonly title?: string;
  /** In the card's last line. */
  readonly note?: string;
}

function describe(
  { reward, levelIndex, now, currency }: LevelProps,
  status: Status,
  voucher: LevelVoucher | undefined,
  t: Translate,
): Said {
  const { instance } = reward;
  const level = instance.levels[levelIndex];
  const { perStamp } = readStampRules(instance.qualifiers) ?? { perStamp: 0 };
  const amount = perStamp > 0 ? formatMoney(perStamp, currency) : undefined;
  const [collected, required] = [reward.getCollectedStamps(levelIndex), reward.getRequiredStamps(levelIndex)];
  const { endTime } = instance;
  if (voucher) {
    const since = level?.completedAt && happened(level.completedAt).fromNow();
    return {
      subtitle: since ? t('rewards.card.completedAgo', { time: since }) : t('rewards.card.completed'),
      title: voucher.status === 'redeemed' ? t('rewards.card.youRedeemed') : t('rewards.card.youEarned'),
      note: voucherTime(voucher, now, t),
    };
  }
  if (status === 'over') {
    const note = t('rewards.card.stampsCollected', { collected, required });
    return { subtitle: endTime ? t('offer.time.expiredOn', { date: day(endTime) }) : undefined, note };
  }
  const total = instance.levels.length;
  const place = total > 1 ? t('rewards.card.level', { number: levelIndex + 1, total }) : undefined;
  if (status === 'locked') {
    const title = t('rewards.card.unlockLevel', { number: Math.max(1, levelIndex) });
    return { subtitle: place, title, note: amount && t('rewards.card.perStamp', { amount }) };
  }
  const daysLeft = endTime ? t('rewards.card.daysLeft', { count: reward.daysRemaining }) : undefined;
  const stamps = required - collected;
  const spend = perStamp > 0 ? formatMoney(perStamp * stamps, currency) : undefined;
  const name = levelName(instance, levelIndex) || (level && worthOfLevel(level, currency)) || t('rewards.card.aReward');
  const { title, subtitle: note } = urgeOn({ stamps, name, amount, spend }, t);
  return { subtitle: [place, daysLeft].filter(Boolean).join(' · ') || undefined, title, note };
}

export function RewardFront(props: RewardFrontProps) {
  const { reward, levelIndex, vouchers, now, currency, width, height, isActive, seenUntil, onVoucher, onTurn } = props;
  const { t } = useTranslation();
  const { spacing, colors } = useTheme();
  const { instance } = reward;
  const level = instance.levels[levelIndex];
  const isSmall = height < SMALL_CARD;
  const offset = useSharedValue(0);
  const entrance = useStaggerEntrance({ sections: 2, hero: true, heroInitialScale: 1.12 });
  const { enter } = entrance;
  useEffect(enter, [enter]);
  const [stampsArrival, footArrival] = [useSectionStyle(entrance, 0), useSectionStyle(entrance, 1)];
  if (!level) return null;
  const stampsRoom = {
    gap: isSmall ? spacing.sm : spacing.md,
    paddingHorizontal: spacing.lg,
    paddingVertical: isSmall ? spacing.sm : spacing.lg,
  };
  const status = statusOf(reward, levelIndex);
  const voucher = status === 'completed' ? voucherOfLevel(reward, level, vouchers, now) : undefined;
  const { title, subtitle, note } = describe(props, status, voucher, t);
  const isUsable = voucher?.status === 'active';
  const isPast = status === 'over' || (voucher !== undefined && !isUsable);
  const paper = colors.background.elevated;
  return (
    <View style={styles.face}>
      <PosterFace
        offset={offset}
        heights={{ most: height * 0.4, least: height * 0.1 }}
        paper={paper}
        onTurn={onTurn}
        picture={
          <>
            <Animated.View style={[styles.face, entrance.heroStyle]}>
              <CachedImage
                source={{ uri: selectRewardHeroImageUrl(instance, levelIndex) }}
                placeholder={IMAGES.OFFER_REWARD_DEFAULT}
                loadingPlaceholder={null}
                cacheProfile="immutable"
                transition="fade"
                style={[styles.face, isPast && styles.past]}
              />
            </Animated.View>
            <LinearGradient
              colors={VEIL.map((opacity) => applyOpacity(paper, opacity)) as [string, string, ...string[]]}
              locations={VEIL_STOPS}
              style={FIXED_POSITION}
            />
            {isPast ? (
              <View style={[styles.tag, { top: spacing.md, right: spacing.md }]}>
                <OrvikBadge
                  size="sm"
                  color="tertiary"
                  content={t(
                    voucher?.status === 'redeemed' ? 'rewards.card.statusRedeemed' : 'rewards.card.statusExpired',
                  )}
                />
              </View>
            ) : null}
          </>
        }
        heading={
          <Heading
            title={levelName(instance, levelIndex) || worthOfLevel(level, currency) || t('rewards.card.fallbackName')}
            subtitle={subtitle}
            isSmall={isSmall}
            offset={offset}
          />
        }
      >
        <Animated.View style={[styles.stamps, stampsRoom, stampsArrival]}>
          <View style={isPast && styles.past}>
            <StampGrid
              reward={reward}
              levelIndex={levelIndex}
              room={{
                width: width - 2 * spacing.lg,
                height: height * (voucher ? 0.27 : 0.36),
                min: 40,
                max: 76,
                preferred: isSmall ? 44 : 60,
              }}
              isActive={isActive}
              seenUntil={seenUntil}
            />
          </View>
          {title ? (
            <OrvikText
              size={isSmall ? 'body1' : 'title1'}
              weight="bold"
              color={isUsable ? 'success' : 'primary'}
              style={styles.centred}
            >
              {title}
            </OrvikText>
          ) : null}
        </Animated.View>
      </PosterFace>
      <TearLine />
      <Animated.View style={[{ paddingHorizontal: spacing.lg, paddingBottom: spacing.sm }, footArrival]}>
        <TermsRow note={note} onTurn={onTurn} />
        {voucher ? <VoucherButton voucher={voucher} onVoucher={onVoucher} /> : null}
      </Animated.View>
      {isUsable && isActive ? <Glint width={width} /> : null}
    </View>
  );
}

/** How much of the card's colour lies over the picture, from top to bottom: it runs out into the paper. */
const VEIL = [0, 0.1, 0.72, 0.95, 1] as const;
const VEIL_STOPS = [0, 0.2, 0.5, 0.85, 1] as const;

interface HeadingProps {
  readonly title: string;
  readonly subtitle?: string;
  readonly isSmall: boolean;
  readonly offset: SharedValue<number>;
}

/** What the stamps are for. It fades as the card is scrolled, the smaller words first. */
function Heading({ title, subtitle, isSmall, offset }: HeadingProps) {
  const { spacing } = useTheme();
  const titleFade = useAnimatedStyle(() => ({ opacity: interpolate(offset.value, [40, 100], [1, 0], 'clamp') }));
  const subtitleFade = useAnimatedStyle(() => ({ opacity: interpolate(offset.value, [0, 40], [1, 0], 'clamp') }));
  return (
    <View style={{ paddingHorizontal: spacing.lg, paddingTop: spacing.xxl }}>
      <Animated.View style={titleFade}>
        <OrvikText
          size={isSmall ? 'heading3' : 'display2'}
          weight="bold"
          numberOfLines={3}
          accessibilityRole="header"
          style={styles.centred}
        >
          {title}
        </OrvikText>
      </Animated.View>
      {subtitle ? (
        <Animated.View style={subtitleFade}>
          <OrvikText size={isSmall ? 'caption2' : 'body2'} style={styles.centred}>
            {subtitle}
          </OrvikText>
        </Animated.View>
      ) : null}
    </View>
  );
}

function TermsRow({ note, onTurn }: { readonly note?: string } & Pick<RewardFrontProps, 'onTurn'>) {
  const { t } = useTranslation();
  const { size, spacing } = useTheme();
  return (
    <View style={[styles.row, { minHeight: size.m44, gap: spacing.md }]}>
      <OrvikText size="caption2" color="secondary" numberOfLines={2} style={styles.face}>
        {note ?? ''}
      </OrvikText>
      <Pressable
        accessibilityRole="button"
        onPress={onTurn}
        style={[styles.row, { height: size.m44, gap: spacing.xxs }]}
      >
        <OrvikText size="caption2" weight="bold">
          {t('offer.front.terms')}
        </OrvikText>
        <OrvikIcon name="chevron_right" type="material" size="body2" color="secondary" accessible={false} />
      </Pressable>
    </View>
  );
}

function VoucherButton({ voucher, onVoucher }: { readonly voucher: LevelVoucher } & Pick<LevelProps, 'onVoucher'>) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const { offerId, canOpen, status } = voucher;
  if (offerId && canOpen) {
    return (
      <OrvikButton
        title={t('buttons.view')}
        color={status === 'active' ? GREEN.fill : 'secondary'}
        onPress={() => onVoucher(offerId)}
        style={{ marginBottom: spacing.sm }}
      />
    );
  }
  if (status !== 'active') return null;
  return (
    <OrvikText size="caption2" color="secondary" style={[styles.centred, { paddingBottom: spacing.md }]}>
      {t('rewards.card.onItsWay')}
    </OrvikText>
  );
}

const styles = StyleSheet.create({
  face: { flex: 1 },
  past: { opacity: 0.55 },
  tag: { position: 'absolute' },
  centred: { textAlign: 'center' },
  stamps: { flexGrow: 1, justifyContent: 'center' },
  row: { flexDirection: 'row', alignItems: 'center' },
});
