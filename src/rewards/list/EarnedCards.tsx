/** Stamp cards that are full or over: what they gave, and what is left of it. */
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatDateTime } from '@/core/time/formatDateTime';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { readableOnTheme } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { GREEN } from '../card/inks';
import { rewardName } from '../rules/levels';
import type { HistoryItem, ReadyItem } from '../rules/sections';
import { formatMoney } from '../rules/values';
import type { ListCardProps } from './KeepEarningCard';
import { Panel } from './Panel';

const day = (time: Date): string => formatDateTime(time).format('lyx');

interface WordsProps {
  readonly value: string;
  readonly label?: string;
  readonly color: string;
  readonly name?: string;
  readonly lines: ReadonlyArray<string | undefined>;
}

function Words({ value, label, color, name, lines }: WordsProps) {
  const { colors, spacing, isNarrow } = useTheme();
  const lineCount = isNarrow ? undefined : 2;
  return (
    <View style={[!isNarrow && styles.row, { gap: spacing.md }]}>
      <View style={!isNarrow && styles.value}>
        <OrvikText
          size="heading2"
          weight="800"
          color={color}
          numberOfLines={1}
          adjustsFontSizeToFit
          minimumFontScale={0.5}
        >
          {value}
        </OrvikText>
        {label ? (
          <OrvikText size="caption1" color="secondary" numberOfLines={1}>
            {label}
          </OrvikText>
        ) : null}
      </View>
      {isNarrow ? null : <View style={[styles.bar, { backgroundColor: colors.border.secondary }]} />}
      <View style={!isNarrow && styles.fill}>
        {name ? (
          <OrvikText size="body2" weight="bold" numberOfLines={lineCount}>
            {name}
          </OrvikText>
        ) : null}
        {lines.filter(Boolean).map((line) => (
          <OrvikText key={line} size="caption2" color="secondary" numberOfLines={lineCount}>
            {line}
          </OrvikText>
        ))}
      </View>
      {isNarrow ? null : <OrvikIcon name="chevron_right" type="material" size="title2" color="tertiary" />}
    </View>
  );
}

export function ReadyCard({ item, currency, onPress }: ListCardProps<ReadyItem>) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { reward, earnedValue, completedCount, ready } = item;
  const timed = ready.flatMap(({ levelIndex, endTime }) => (endTime ? [{ levelIndex, endTime }] : []));
  const [first] = timed.sort((a, b) => a.endTime.getTime() - b.endTime.getTime());
  const level = first?.levelIndex ?? ready[0]?.levelIndex ?? reward.currentLevelIndex;
  const isWhole = ready.length === completedCount;
  const left = isWhole ? undefined : t('rewards.readyToUse.availableCount', { count: ready.length });
  const until = first && t('offer.time.expiresOn', { date: day(first.endTime) });
  return (
    <Panel outline={applyOpacity(GREEN.fill, 0.3)} onPress={() => onPress(reward, level)}>
      <Words
        value={
          earnedValue > 0
            ? formatMoney(earnedValue, currency)
            : t('rewards.lifetimeHero.rewardsEarned', { count: completedCount })
        }
        label={t('rewards.readyToUse.earnedLabel')}
        color={readableOnTheme(colors, GREEN.fill)}
        name={rewardName(reward.instance)}
        lines={[
          t(isWhole ? 'rewards.readyToUse.vouchersAvailable' : 'rewards.readyToUse.vouchersIssued', {
            count: completedCount,
          }),
          [left, until].filter(Boolean).join(' · '),
        ]}
      />
    </Panel>
  );
}

export function HistoryCard({ item, currency, onPress }: ListCardProps<HistoryItem>) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { reward, variant, value, completedCount } = item;
  const { instance } = reward;
  const isUsed = variant === 'redeemed';
  const ends = instance.levels.flatMap(({ completedAt, discount, endTime }) =>
    completedAt ? (discount?.endTime ?? endTime ?? []) : [],
  );
  const [last = instance.endTime] = ends.sort((a, b) => b.getTime() - a.getTime());
  const stamps = completedCount === 0 ? reward.getCollectedStamps(0) : 0;
  const date = last ? day(last) : '';
  const ended = stamps
    ? t('rewards.history.stampsExpired', { count: stamps, date })
    : last
      ? t('offer.time.expiredOn', { date })
      : undefined;
  const earned = t('rewards.lifetimeHero.rewardsEarned', { count: completedCount });
  return (
    <Panel isPast outline={colors.border.secondary} onPress={() => onPress(reward, reward.currentLevelIndex)}>
      <Words
        value={value > 0 ? formatMoney(value, currency) : isUsed ? earned : formatMoney(0, currency)}
        label={t(isUsed ? 'rewards.history.redeemedLabel' : 'rewards.history.earnedLabel')}
        color="secondary"
        name={rewardName(instance)}
        lines={[isUsed ? t('rewards.history.vouchersRedeemed', { count: completedCount }) : ended]}
      />
    </Panel>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  value: { width: '28%' },
  bar: { width: 1, alignSelf: 'stretch' },
  fill: { flex: 1 },
});
