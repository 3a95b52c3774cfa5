/** A stamp card that is being filled: what comes next, how near it is, and until when. */
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { RewardInstance } from '@/data/records/rewards/rewardInstance';
import { Divider } from '@/shared/ui/controls/Divider';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import {
  applyOpacity,
  blendWithBackground,
  getContrastColor,
  getContrastRatio,
  lighten,
  VISIBLE_CONTRAST,
} from '@/shared/ui/theme/colors';
import { readableOnTheme } from '@/shared/ui/theme/roles';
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

interface KeepEarningCardProps extends ListCardProps<KeepEarningItem> {
  readonly brandColor?: string;
  /** The only one that is being filled: what it still gives in all stands above it already. */
  readonly isOnly: boolean;
}

/** The brand's colour, or a paler one where that would drown. */
function accentOn(surface: string, brandColor: string | undefined): string {
  const own = brandColor ? [brandColor, lighten(brandColor, 0.6)] : [];
  return own.find((color) => getContrastRatio(color, surface) >= VISIBLE_CONTRAST) ?? AMBER.fill;
}

export function KeepEarningCard(props: KeepEarningCardProps) {
  const { item, currency, brandColor, isOnly, onPress } = props;
  const { reward, levelIndex } = item;
  const { t } = useTranslation();
  const { colors, spacing, isNarrow } = useTheme();
  const { instance } = reward;
  const level = instance.levels[levelIndex];
  if (!level) return null;
  const accent = accentOn(colors.background.secondary, brandColor);
  const missing = Math.max(0, reward.getRequiredStamps(levelIndex) - reward.getCollectedStamps(levelIndex));
  const worth = worthOfLevel(level, currency);
  const name = levelName(instance, levelIndex) || rewardName(instance);
  const earnMore = isOnly ? 0 : stillToEarn(reward);
  const daysLeft = instance.endTime ? t('rewards.card.daysLeft', { count: reward.daysRemaining }) : undefined;
  return (
    <Panel outline={applyOpacity(accent, 0.9)} onPress={() => onPress(reward, levelIndex)}>
      <Eyebrow reward={reward} missing={missing} hasWorth={worth !== undefined} currency={currency} />
      <View style={[!isNarrow && styles.row, { gap: spacing.md }]}>
        <View style={!isNarrow && styles.fill}>
          <OrvikText
            size="display1"
            weight="800"
            color={worth ? readableOnTheme(colors, accent) : 'primary'}
            numberOfLines={1}
            adjustsFontSizeToFit
            minimumFontScale={0.5}
          >
            {worth ?? '—'}
          </OrvikText>
          {name && name !== worth ? (
            <OrvikText size="body2" weight="bold" numberOfLines={2}>
              {name}
            </OrvikText>
          ) : null}
        </View>
        {instance.levels.length > 1 ? <LevelTrack {...{ reward, levelIndex, accent }} /> : null}
      </View>
      <Divider color="secondary" />
      <View style={[styles.row, { gap: spacing.sm }]}>
        <OrvikText size="caption2" color="secondary" style={styles.fill}>
          {earnMore > 0 ? t('rewards.keepEarning.earnMore', { amount: formatMoney(earnMore, currency) }) : daysLeft}
        </OrvikText>
        {earnMore > 0 && daysLeft ? (
          <OrvikText size="caption2" color="secondary" numberOfLines={1}>
            {daysLeft}
          </OrvikText>
        ) : null}
        <OrvikIcon name="chevron_right" type="material" size="title2" color="tertiary" />
      </View>
    </Panel>
  );
}

interface EyebrowProps {
  readonly reward: RewardInstance;
  readonly missing: number;
  readonly hasWorth: boolean;
  readonly currency?: string;
}

/** What is still to be done, with its figure standing out. */
function Eyebrow({ reward, missing, hasWorth, currency }: EyebrowProps) {
  const { t } = useTranslation();
  const { perStamp } = readStampRules(reward.instance.qualifiers) ?? { perStamp: 0 };
  const figure = perStamp > 0 ? formatMoney(hasWorth ? missing * perStamp : perStamp, currency) : String(missing);
  const text =
    perStamp <= 0
      ? t('rewards.keepEarning.stampsToEarn', { count: missing })
      : hasWorth
        ? t('rewards.keepEarning.spendToEarn', { remaining: figure })
        : t('rewards.keepEarning.spendToStamp', { amount: figure });
  const [before, ...after] = text.split(figure);
  return (
    <OrvikText size="caption2" color="secondary" numberOfLines={2}>
      {before}
      {after.length > 0 ? (
        <OrvikText nested weight="bold" color="primary">
          {figure}
        </OrvikText>
      ) : null}
      {after.join(figure)}
    </OrvikText>
  );
}

interface LevelTrackProps {
  readonly reward: RewardInstance;
  readonly levelIndex: number;
  readonly accent: string;
}

/** One box a level; the full ones are inked, the one being filled has a firm outline. */
function LevelTrack({ reward, levelIndex, accent }: LevelTrackProps) {
  const { t } = useTranslation();
  const { colors, spacing, borderRadius } = useTheme();
  const { levels } = reward.instance;
  const label = t('rewards.card.level', { number: levelIndex + 1, total: levels.length });
  const ink = applyOpacity(accent, 0.7);
  const inked = getContrastColor(blendWithBackground(ink, colors.background.secondary));
  const looks = {
    completed: { box: { backgroundColor: ink }, number: inked },
    current: { box: { borderWidth: 2, borderColor: ink }, number: readableOnTheme(colors, accent) },
    locked: { box: { borderWidth: 1, borderColor: colors.border.primary }, number: 'tertiary' },
  };
  return (
    <View role="img" aria-label={label} style={[styles.track, { gap: spacing.xxs }]}>
      <OrvikText size="caption1" color="secondary" allowFontScaling={false}>
        {t('rewards.keepEarning.levelLabel')}
      </OrvikText>
      <View style={[styles.levels, { gap: spacing.xxs }]}>
        {levels.map((level, index) => {
          const number = levelNumber(level, index);
          const look = looks[reward.getLevelStatus(index)];
          return (
            <View key={number} style={[styles.level, { borderRadius: borderRadius.xs }, look.box]}>
              <OrvikText size="caption1" weight="bold" color={look.number} allowFontScaling={false}>
                {String(number)}
              </OrvikText>
            </View>
          );
        })}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
  track: { maxWidth: '55%' },
  levels: { flexDirection: 'row', flexWrap: 'wrap' },
  level: { width: 25, height: 30, alignItems: 'center', justifyContent: 'center' },
});
