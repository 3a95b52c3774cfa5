/** A card of the editor: what is set, and a tap away the fields to change it. Nothing changes before it is saved. */
import { type ReactNode, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import Animated, { FadeIn, LinearTransition } from 'react-native-reanimated';
import { useTranslation } from '@/core/i18n/useTranslation';
import { parseValueToDate, toDateDetail } from '@/core/time/dateValues';
import type { PlaceOpeningHoursSpecific } from '@/data/records/places/place';
import { OrvikInput } from '@/forms/inputs/OrvikInput';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Divider } from '@/shared/ui/controls/Divider';
import { OrvikChip } from '@/shared/ui/controls/OrvikChip';
import { SwipeableRow } from '@/shared/ui/lists/SwipeableRow';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { useBoxedInput } from './boxedInput';
import { ScheduleEditor, type ScheduleMode } from './ScheduleEditor';
import {
  ALL_DAY,
  findFaults,
  isAllDay,
  nameOfDay,
  type Schedule,
  sortSchedule,
  toDate,
  toSchedule,
  USUAL_HOURS,
  WEEK,
  type WeeklyGroup,
  writeDate,
  writeDays,
  writeSchedule,
} from './schedule';

interface CardState {
  readonly isOpen: boolean;
  /** Another card is open. */
  readonly isDisabled: boolean;
  readonly onOpen: () => void;
  readonly onCancel: () => void;
  readonly onDelete?: () => void;
}

/** The hours that a card edits; null when they can't be kept, which the person is told. */
function useSchedule(first: Schedule | null) {
  const { t } = useTranslation();
  const [mode, setMode] = useState<ScheduleMode>(() =>
    first === null ? 'custom' : first.length === 0 ? 'closed' : isAllDay(first) ? '24hours' : 'custom',
  );
  const [schedule, setSchedule] = useState<Schedule>(() =>
    first === null ? [USUAL_HOURS] : isAllDay(first) ? [] : first,
  );
  const read = (): Schedule | null => {
    if (mode === 'closed') return [];
    if (mode === '24hours') return [ALL_DAY];
    const faults = findFaults(schedule, t);
    if (schedule.length > 0 && faults.length === 0) return sortSchedule(schedule);
    void showSystemDialog(
      schedule.length === 0
        ? { title: t('places.openingHours.noHoursSet'), message: t('places.openingHours.noHoursSetMessage') }
        : { title: t('places.openingHours.invalidHours'), message: faults.join('\n') },
    );
    return null;
  };
  const editor = (
    <ScheduleEditor mode={mode} onModeChange={setMode} schedule={schedule} onScheduleChange={setSchedule} />
  );
  return { editor, read };
}

interface WeeklyHoursCardProps extends CardState {
  /** Null for a new one. */
  readonly group: WeeklyGroup | null;
  readonly onSave: (group: WeeklyGroup) => void;
}

export function WeeklyHoursCard({ group, onSave, ...state }: WeeklyHoursCardProps) {
  const { t } = useTranslation();
  const name = group ? writeDays(group.days, t) : undefined;
  const preview = group && <Preview title={name ?? ''} schedule={group.schedule} />;
  return (
    <Card {...state} name={name} preview={preview}>
      <WeeklyEditor group={group} onSave={onSave} onCancel={state.onCancel} />
    </Card>
  );
}

function WeeklyEditor({ group, onSave, onCancel }: Pick<WeeklyHoursCardProps, 'group' | 'onSave' | 'onCancel'>) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const [days, setDays] = useState<readonly number[]>(group?.days ?? []);
  const { editor, read } = useSchedule(group?.schedule ?? null);

  const save = () => {
    if (days.length === 0) {
      void showSystemDialog({
        title: t('places.openingHours.noDaysSelected'),
        message: t('places.openingHours.noDaysSelectedMessage'),
      });
      return;
    }
    const schedule = read();
    if (schedule) onSave({ days, schedule });
  };
  return (
    <Editor onSave={save} onCancel={onCancel}>
      <OrvikText weight="bold">{t('places.openingHours.selectDays')}</OrvikText>
      <View style={[styles.days, { gap: spacing.sm }]}>
        {WEEK.map((day) => {
          const isChosen = days.includes(day);
          return (
            <OrvikChip
              key={day}
              accessibilityRole="checkbox"
              aria-checked={isChosen}
              label={nameOfDay(day)}
              selected={isChosen}
              textSize="body1"
              onPress={() => setDays(isChosen ? days.filter((other) => other !== day) : [...days, day])}
            />
          );
        })}
      </View>
      <Divider color="secondary" />
      {editor}
    </Editor>
  );
}

interface SpecialDayCardProps extends CardState {
  readonly entry: PlaceOpeningHoursSpecific | null;
  readonly onSave: (date: PlaceOpeningHoursSpecific['date'], schedule: Schedule) => void;
}

export function SpecialDayCard({ entry, onSave, ...state }: SpecialDayCardProps) {
  const { t } = useTranslation();
  const name = entry ? writeDate(entry.date, t) : undefined;
  const preview = entry && <Preview title={name ?? ''} schedule={toSchedule(entry.periods)} />;
  return (
    <Card {...state} name={name} preview={preview}>
      <SpecialDayEditor entry={entry} onSave={onSave} onCancel={state.onCancel} />
    </Card>
  );
}

function SpecialDayEditor({ entry, onSave, onCancel }: Pick<SpecialDayCardProps, 'entry' | 'onSave' | 'onCancel'>) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const boxed = useBoxedInput();
  /** One that repeats stays as it is, unless another day is chosen. */
  const [date, setDate] = useState(() => entry?.date ?? toDateDetail(new Date()));
  const { editor, read } = useSchedule(entry && toSchedule(entry.periods));
  const save = () => {
    const schedule = read();
    if (schedule) onSave(date, schedule);
  };
  return (
    <Editor onSave={save} onCancel={onCancel}>
      <View style={[styles.row, { gap: spacing.md }]}>
        <OrvikText weight="bold">{t('places.openingHours.selectDate')}</OrvikText>
        <View style={styles.fill}>
          <OrvikInput
            type="date"
            clearable={false}
            accessibilityLabel={t('places.openingHours.selectDate')}
            styles={boxed}
            value={toDate(date).toISOString()}
            onChange={(next) => {
              const chosen = parseValueToDate(next);
              if (chosen) setDate(toDateDetail(chosen));
            }}
          />
        </View>
      </View>
      <Divider color="secondary" />
      {editor}
    </Editor>
  );
}

interface CardProps extends CardState {
  /** Of the days. */
  readonly name?: string;
  readonly preview: ReactNode;
  readonly children: ReactNode;
}

function Card({ name, isOpen, isDisabled, onOpen, onDelete, preview, children }: CardProps) {
  const { colors, spacing, borderRadius } = useTheme();
  const surface = { backgroundColor: colors.background.elevated, borderRadius: borderRadius.lg, padding: spacing.lg };
  if (isOpen) {
    return (
      <Animated.View entering={FadeIn} layout={LinearTransition} style={[surface, { gap: spacing.lg }]}>
        {children}
      </Animated.View>
    );
  }
  return (
    <Animated.View layout={LinearTransition}>
      <SwipeableRow name={name} enabled={!isDisabled && onDelete !== undefined} onDelete={() => onDelete?.()}>
        <Pressable
          accessibilityRole="button"
          disabled={isDisabled}
          onPress={onOpen}
          style={({ pressed }) => [
            styles.row,
            surface,
            { gap: spacing.md },
            isDisabled && styles.dim,
            pressed && styles.pressed,
          ]}
        >
          {preview}
          <OrvikIcon name="edit" color="brand" accessible={false} aria-hidden />
        </Pressable>
      </SwipeableRow>
    </Animated.View>
  );
}

function Preview({ title, schedule }: { readonly title: string; readonly schedule: Schedule }) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  return (
    <View style={[styles.fill, { gap: spacing.xxs }]}>
      <OrvikText size="body2" weight="bold">
        {title}
      </OrvikText>
      <OrvikText color={schedule.length === 0 ? 'error' : 'secondary'}>{writeSchedule(schedule, t)}</OrvikText>
    </View>
  );
}

interface EditorProps {
  readonly onSave: () => void;
  readonly onCancel: () => void;
  readonly children: ReactNode;
}

function Editor({ onSave, onCancel, children }: EditorProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  return (
    <>
      {children}
      <View style={[styles.row, { gap: spacing.md }]}>
        <OrvikButton
          variant="outline"
          color="secondary"
          title={t('buttons.cancel')}
          onPress={onCancel}
          style={styles.fill}
        />
        <OrvikButton title={t('buttons.save')} onPress={onSave} style={styles.fill} />
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
  days: { flexDirection: 'row', flexWrap: 'wrap' },
  dim: { opacity: 0.5 },
  pressed: { opacity: 0.7 },
});
