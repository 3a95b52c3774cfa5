/** New stamps, as the pop-up presents them that tells the person. */
import { ActionObject, EngageAction } from '@/actions/vocabulary';
import { getBrandName } from '@/cards/cardNames';
import { AppError } from '@/core/errors/appError';
import { REWARD, Service } from '@/core/errors/codes';
import { translate } from '@/core/i18n/translate';
import { translateEntity } from '@/core/i18n/translateEntity';
import type { PlainObject } from '@/core/util/objects';
import { toPlainObject } from '@/data/records/base/stringified';
import type { BrandStyleConfig } from '@/data/records/cards/brand';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Reward } from '@/data/records/rewards/reward';
import { unannouncedStamps } from '@/data/records/rewards/rewardInstance';
import type { RewardTransaction } from '@/data/records/rewards/rewardParts';
import { levelIndexOf } from '../rules/levels';

export interface RewardEngagement {
  action: typeof EngageAction.ZARBO;
  /** Of the card: one at a time for each. */
  engageId: string;
  data: { object: typeof ActionObject.REWARD; ids: readonly string[]; cardId: string; options?: PlainObject };
  issuedAt?: Date;
}

export interface StampsPresentation {
  title: string;
  message: string;
  /** How many stamps there are. */
  amount: number;
  image?: { front: string };
  avatarImage?: string;
  avatarName?: string;
  brandStyle?: BrandStyleConfig;
  /** Of the stamps, for the answer. */
  notifyIds: readonly string[];
  /** Where they are. */
  levelIndex: number;
}

/** All that came on the same level, in however many visits, is one piece of news. Stamps that are nowhere are none. */
function newsOf(reward: Reward): readonly RewardTransaction[] {
  const placed = unannouncedStamps(reward).filter((stamps) => levelIndexOf(reward, stamps) >= 0);
  return placed.filter(({ level }) => level === placed[0]?.level);
}

export function engagementOf(reward: Reward, cardId: string): RewardEngagement | undefined {
  const latest = newsOf(reward).at(-1);
  if (!latest) return undefined;
  return {
    action: EngageAction.ZARBO,
    engageId: cardId,
    data: { object: ActionObject.REWARD, ids: [reward.id], cardId },
    issuedAt: latest.createdAt ?? undefined,
  };
}

export function presentStamps(reward: Reward | null, master: CardMaster | null): StampsPresentation {
  if (!reward) {
    throw new AppError({ code: Service.REWARD.REWARD_NOT_FOUND_DIGITAL, message: 'Reward not found for engagement' });
  }
  const news = newsOf(reward);
  const levelIndex = news[0] ? levelIndexOf(reward, news[0]) : -1;
  const level = reward.levels[levelIndex];
  if (!level) throw new AppError({ code: REWARD.REWARD_INVALID_DATA, message: 'No unnotified transaction found' });

  const { sharer, logoImage, brand, name } = reward;
  const avatarName = master ? getBrandName(master) : (brand ?? name ?? '');
  const front = level.images[level.stamps[0]?.stampImageNdx ?? level.images.length - 1]?.url;
  const amount = news.reduce((sum, { quantity }) => sum + (quantity ?? 1), 0);
  return {
    title: translate('engagement.dialogs.earnedStamps', { count: amount }),
    message: sharer?.name
      ? translate('engagement.zarbo.sharedStamps', { name: sharer.name })
      : (translateEntity(reward, 'name') ?? translate('engagement.zarbo.atBrand', { avatarName })),
    amount,
    image: front ? { front } : undefined,
    avatarImage: master?.brand?.logos[0]?.front || logoImage?.url || sharer?.imageUrl || undefined,
    avatarName: avatarName || sharer?.name || undefined,
    brandStyle: toPlainObject(master?.brand?.style) ?? undefined,
    notifyIds: news.flatMap(({ id }) => id ?? []),
    levelIndex,
  };
}
