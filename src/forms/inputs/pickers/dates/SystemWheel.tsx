/** The phone's own wheels, in the place of ours where it has some. */
import { StyleSheet, View } from 'react-native';
import { getRegionalLocale } from '@/core/locale/locale';
import { DateWheel } from '@/platform/dateWheel';
import type { DateWheelProps } from '@/platform/dateWheel/types';
import { localeFacts } from '@/platform/localeFacts';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { WHEEL_HEIGHT } from '../Wheel';
import type { DatePickerProps } from './MonthCalendar';

interface SystemWheelProps
  extends Pick<DatePickerProps, 'min' | 'max' | 'disabled' | 'style' | 'onChange' | 'onSpinningChange'> {
  readonly kind: DateWheelProps['mode'];
  readonly value: Date;
  readonly minuteInterval?: number;
  readonly is24Hour?: boolean;
}

export const hasSystemWheel = DateWheel !== null;

export function SystemWheel({
  kind,
  value,
  is24Hour = localeFacts.uses24HourClock(),
  disabled = false,
  style,
  ...props
}: SystemWheelProps) {
  const { mode } = useTheme();
  if (!DateWheel) return null;
  return (
    <View
      pointerEvents={disabled ? 'none' : 'auto'}
      style={[styles.wheels, disabled && styles.disabled, style?.container]}
    >
      <DateWheel
        {...props}
        mode={kind}
        date={value}
        locale={`${getRegionalLocale()}@hours=${is24Hour ? 'h23' : 'h12'}`}
        isDark={mode === 'dark'}
        style={styles.wheel}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  wheels: { height: WHEEL_HEIGHT, alignSelf: 'stretch' },
  wheel: { flex: 1 },
  disabled: { opacity: 0.5 },
});
