/**
 * A month to choose a day from, Monday first. Month and year are chosen on wheels behind their
 * names, unless only the next weeks matter.
 */
import { useMemo, useState } from 'react';
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatDateTime } from '@/core/time/formatDateTime';
import { currentDateLocale } from '@/core/time/locales/registry';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { toReadablePair } from '@/shared/ui/theme/colors';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { Wheel, WheelRow } from '../Wheel';
import { monthItems, withDay, yearItems } from './moments';

const DAYS_A_WEEK = 7;
const HEADER = 45;
const CELL = 44;

/** Those of the wheels, too. */
export interface DatePickerProps {
  readonly value?: unknown;
  readonly min?: Date;
  readonly max?: Date;
  readonly enabledDates?: readonly Date[];
  readonly disabledDates?: readonly Date[];
  readonly disableMonthPicker?: boolean;
  readonly disableYearPicker?: boolean;
  readonly mode?: 'wheel' | 'calendar';
  readonly disabled?: boolean;
  readonly style?: { readonly container?: StyleProp<ViewStyle> };
  readonly onChange: (date: Date) => void;
  readonly onSpinningChange?: (isSpinning: boolean) => void;
}

const dayOf = (date: Date): number => new Date(date).setHours(0, 0, 0, 0);

/** Whole weeks, with the days of the neighbouring months. */
function daysOfMonth(month: Date): readonly Date[] {
  const [year, at] = [month.getFullYear(), month.getMonth()];
  const before = (new Date(year, at, 1).getDay() + DAYS_A_WEEK - 1) % DAYS_A_WEEK;
  const weeks = Math.ceil((before + new Date(year, at + 1, 0).getDate()) / DAYS_A_WEEK);
  return Array.from({ length: weeks * DAYS_A_WEEK }, (_, index) => new Date(year, at, 1 - before + index));
}

function useOpenDays({ min, max, enabledDates, disabledDates }: Partial<DatePickerProps>) {
  const enabled = useMemo(() => enabledDates && new Set(enabledDates.map(dayOf)), [enabledDates]);
  const disabled = useMemo(() => new Set(disabledDates?.map(dayOf)), [disabledDates]);
  return (date: Date): boolean => {
    const day = dayOf(date);
    if ((min && day < dayOf(min)) || (max && day > dayOf(max))) return false;
    return !disabled.has(day) && (enabled?.has(day) ?? true);
  };
}

export function MonthCalendar({
  value,
  disableMonthPicker = false,
  disableYearPicker = false,
  disabled = false,
  style,
  onChange,
  ...limits
}: DatePickerProps & { readonly value: Date }) {
  const { t } = useTranslation();
  const { colors, spacing, borderRadius } = useTheme();
  const [month, setMonth] = useState(() => new Date(value.getFullYear(), value.getMonth(), 1));
  const [isChoosingMonth, setIsChoosingMonth] = useState(false);
  const isOpen = useOpenDays(limits);
  const { min, max } = limits;

  const turn = (months: number) => new Date(month.getFullYear(), month.getMonth() + months, 1);
  const [previous, next] = [turn(-1), turn(1)];
  const hasPrevious = !min || dayOf(min) < month.getTime();
  const hasNext = !max || max.getTime() >= next.getTime();
  const choose = (date: Date) => {
    if (date.getMonth() !== month.getMonth()) setMonth(new Date(date.getFullYear(), date.getMonth(), 1));
    onChange(withDay(value, date.getFullYear(), date.getMonth(), date.getDate()));
  };

  const canChooseMonth = !(disableMonthPicker && disableYearPicker);
  const title = formatDateTime(month).format(
    currentDateLocale().formats.ll.startsWith('Y') ? 'YYYY MMMM' : 'MMMM YYYY',
  );
  const heading = (
    <OrvikText size={18} weight="bold" color={canChooseMonth ? 'brand' : 'primary'}>
      {title}
    </OrvikText>
  );
  return (
    <View
      pointerEvents={disabled ? 'none' : 'auto'}
      style={[styles.calendar, disabled && styles.disabled, style?.container]}
    >
      <View style={[styles.head, { gap: spacing.sm }]}>
        {canChooseMonth ? (
          <Pressable
            role="button"
            aria-expanded={isChoosingMonth}
            onPress={() => setIsChoosingMonth(!isChoosingMonth)}
            style={[
              styles.chip,
              { borderRadius: borderRadius.sm, paddingHorizontal: spacing.md, backgroundColor: colors.neutral.level1 },
            ]}
          >
            {heading}
          </Pressable>
        ) : (
          <View style={styles.chip}>{heading}</View>
        )}
        <View style={styles.arrows}>
          <IconButton
            variant="clear"
            color="primary"
            icon={{ name: 'arrow-back' }}
            accessibilityLabel={formatDateTime(previous).format('MMMM YYYY')}
            disabled={!hasPrevious}
            bypassThrottle
            onPress={() => setMonth(previous)}
          />
          <IconButton
            variant="clear"
            color="primary"
            icon={{ name: 'arrow-forward' }}
            accessibilityLabel={formatDateTime(next).format('MMMM YYYY')}
            disabled={!hasNext}
            bypassThrottle
            onPress={() => setMonth(next)}
          />
        </View>
      </View>
      {isChoosingMonth ? (
        <WheelRow>
          <Wheel
            name={t('form.month')}
            items={monthItems()}
            value={month.getMonth()}
            disabled={disableMonthPicker}
            onChange={(to) => setMonth(new Date(month.getFullYear(), to, 1))}
          />
          <Wheel
            name={t('form.year')}
            items={yearItems(month, min, max)}
            value={month.getFullYear()}
            disabled={disableYearPicker}
            onChange={(to) => setMonth(new Date(to, month.getMonth(), 1))}
          />
        </WheelRow>
      ) : (
        <Days {...{ month, value, isOpen }} onChoose={choose} />
      )}
    </View>
  );
}

interface DaysProps {
  readonly month: Date;
  readonly value: Date;
  readonly isOpen: (date: Date) => boolean;
  readonly onChoose: (date: Date) => void;
}

function Days({ month, value, isOpen, onChoose }: DaysProps) {
  const { weekdaysMin } = currentDateLocale();
  const [sunday = '', ...others] = weekdaysMin;
  return (
    <View role="radiogroup" aria-label={formatDateTime(month).format('MMMM YYYY')} style={styles.grid}>
      {[...others, sunday].map((name) => (
        <View key={name} aria-hidden style={[styles.cell, styles.weekday]}>
          <OrvikText size="caption1" color="tertiary" maxFontSizeMultiplier={1.3}>
            {name}
          </OrvikText>
        </View>
      ))}
      {daysOfMonth(month).map((date) => (
        <Day
          key={date.getTime()}
          date={date}
          name={formatDateTime(date).format('llll')}
          isChosen={dayOf(date) === dayOf(value)}
          isOutside={date.getMonth() !== month.getMonth()}
          isOpen={isOpen(date)}
          onPress={() => onChoose(date)}
        />
      ))}
    </View>
  );
}

interface DayProps {
  readonly date: Date;
  readonly name: string;
  readonly isChosen: boolean;
  readonly isOutside: boolean;
  readonly isOpen: boolean;
  readonly onPress: () => void;
}

function Day({ date, name, isChosen, isOutside, isOpen, onPress }: DayProps) {
  const { colors } = useTheme();
  const isToday = dayOf(date) === dayOf(new Date());
  const chosen = toReadablePair(colors.primary.main, colors.primary.contrastText);
  const color = isChosen ? chosen.onFill : isToday ? 'brand' : isOutside ? 'tertiary' : 'primary';
  return (
    <View style={styles.cell}>
      <Pressable
        role="radio"
        aria-label={name}
        aria-checked={isChosen}
        disabled={!isOpen}
        onPress={onPress}
        style={[styles.day, isChosen && { backgroundColor: chosen.fill }, !isOpen && styles.closed]}
      >
        <OrvikText color={color} weight={isChosen || isToday ? 'bold' : undefined} maxFontSizeMultiplier={1.3}>
          {date.getDate()}
        </OrvikText>
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  calendar: { alignSelf: 'stretch' },
  disabled: { opacity: 0.5 },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  chip: { minHeight: CELL, justifyContent: 'center' },
  arrows: { flexDirection: 'row' },
  grid: { flexDirection: 'row', flexWrap: 'wrap' },
  cell: { width: `${100 / DAYS_A_WEEK}%`, alignItems: 'center', justifyContent: 'center' },
  weekday: { height: HEADER },
  day: { width: CELL - 4, height: CELL - 4, borderRadius: CELL, alignItems: 'center', justifyContent: 'center' },
  closed: { opacity: 0.15 },
});
