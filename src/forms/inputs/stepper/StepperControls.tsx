/** A minus and a plus button with the value beside or between them: the one way to count in the app, quieter than what comes next. */
import { memo, type ReactNode } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import { feel } from '@/core/events/feel';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import type { IconDescription } from '@/shared/ui/primitives/OrvikIcon';
import type { ButtonSize } from '@/shared/ui/theme/buttonSizes';
import type { ColorName } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { type MoneyProps, precisionOf, StepperValue, type StepperValueProps } from './StepperValue';
import { useContinuousPress } from './useContinuousPress';
import { useTypedValue } from './useTypedValue';

export interface StepperControlsProps extends MoneyProps, Pick<StepperValueProps, 'renderTextInput'> {
  readonly value: number | null;
  readonly onDecrement: () => void;
  readonly onIncrement: () => void;
  readonly decrementDisabled?: boolean;
  readonly incrementDisabled?: boolean;
  readonly textPosition?: 'left' | 'center' | 'right' | 'none';
  readonly textColor?: ColorName;
  readonly minusIcon?: Partial<IconDescription>;
  /** Where a step down does something else, such as taking the last piece away. */
  readonly minusName?: string;
  readonly plusIcon?: Partial<IconDescription>;
  readonly size?: ButtonSize;
  /** What is counted, for screen readers. */
  readonly name?: string;
  /** Each step is a piece of it, not a change of its value. */
  readonly isPieces?: boolean;
  readonly style?: StyleProp<ViewStyle>;
  readonly decrementButtonStyle?: StyleProp<ViewStyle>;
  readonly incrementButtonStyle?: StyleProp<ViewStyle>;
  readonly valueStyle?: StyleProp<TextStyle>;
  /** In place of the value. */
  readonly renderValue?: ReactNode;
  /** Holding a button repeats its step; the bounds say how fast. */
  readonly continuousPress?: boolean;
  readonly min?: number;
  readonly max?: number;
  readonly step?: number;
  readonly onPressIn?: () => void;
  readonly onPressOut?: () => void;
  /** A tap on the value lets the person type it; the buttons then change what is typed. */
  readonly editable?: boolean;
  /** Hears of what is typed. */
  readonly onValueChange?: (value: number | null) => void;
}

export const StepperControls = memo(function StepperControls({
  value,
  onDecrement,
  onIncrement,
  decrementDisabled = false,
  incrementDisabled = false,
  textPosition = 'center',
  textColor = 'primary',
  minusIcon,
  minusName,
  plusIcon,
  size = 'sm',
  name,
  isPieces = false,
  style,
  decrementButtonStyle,
  incrementButtonStyle,
  valueStyle,
  renderValue,
  continuousPress = false,
  onPressIn,
  onPressOut,
  editable = false,
  onValueChange,
  renderTextInput,
  currency,
  locale,
  symbol,
  precision,
  ...bounds
}: StepperControlsProps) {
  const { t } = useTranslation();
  const { spacing, colors } = useTheme();
  const money = { currency, locale, symbol, precision };
  const typing = useTypedValue({ value, precision: precisionOf(money), isMoney: Boolean(currency), onValueChange });
  const decrease = () => typing.step(-1) || onDecrement();
  const increase = () => typing.step(1) || onIncrement();
  const press = useContinuousPress({
    ...bounds,
    value,
    decrementDisabled,
    incrementDisabled,
    onPressOut,
    onDecrement: decrease,
    onIncrement: increase,
    enabled: continuousPress,
  });
  const named = (action: string): string => listTexts(action, name);
  const counted = isPieces ? name : undefined;
  const shown = renderValue ?? (
    <StepperValue
      {...{ ...money, value, typing, editable, name, renderTextInput }}
      color={textColor}
      style={valueStyle}
    />
  );
  const common = {
    variant: 'clear',
    size,
    allowConcurrent: true,
    disableAutoDisabledStyle: true,
    onPressIn,
    onPressOut: press.handlePressOut,
  } as const;
  const after = (step: () => unknown) => () => {
    feel();
    step();
  };
  return (
    <View style={[styles.row, { gap: spacing.xs }, style]}>
      {textPosition === 'left' ? shown : null}
      <View {...press.touchSafetyHandlers}>
        <IconButton
          {...common}
          icon={{ name: 'item-minus', ...minusIcon }}
          color={decrementDisabled ? colors.text.disabled : 'primary'}
          accessibilityLabel={
            minusName ?? (counted ? t('form.oneLess', { name: counted }) : named(t('form.decreaseValue')))
          }
          disabled={decrementDisabled}
          onPress={decrementDisabled ? undefined : after(decrease)}
          onLongPress={press.startDecrement}
          style={decrementButtonStyle}
        />
      </View>
      {textPosition === 'center' ? shown : null}
      <View {...press.touchSafetyHandlers}>
        <IconButton
          {...common}
          icon={{ name: 'item-add', ...plusIcon }}
          color={incrementDisabled ? colors.text.disabled : 'primary'}
          accessibilityLabel={counted ? t('form.oneMore', { name: counted }) : named(t('form.increaseValue'))}
          disabled={incrementDisabled}
          onPress={incrementDisabled ? undefined : after(increase)}
          onLongPress={press.startIncrement}
          style={incrementButtonStyle}
        />
      </View>
      {textPosition === 'right' ? shown : null}
    </View>
  );
});
StepperControls.displayName = 'StepperControls';

const styles = StyleSheet.create({ row: { flexDirection: 'row', alignItems: 'center' } });
