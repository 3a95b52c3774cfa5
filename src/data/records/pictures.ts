/** The picture that stands for an offer, a message or a reward in lists and searches. */
import { isVideoUrl } from '@/core/files/fileTypes';
import { resolveGlobalize, resolveNestedField, translateEntity } from '@/core/i18n/translateEntity';
import type { Stored } from '@/platform/database/types';
import type { Message } from './message';
import type { Offer } from './offers/offer';
import type { Reward } from './rewards/reward';
import { RewardInstance } from './rewards/rewardInstance';
import type { Image } from './shared';

/** Some brands print words on it, and have one for each language. */
export const selectOfferListImageUrl = (offer: Offer): string | undefined =>
  translateEntity<Offer['images']>(offer, 'images')?.[0]?.url || offer.images[0]?.url || undefined;

export function selectMessagePreviewImageUrl(message: Pick<Message, 'preview'>): string | undefined {
  const preview = message.preview?.trim();
  return preview && !isVideoUrl(preview) ? preview : undefined;
}

/** Where brands put the large picture of a level, behind those of its stamps. */
const HERO = 3;

export function selectRewardHeroImageUrl(
  reward: Pick<Reward, 'levels' | 'globalize'>,
  levelIndex: number,
): string | undefined {
  const level = reward.levels[levelIndex];
  if (!level) return undefined;
  const translated = resolveNestedField<Image[]>(resolveGlobalize(reward), 'levels', levelIndex, 'images');
  const named = level.imageNdx === null ? undefined : level.images[level.imageNdx];
  return translated?.[HERO]?.url || level.images[HERO]?.url || named?.url || undefined;
}

export const selectRewardSpotlightHeroImageUrl = (reward: Stored<Reward>): string | undefined =>
  selectRewardHeroImageUrl(reward, new RewardInstance(reward).currentLevelIndex);
