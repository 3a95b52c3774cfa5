/** The hours of a day: some, all day or none. */
import { StyleSheet, View } from 'react-native';
import Animated, { FadeIn, LinearTransition } from 'react-native-reanimated';
import { useTranslation } from '@/core/i18n/useTranslation';
import { hhmmStringToNumber, numberToHhmmString } from '@/core/time/hourMinute';
import { OrvikInput } from '@/forms/inputs/OrvikInput';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikSegmentedControl } from '@/shared/ui/controls/OrvikSegmentedControl';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { isLateNightPeriod } from '../openingHours';
import { useBoxedInput } from './boxedInput';
import { type EditedPeriod, type Schedule, USUAL_HOURS } from './schedule';

export type ScheduleMode = 'custom' | '24hours' | 'closed';

const MOST_PERIODS = 3;
const TIMES = { dateTimeConfig: { timeInterval: 15 } };
const END_OF_DAY = 2400;

interface ScheduleEditorProps {
  readonly mode: ScheduleMode;
  readonly onModeChange: (mode: ScheduleMode) => void;
  /** Kept while another mode is chosen: they come back with "custom". */
  readonly schedule: Schedule;
  readonly onScheduleChange: (schedule: Schedule) => void;
}

export function ScheduleEditor({ mode, onModeChange, schedule, onScheduleChange }: ScheduleEditorProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const options = [
    { id: 'custom', label: t('places.openingHours.open') },
    { id: '24hours', label: t('places.openingHours.open24Hours') },
    { id: 'closed', label: t('places.openingHours.closed') },
  ] as const;
  const chooseMode = (next: ScheduleMode) => {
    onModeChange(next);
    if (next === 'custom' && schedule.length === 0) onScheduleChange([USUAL_HOURS]);
  };
  const add = () => {
    const { open, close } = schedule.at(-1) ?? USUAL_HOURS;
    onScheduleChange([...schedule, { open, close }]);
  };
  return (
    <View style={{ gap: spacing.md }}>
      <OrvikText weight="bold">{t('places.openingHours.timing')}</OrvikText>
      <OrvikSegmentedControl<ScheduleMode> options={options} value={mode} onChange={chooseMode} />
      {mode === 'custom' ? (
        <View style={{ gap: spacing.sm }}>
          {schedule.map((period, index) => (
            <PeriodRow
              // biome-ignore lint/suspicious/noArrayIndexKey: periods have no other name, and may be alike
              key={index}
              period={period}
              onChange={(next) => onScheduleChange(schedule.map((one, place) => (place === index ? next : one)))}
              onRemove={() => onScheduleChange(schedule.filter((_, place) => place !== index))}
            />
          ))}
          {schedule.length < MOST_PERIODS ? (
            <OrvikButton
              variant="clear"
              icon={{ name: 'add_circle', type: 'material' }}
              title={t('places.openingHours.addPeriod')}
              onPress={add}
              style={styles.start}
            />
          ) : null}
        </View>
      ) : null}
    </View>
  );
}

interface PeriodRowProps {
  readonly period: EditedPeriod;
  readonly onChange: (period: EditedPeriod) => void;
  readonly onRemove: () => void;
}

function PeriodRow({ period, onChange, onRemove }: PeriodRowProps) {
  const { t } = useTranslation();
  const { spacing, size } = useTheme();
  const boxed = useBoxedInput();
  const time = (side: 'open' | 'close', label: string) => (
    <View style={styles.fill}>
      <OrvikInput
        type="time"
        clearable={false}
        accessibilityLabel={label}
        inputConfigs={TIMES}
        styles={boxed}
        // The midnight that ends a day is chosen as the one that begins the next.
        value={numberToHhmmString(period[side] % END_OF_DAY)}
        onChange={(text) => {
          if (typeof text === 'string' && text) onChange({ ...period, [side]: hhmmStringToNumber(text) });
        }}
      />
    </View>
  );
  return (
    <Animated.View entering={FadeIn} layout={LinearTransition} style={[styles.row, { gap: spacing.xs }]}>
      <IconButton
        icon={{ name: 'do_not_disturb_on', type: 'material' }}
        variant="clear"
        color="error"
        size={size.m40}
        accessibilityLabel={t('places.openingHours.removePeriod')}
        onPress={onRemove}
      />
      {time('open', t('places.openingHours.opens'))}
      <OrvikText color="secondary" aria-hidden>
        –
      </OrvikText>
      {time('close', t('places.openingHours.closes'))}
      {isLateNightPeriod(period.open, period.close) ? (
        <OrvikText size="caption1" color="tertiary">
          {t('places.openingHours.nextDay')}
        </OrvikText>
      ) : null}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
  start: { alignSelf: 'flex-start', paddingHorizontal: 0 },
});
