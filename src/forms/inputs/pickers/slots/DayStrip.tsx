/** The next few days in a row. */
import { Pressable, ScrollView, StyleSheet } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { readClock } from '@/core/time/timeZone';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { toReadablePair } from '@/shared/ui/theme/colors';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { SlotDay } from './slots';

interface DayStripProps {
  readonly days: readonly SlotDay[];
  /**
   * Needn't be one of `days`: it is compared by calendar day.
   */
  readonly selectedDay: Date;
  /**
   * Gets the entry's own `date`, not the reading of it on the place's clock.
   */
  readonly onSelectDay: (date: Date) => void;
  readonly timeZone?: string;
}

/**
 * Width, height and radius in one, which makes a circle. It doesn't grow with the phone's font
 * size, so the texts in it are held to 1.2 times theirs.
 */
const CELL = 56;

export function DayStrip({ days, selectedDay, onSelectDay, timeZone }: DayStripProps) {
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  const chosen = toReadablePair(colors.primary.main, colors.primary.contrastText);
  return (
    <ScrollView
      role="radiogroup"
      aria-label={t('form.day')}
      horizontal
      showsHorizontalScrollIndicator={false}
      contentContainerStyle={[styles.strip, { gap: spacing.sm }]}
    >
      {days.map(({ date, isAvailable }) => {
        // Weekday, number and comparison all come from this reading. Midnight of 10 March in
        // Singapore is 16:00 UTC on the 9th, so a phone on UTC would otherwise show the day
        // before.
        const day = readClock(date, timeZone);
        const isChosen = day.isSame(selectedDay, 'day');
        // Being unavailable comes first: where nothing is free, today is selected all the same,
        // and its text must still look disabled.
        const color = !isAvailable ? 'disabled' : isChosen ? chosen.onFill : 'primary';
        return (
          <Pressable
            key={date.toISOString()}
            role="radio"
            aria-label={day.format('lll')}
            aria-checked={isChosen}
            disabled={!isAvailable}
            onPress={() => onSelectDay(date)}
            style={[styles.day, isChosen && { backgroundColor: chosen.fill }]}
          >
            <OrvikText size="tip2" color={color} maxFontSizeMultiplier={1.2}>
              {day.format('ddd')}
            </OrvikText>
            <OrvikText size="title1" weight="bold" color={color} maxFontSizeMultiplier={1.2}>
              {day.date()}
            </OrvikText>
          </Pressable>
        );
      })}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  strip: { flexGrow: 1, justifyContent: 'center' },
  day: { width: CELL, height: CELL, borderRadius: CELL, alignItems: 'center', justifyContent: 'center' },
});
