/**
 * A one-time code in boxes. One unseen entry lies over them, so that typing, pasting and the
 * system's own filling in all arrive the same way.
 */
import { memo, type Ref } from 'react';
import { StyleSheet, TextInput, View, type ViewStyle } from 'react-native';
import Animated, {
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useWindowSize } from '@/platform/windowSize';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { chosenColor } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { CODE_LENGTH } from './useOtpCodeInput';

const PLACES = Array.from({ length: CODE_LENGTH }, (_, place) => place);
const SHAKE_AMPLITUDE = 10;
const SHAKE_MS = 50;
/** On a tablet the boxes don't grow any more. */
const WIDEST_WINDOW = 440;

export interface OTPCodeInputProps {
  readonly code: string;
  readonly isFocused: boolean;
  readonly hasError: boolean;
  readonly shakeAnimation: SharedValue<number>;
  readonly disabled?: boolean;
  readonly inputRef: Ref<TextInput>;
  readonly onChangeText: (text: string) => void;
  readonly onFocus: () => void;
  readonly onBlur: () => void;
  /** The Enter key. */
  readonly onSubmitEditing?: () => void;
  /** For a surface on which the usual frame of the box that is typed into can't be told apart. */
  readonly focusedStyle?: ViewStyle;
}

/** The row says no, as a head does. */
export function useShake() {
  const offset = useSharedValue(0);
  const shake = () => {
    const swing = { duration: SHAKE_MS };
    offset.value = withSequence(
      withTiming(SHAKE_AMPLITUDE, swing),
      withRepeat(withTiming(-SHAKE_AMPLITUDE, swing), 3, true),
      withTiming(0, swing),
    );
  };
  return { offset, shake };
}

export const OTPCodeInput = memo(function OTPCodeInput({
  code,
  isFocused,
  hasError,
  shakeAnimation,
  disabled = false,
  inputRef,
  focusedStyle,
  ...entry
}: OTPCodeInputProps) {
  const { colors, spacing, borderRadius } = useTheme();
  const { t } = useTranslation();
  const width = Math.min(useWindowSize().width, WIDEST_WINDOW) - spacing.xxl;
  const active = isFocused ? Math.min(code.length, CODE_LENGTH - 1) : -1;
  const shaken = useAnimatedStyle(() => ({ transform: [{ translateX: shakeAnimation.value }] }));

  const boxOf = (index: number): ViewStyle => ({
    width: Math.floor(width / 6),
    height: Math.floor(width / 5.4),
    borderRadius: borderRadius.sm,
    borderColor: colors.border.secondary,
    backgroundColor: colors.background.elevated,
    ...(index < code.length && { borderColor: colors.border.primary }),
    ...(hasError && { borderColor: colors.semantic.error.main, backgroundColor: colors.semantic.error.subtle }),
    ...(index === active && { borderColor: chosenColor(colors), ...focusedStyle }),
  });

  return (
    <Animated.View pointerEvents={disabled ? 'none' : 'auto'} style={[styles.row, disabled && styles.disabled, shaken]}>
      {PLACES.map((place) => (
        <View key={place} testID={`otp-box-${place}`} style={[styles.box, boxOf(place)]} aria-hidden>
          <OrvikText size="display2" allowFontScaling={false}>
            {code[place] ?? ''}
          </OrvikText>
        </View>
      ))}
      <TextInput
        ref={inputRef}
        autoFocus
        testID="otp-code-input"
        {...entry}
        value={code}
        // Enter leaves the focus where it is; browsers know only the second.
        submitBehavior="submit"
        blurOnSubmit={false}
        selection={{ start: code.length, end: code.length }}
        caretHidden
        keyboardType="number-pad"
        inputMode="numeric"
        textContentType="oneTimeCode"
        autoComplete="one-time-code"
        allowFontScaling={false}
        underlineColorAndroid="transparent"
        accessibilityLabel={t('reception.phoneVerification.code')}
        accessibilityHint={t('reception.phoneVerification.codeHint', { length: CODE_LENGTH })}
        style={styles.entry}
      />
    </Animated.View>
  );
});

const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'space-between', gap: 8 },
  disabled: { opacity: 0.5 },
  box: { flexShrink: 1, alignItems: 'center', justifyContent: 'center', borderWidth: 2, overflow: 'hidden' },
  /** Large enough that no browser zooms in on it. */
  entry: {
    ...FIXED_POSITION,
    fontSize: 16,
    color: 'transparent',
    backgroundColor: 'transparent',
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
});
