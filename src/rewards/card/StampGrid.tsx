/** The stamps of a level. Those that the person has not seen yet come down one after the other. */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { RewardInstance } from '@/data/records/rewards/rewardInstance';
import { DELAY_CONTENT_BASE, DURATION_ENTRANCE } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { layOutStamps, type StampRoom } from '../rules/stampLayout';
import { type StampPlace, StampSlot } from './StampSlot';

interface StampGridProps {
  readonly reward: RewardInstance;
  readonly levelIndex: number;
  readonly room: Omit<StampRoom, 'gap'>;
  readonly isActive: boolean;
  /** When the person last looked at the card. */
  readonly seenUntil: Date | null;
}

/** Then the places can be seen. */
const CARD_ARRIVES_MS = DELAY_CONTENT_BASE + DURATION_ENTRANCE;
const BETWEEN_STAMPS_MS = 110;

function placesOf(reward: RewardInstance, levelIndex: number, size: number): StampPlace[] {
  const level = reward.instance.levels[levelIndex];
  const status = reward.getLevelStatus(levelIndex);
  const collected = reward.getCollectedStamps(levelIndex);
  return (level?.stamps ?? []).map(({ stampImageNdx, bgImageNdx, stampImageUrl }, index, { length }) => {
    const isStamped = status === 'completed' || index < collected;
    const isNext = status === 'current' && !reward.isExpired && index === collected;
    const picture = isStamped ? stampImageNdx : bgImageNdx;
    const url = picture === null ? stampImageUrl : level?.images[picture]?.url;
    return {
      index,
      size,
      state: isStamped ? 'stamped' : isNext ? 'next' : status === 'locked' ? 'locked' : 'empty',
      isGoal: index === length - 1,
      picture: url || undefined,
      logo: reward.instance.logoImage?.url,
    };
  });
}

export function StampGrid({ reward, levelIndex, room, isActive, seenUntil }: StampGridProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const [hasBeenSeen, setSeen] = useState(isActive);
  if (isActive && !hasBeenSeen) setSeen(true);
  const required = reward.getRequiredStamps(levelIndex);
  const isFull = reward.getLevelStatus(levelIndex) === 'completed';
  const { rows, size } = layOutStamps(required, { ...room, gap: spacing.sm });
  const places = placesOf(reward, levelIndex, size);
  const stamps = reward.instance.levels[levelIndex]?.stamps ?? [];
  const fresh = places.flatMap(({ index, state }) => {
    const issuedAt = stamps[index]?.issuedAt;
    return state === 'stamped' && issuedAt && (!seenUntil || issuedAt > seenUntil) ? [index] : [];
  });
  const collected = isFull ? required : reward.getCollectedStamps(levelIndex);
  const label = t('rewards.card.stampsCollected', { collected, required });
  return (
    <View accessible role="img" aria-label={label} style={{ gap: spacing.sm }}>
      {rows.map((count, before) => {
        const first = rows.slice(0, before).reduce((sum, length) => sum + length, 0);
        const row = places.slice(first, first + count);
        return (
          <View key={row[0]?.index} aria-hidden style={[styles.row, { gap: spacing.sm }]}>
            {row.map((place) => {
              const order = fresh.indexOf(place.index);
              const isWaiting = order >= 0 && !hasBeenSeen;
              return (
                <StampSlot
                  key={place.index}
                  {...place}
                  state={isWaiting ? 'empty' : place.state}
                  isFull={isFull}
                  landsIn={order >= 0 ? CARD_ARRIVES_MS + order * BETWEEN_STAMPS_MS : undefined}
                />
              );
            })}
          </View>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row', justifyContent: 'center' } });
