/**
 * The one modal in which a wheel, a calendar or a time slot is chosen. It never closes itself:
 * whoever opened it does, once it is told.
 *
 * Requests come from brands' pages, too, so settings are read with care.
 */
import { type ReactNode, useCallback, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/core/i18n/useTranslation';
import { isValidDate, parseSlotValue, parseValueToDate } from '@/core/time/dateValues';
import { toNumber } from '@/core/util/numbers';
import { getField, getText, getValue } from '@/core/util/objects';
import { useWindowSize } from '@/platform/windowSize';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import type { PickerContentProps } from '@/shared/ui/modals/pickerModal';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { BOTTOM_INSET_FALLBACK, getBottomInsetPadding } from '@/shared/ui/theme/layout';
import { ForcedTheme, useTheme } from '@/shared/ui/theme/ThemeProvider';
import { DataPicker } from './DataPicker';
import { DurationPicker } from './DurationPicker';
import { DatePicker } from './dates/DatePicker';
import { DateTimePicker } from './dates/DateTimePicker';
import { clampDateToRange, normalizeToToday } from './dates/moments';
import { TimePicker } from './dates/TimePicker';
import { DEFAULT_DURATION, generateDurationValues } from './durations';
import { SlotPicker } from './slots/SlotPicker';

export function PickerModalContent(props: PickerContentProps) {
  const { themeOverride } = props;
  const body = <PickerModalBody {...props} />;
  return themeOverride === 'light' || themeOverride === 'dark' ? (
    <ForcedTheme mode={themeOverride}>{body}</ForcedTheme>
  ) : (
    body
  );
}

interface Held {
  readonly settings: PickerContentProps;
  readonly value: unknown;
  readonly onChange: (value: unknown) => void;
  readonly onSpinningChange: (isSpinning: boolean) => void;
}

interface PickerKind {
  readonly start: (settings: PickerContentProps) => unknown;
  readonly draw: (held: Held) => ReactNode;
}

const listOf = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : []);
const dateOf = (value: unknown): Date | undefined => (isValidDate(value) ? value : undefined);

// What nobody turns is confirmed, too: it has to be what the wheels show, which have nothing beyond their ends.
const startDate = ({ initialValue, min, max }: PickerContentProps): Date =>
  clampDateToRange(parseValueToDate(initialValue), min, max);
const startTime = ({ initialValue, min, max }: PickerContentProps): Date =>
  clampDateToRange(normalizeToToday(parseValueToDate(initialValue)), normalizeToToday(min), normalizeToToday(max));
const startAmong = (values: readonly unknown[], wanted: unknown): unknown =>
  values.length === 0 || values.includes(wanted) ? wanted : values[0];

const momentSettings = ({ min, max, mode, minuteInterval }: PickerContentProps) => ({
  min: dateOf(min),
  max: dateOf(max),
  mode: mode === 'calendar' ? ('calendar' as const) : ('wheel' as const),
  minuteInterval: typeof minuteInterval === 'number' ? minuteInterval : undefined,
});

const SLOT_VIEWS = ['dateTime', 'date', 'time'] as const;

const PICKERS: Readonly<Partial<Record<string, PickerKind>>> = {
  date: {
    start: startDate,
    draw: ({ settings, ...held }) => <DatePicker {...momentSettings(settings)} {...held} />,
  },
  time: {
    start: startTime,
    draw: ({ settings, ...held }) => <TimePicker {...momentSettings(settings)} {...held} />,
  },
  datetime: {
    start: startDate,
    draw: ({ settings, ...held }) => <DateTimePicker {...momentSettings(settings)} {...held} />,
  },
  duration: {
    start: ({ initialValue, schedule, time, durationConfig }) =>
      startAmong(
        generateDurationValues(schedule, time, durationConfig),
        toNumber(initialValue) ?? getField(durationConfig, 'duration', 'number') ?? DEFAULT_DURATION,
      ),
    draw: ({ settings: { schedule, time, durationConfig }, ...held }) => (
      <DurationPicker {...{ schedule, time }} config={durationConfig} {...held} />
    ),
  },
  dataPicker: {
    start: ({ initialValue, data, ...settings }) => {
      const key = getText(settings, 'valueKey') ?? 'value';
      return startAmong(
        listOf(data).map((item) => getValue(item, key)),
        initialValue,
      );
    },
    draw: ({ settings, ...held }) =>
      listOf(settings.data).length > 0 ? (
        <DataPicker
          data={listOf(settings.data)}
          labelKey={getText(settings, 'labelKey') ?? 'name'}
          valueKey={getText(settings, 'valueKey')}
          iconKey={getText(settings, 'iconKey')}
          name={getText(settings, 'aria-label')}
          {...held}
        />
      ) : null,
  },
  slot: {
    start: ({ initialValue }) => parseSlotValue(initialValue),
    draw: ({ settings, value, onChange }) =>
      settings.availability ? (
        <SlotPicker
          availability={settings.availability}
          config={settings.slotConfig}
          disabled={settings.slotDisabled}
          view={SLOT_VIEWS.find((view) => view === settings.view)}
          showTimeRange={settings.showTimeRange !== false}
          maxDays={getField(settings, 'maxDays', 'number')}
          initialDate={settings.initialDate}
          timeZone={getText(settings, 'timeZone')}
          {...{ value, onChange }}
        />
      ) : null,
  },
};

function PickerModalBody(settings: PickerContentProps) {
  const { pickerType, onConfirm, onCancel } = settings;
  const { t } = useTranslation();
  const { colors, spacing, borderRadius } = useTheme();
  const insets = useSafeAreaInsets();
  const { height } = useWindowSize();
  const marginBottom = getBottomInsetPadding(insets.bottom, spacing[BOTTOM_INSET_FALLBACK]);
  const kind = Object.hasOwn(PICKERS, pickerType) ? PICKERS[pickerType] : undefined;
  const [value, setValue] = useState(() => (kind ? kind.start(settings) : settings.initialValue));
  const [isSpinning, setIsSpinning] = useState(false);
  // Pickers report on their own, too: the function must stay the same.
  const hold = useCallback((next: unknown) => setValue(() => next), []);

  const title = getText(settings, 'title');
  const card = {
    backgroundColor: colors.background.elevated,
    borderRadius: borderRadius.xxl,
    marginHorizontal: spacing.md,
    marginBottom,
    maxHeight: height - insets.top - marginBottom - spacing.md,
    padding: spacing.lg,
    gap: spacing.lg,
  };
  const button = { size: 'md', style: styles.button } as const;
  return (
    <View style={card}>
      {title ? (
        <OrvikText color="secondary" accessibilityRole="header" style={styles.centred}>
          {title}
        </OrvikText>
      ) : null}
      {kind ? (
        // On a low screen a calendar with its times is higher than the screen.
        <ScrollView bounces={false} showsVerticalScrollIndicator={false} style={styles.picker}>
          {kind.draw({ settings, value, onChange: hold, onSpinningChange: setIsSpinning })}
        </ScrollView>
      ) : (
        <OrvikText color="secondary" style={styles.centred}>
          {t('form.pickerNotSupported', { type: pickerType })}
        </OrvikText>
      )}
      <View style={[styles.buttons, { gap: spacing.md }]}>
        <OrvikButton {...button} color="secondary" title={t('buttons.cancel')} onPress={onCancel} />
        <OrvikButton
          {...button}
          title={t('buttons.confirm')}
          // A wheel that still turns says nothing yet.
          disabled={isSpinning}
          onPress={() => onConfirm(value)}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  centred: { textAlign: 'center' },
  picker: { flexGrow: 0, flexShrink: 1 },
  buttons: { flexDirection: 'row' },
  button: { flex: 1 },
});
