/**
 * The one modal in which one of a few rows, a wheel, a calendar or a time slot is chosen. It never closes itself:
 * whoever opened it does, once it is told.
 *
 * Requests come from brands' pages, too, so settings are read with care.
 */
import { type ReactNode, useCallback, useState } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import { isValidDate, parseSlotValue, parseValueToDate } from '@/core/time/dateValues';
import { toNumber } from '@/core/util/numbers';
import { getField, getText, getValue, isObject, listOf, type PlainObject } from '@/core/util/objects';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { ChoiceRows } from '@/shared/ui/lists/ChoiceRows';
import type { PickerContentProps } from '@/shared/ui/modals/pickerModal';
import { SheetPanel } from '@/shared/ui/modals/SheetPanel';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { ForcedTheme } from '@/shared/ui/theme/ThemeProvider';
import { iconOf } from '../select/iconOf';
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

const dataKeys = (settings: PickerContentProps) => ({
  labelKey: getText(settings, 'labelKey') ?? 'name',
  valueKey: getText(settings, 'valueKey') ?? 'value',
  iconKey: getText(settings, 'iconKey') ?? 'icon',
});

/** What is chosen in it. */
const titleOf = (settings: PickerContentProps) => getText(settings, 'title') ?? getText(settings, 'aria-label');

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
    draw: ({ settings, ...held }) => (
      <DurationPicker
        schedule={settings.schedule}
        time={settings.time}
        config={settings.durationConfig}
        name={titleOf(settings)}
        {...held}
      />
    ),
  },
  dataPicker: {
    start: (settings) =>
      startAmong(
        listOf(settings.data).map((item) => getValue(item, dataKeys(settings).valueKey)),
        settings.initialValue,
      ),
    draw: ({ settings, ...held }) =>
      listOf(settings.data).length > 0 ? (
        <DataPicker data={listOf(settings.data)} {...dataKeys(settings)} name={titleOf(settings)} {...held} />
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

/** As many rows fit on a low screen; more things than these are on a wheel. */
const MOST_ROWS = 6;

function PickerModalBody(settings: PickerContentProps) {
  const { pickerType, data, onCancel } = settings;
  const items = pickerType === 'dataPicker' ? listOf(data).filter(isObject) : [];
  const title = titleOf(settings);
  return items.length > 0 && items.length <= MOST_ROWS ? (
    <SheetPanel title={title} onClose={onCancel}>
      <PickerRows items={items} settings={settings} name={title} />
    </SheetPanel>
  ) : (
    <TurnedPicker settings={settings} title={title} />
  );
}

interface PickerRowsProps {
  readonly items: readonly PlainObject[];
  readonly settings: PickerContentProps;
  readonly name?: string;
}

/** Whoever taps one has chosen it. */
function PickerRows({ items, settings, name }: PickerRowsProps) {
  const { initialValue, onConfirm } = settings;
  const { labelKey, valueKey, iconKey } = dataKeys(settings);
  return (
    <ChoiceRows
      name={name}
      rows={items.map((item) => ({
        title: String(item[labelKey] ?? ''),
        icon: iconOf(item[iconKey]),
        isSelected: item[valueKey] === initialValue,
        onPress: () => onConfirm(item[valueKey]),
      }))}
    />
  );
}

/** What is seen in it counts only when it is confirmed. */
function TurnedPicker({ settings, title }: { readonly settings: PickerContentProps; readonly title?: string }) {
  const { pickerType, onConfirm, onCancel } = settings;
  const { t } = useTranslation();
  const kind = Object.hasOwn(PICKERS, pickerType) ? PICKERS[pickerType] : undefined;
  const [value, setValue] = useState(() => (kind ? kind.start(settings) : settings.initialValue));
  const [isSpinning, setIsSpinning] = useState(false);
  // Pickers report on their own, too: the function must stay the same.
  const hold = useCallback((next: unknown) => setValue(() => next), []);
  return (
    <SheetPanel
      title={title}
      onClose={onCancel}
      footer={
        <OrvikButton
          size="lg"
          title={t('buttons.confirm')}
          // A wheel that still turns says nothing yet.
          disabled={isSpinning}
          onPress={() => onConfirm(value)}
        />
      }
    >
      {kind ? (
        kind.draw({ settings, value, onChange: hold, onSpinningChange: setIsSpinning })
      ) : (
        <OrvikText color="secondary">{t('form.pickerNotSupported', { type: pickerType })}</OrvikText>
      )}
    </SheetPanel>
  );
}
