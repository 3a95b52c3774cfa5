/** A stamp card that is being filled: what comes next, how near it is, and until when. */
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { RewardInstance } from '@/data/records/rewards/rewardInstance';
import { Divider } from '@/shared/ui/controls/Divider';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { AMBER } from '../card/inks';
import { levelName, levelNumber, rewardName } from '../rules/levels';
import type { KeepEarningItem } from '../rules/sections';
import { readStampRules } from '../rules/stampRules';
import { formatMoney, stillToEarn, worthOfLevel } from '../rules/values';
import { Panel } from './Panel';

export interface ListCardProps<Item> {
  readonly item: Item;
  readonly currency?: string;
  readonly onPress: (reward: RewardInstance, levelIndex: number) => void;
}

export function KeepEarningCard({ item: { reward, levelIndex }, currency, onPress }: ListCardProps<KeepEarningItem>) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const { instance } = reward;
  const level = instance.levels[levelIndex];
  if (!level) return null;
  const required = reward.getRequiredStamps(levelIndex);
  const missing = required - reward.getCollectedStamps(levelIndex);
  const { perStamp } = readStampRules(instance.qualifiers) ?? { perStamp: 0 };
  const eyebrow =
    perStamp > 0
      ? t('rewards.keepEarning.spendToEarn', { remaining: formatMoney(missing * perStamp, currency) })
      : t('rewards.keepEarning.stampsToEarn', { count: missing });
  const name = levelName(instance, levelIndex);
  const worth = worthOfLevel(level, currency);
  const earnMore = stillToEarn(reward);
  return (
    <Panel outline={applyOpacity(AMBER.fill, 0.9)} onPress={() => onPress(reward, levelIndex)}>
      <View style={[styles.row, { gap: spacing.md }]}>
        <View style={styles.fill}>
          <OrvikText size="caption2" color="secondary" numberOfLines={2}>
            {eyebrow}
          </OrvikText>
          <OrvikText size="heading3" weight="bold" numberOfLines={2}>
            {name || worth || rewardName(instance) || t('rewards.card.fallbackName')}
          </OrvikText>
        </View>
        {instance.levels.length > 1 ? <LevelTrack reward={reward} /> : null}
      </View>
      <Progress collected={required - missing} required={required} />
      <Divider color="secondary" />
      <View style={[styles.row, { gap: spacing.sm }]}>
        <OrvikText size="caption2" color="secondary" style={styles.fill}>
          {earnMore > 0 ? t('rewards.keepEarning.earnMore', { amount: formatMoney(earnMore, currency) }) : ''}
        </OrvikText>
        {instance.endTime ? (
          <OrvikText size="caption2" color="secondary" numberOfLines={1}>
            {t('rewards.card.daysLeft', { count: reward.daysRemaining })}
          </OrvikText>
        ) : null}
        <OrvikIcon name="chevron_right" type="material" size="title2" color="tertiary" />
      </View>
    </Panel>
  );
}

function Progress({ collected, required }: { readonly collected: number; readonly required: number }) {
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  return (
    <View
      accessible
      role="img"
      aria-label={t('rewards.card.stampsCollected', { collected, required })}
      style={[styles.row, { gap: spacing.xxs }]}
    >
      {Array.from({ length: required }, (_, index) => `${index}`).map((key, index) => (
        <View
          key={key}
          style={[styles.step, { backgroundColor: index < collected ? AMBER.fill : colors.border.secondary }]}
        />
      ))}
    </View>
  );
}

/** One box a level; the full ones are inked, the one being filled has a firm outline. */
function LevelTrack({ reward }: { readonly reward: RewardInstance }) {
  const { colors, spacing, borderRadius } = useTheme();
  return (
    <View aria-hidden style={[styles.row, { gap: spacing.xxs }]}>
      {reward.instance.levels.map((level, index) => {
        const status = reward.getLevelStatus(index);
        const number = levelNumber(level, index);
        const look = {
          borderRadius: borderRadius.xs,
          borderWidth: status === 'current' ? 2 : 1,
          borderColor: status === 'locked' ? colors.border.primary : AMBER.fill,
          backgroundColor: status === 'completed' ? AMBER.fill : 'transparent',
        };
        return (
          <View key={number} style={[styles.level, look]}>
            <OrvikText
              size="caption1"
              weight="bold"
              color={status === 'completed' ? AMBER.mark : status === 'current' ? 'primary' : 'tertiary'}
              allowFontScaling={false}
            >
              {String(number)}
            </OrvikText>
          </View>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
  step: { flex: 1, height: 6, borderRadius: 3, maxWidth: 48 },
  level: { width: 25, height: 30, alignItems: 'center', justifyContent: 'center' },
});
