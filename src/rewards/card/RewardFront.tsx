/** The front of one level: what it gives, its stamps, and what is still missing. */
import { Pressable, StyleSheet, View } from 'react-native';
import { useSharedValue } from 'react-native-reanimated';
import type { Translate } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatDateTime } from '@/core/time/formatDateTime';
import { happened } from '@/core/time/happened';
import { selectRewardHeroImageUrl } from '@/data/records/pictures';
import type { RewardInstance } from '@/data/records/rewards/rewardInstance';
import { OFFER_ASPECT_RATIO } from '@/offers/cardMeasures';
import { PosterFace } from '@/offers/PosterFace';
import { TearLine } from '@/offers/TearLine';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { IMAGES } from '@/shared/ui/images/pictures';
import type { FlipTouch } from '@/shared/ui/motion/flipGeometry';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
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
  if (endTime < now) return t('offer.time.expiredOn', { date: day(endTime) });
  // Taken back before its time.
  if (status === 'expired') return undefined;
  return endTime.getTime() - now.getTime() < SOON_MS
    ? t('offer.time.expiringIn', { date: formatDateTime(endTime).fromNow() })
    : t('offer.time.expiresOn', { date: day(endTime) });
}

interface Said {
  readonly title: string;
  readonly subtitle?: string;
  /** In the card's last line. */
  readonly time?: string;
}

function describe(
  { reward, levelIndex, now, currency }: LevelProps,
  status: Status,
  voucher: LevelVoucher | undefined,
  t: Translate,
): Said {
  const { instance } = reward;
  const { perStamp } = readStampRules(instance.qualifiers) ?? { perStamp: 0 };
  const amount = perStamp > 0 ? formatMoney(perStamp, currency) : undefined;
  const [collected, required] = [reward.getCollectedStamps(levelIndex), reward.getRequiredStamps(levelIndex)];
  const { endTime } = instance;
  const ended = endTime && endTime <= now ? t('offer.time.expiredOn', { date: day(endTime) }) : undefined;
  if (voucher) {
    const isUsed = voucher.status === 'redeemed';
    const { completedAt } = instance.levels[levelIndex] ?? {};
    const since = completedAt && t('rewards.card.completedAgo', { time: happened(completedAt).fromNow() });
    return {
      title: isUsed ? t('rewards.card.youRedeemed') : t('rewards.card.youEarned'),
      subtitle: since || t('rewards.card.completed'),
      time: voucherTime(voucher, now, t),
    };
  }
  if (status === 'over') return { title: t('rewards.card.stampsCollected', { collected, required }), time: ended };
  if (status === 'locked') {
    const number = Math.max(1, levelIndex);
    return {
      title: t('rewards.card.unlockLevel', { number }),
      subtitle: amount && t('rewards.card.perStamp', { amount }),
    };
  }
  const stamps = required - collected;
  const spend = perStamp > 0 ? formatMoney(perStamp * stamps, currency) : undefined;
  const time = endTime ? t('rewards.card.daysLeft', { count: reward.daysRemaining }) : undefined;
  return { ...urgeOn({ stamps, amount, spend }, t), time };
}

export function RewardFront(props: RewardFrontProps) {
  const { reward, levelIndex, vouchers, now, currency, width, height, isActive, seenUntil, onVoucher, onTurn } = props;
  const { t } = useTranslation();
  const { spacing, colors } = useTheme();
  const { instance } = reward;
  const level = instance.levels[levelIndex];
  const isSmall = height < SMALL_CARD;
  const offset = useSharedValue(0);
  if (!level) return null;
  const stampsRoom = {
    gap: isSmall ? spacing.sm : spacing.md,
    paddingHorizontal: spacing.lg,
    paddingVertical: isSmall ? spacing.sm : spacing.lg,
  };
  const status = statusOf(reward, levelIndex);
  const voucher = status === 'completed' ? voucherOfLevel(instance, level, vouchers, now) : undefined;
  const { title, subtitle, time } = describe(props, status, voucher, t);
  const isUsable = voucher?.status === 'active';
  const isPast = status === 'over' || (voucher !== undefined && !isUsable);
  const total = instance.levels.length;
  const place = total > 1 ? t('rewards.card.level', { number: levelIndex + 1, total }) : undefined;
  return (
    <View style={styles.face}>
      <PosterFace
        offset={offset}
        heights={{ most: Math.min(width / OFFER_ASPECT_RATIO, height * 0.3), least: height * 0.1 }}
        paper={colors.background.elevated}
        onTurn={onTurn}
        picture={
          <>
            <CachedImage
              source={{ uri: selectRewardHeroImageUrl(instance, levelIndex) }}
              placeholder={IMAGES.OFFER_REWARD_DEFAULT}
              transition="fade"
              style={[styles.face, isPast && styles.past]}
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
      >
        <View style={[styles.words, { paddingHorizontal: spacing.lg, paddingTop: spacing.md }]}>
          <OrvikText size="caption2" weight="bold" color="secondary" numberOfLines={1}>
            {[instance.brand, place].filter(Boolean).join(' · ')}
          </OrvikText>
          <OrvikText
            size={isSmall ? 'heading1' : 'heading4'}
            weight="bold"
            numberOfLines={2}
            accessibilityRole="header"
            style={styles.centred}
          >
            {levelName(instance, levelIndex) || worthOfLevel(level, currency) || t('rewards.card.fallbackName')}
          </OrvikText>
        </View>
        <View style={[styles.stamps, stampsRoom]}>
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
          <View style={styles.words}>
            <OrvikText
              size={isSmall ? 'body1' : 'title1'}
              weight="bold"
              color={isUsable ? 'success' : 'primary'}
              style={styles.centred}
            >
              {title}
            </OrvikText>
            {subtitle ? (
              <OrvikText size="caption2" color="secondary" style={styles.centred}>
                {subtitle}
              </OrvikText>
            ) : null}
          </View>
        </View>
      </PosterFace>
      <TearLine />
      <View style={{ paddingHorizontal: spacing.lg, paddingBottom: spacing.sm }}>
        <TermsRow time={time} onTurn={onTurn} />
        {voucher ? <VoucherButton voucher={voucher} onVoucher={onVoucher} /> : null}
      </View>
      {isUsable && isActive ? <Glint width={width} /> : null}
    </View>
  );
}

function TermsRow({ time, onTurn }: { readonly time?: string } & Pick<RewardFrontProps, 'onTurn'>) {
  const { t } = useTranslation();
  const { size, spacing } = useTheme();
  return (
    <View style={[styles.row, { minHeight: size.m44, gap: spacing.md }]}>
      <OrvikText size="caption2" color="secondary" numberOfLines={1} style={styles.face}>
        {time ?? ''}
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
  words: { alignItems: 'center' },
  centred: { textAlign: 'center' },
  stamps: { flexGrow: 1, justifyContent: 'center' },
  row: { flexDirection: 'row', alignItems: 'center' },
});
