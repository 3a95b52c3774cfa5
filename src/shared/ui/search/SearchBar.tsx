/** The one search field: what is typed is told at once, letter by letter. The caller holds the text. */
import { type ReactNode, type Ref, useImperativeHandle, useRef } from 'react';
import { type StyleProp, StyleSheet, type TextInput, type TextStyle, View, type ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useTranslation } from '@/core/i18n/useTranslation';
import { edge } from '@/platform/ownColors';
import { CloseButton } from '@/shared/ui/buttons/CloseButton';
import { AdaptiveTextInput, type AdaptiveTextInputProps } from '@/shared/ui/primitives/AdaptiveTextInput';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { DURATION_STANDARD, EASING_ENTRANCE } from '@/shared/ui/theme/motion';
import { type ColorName, chosenColor, resolveTextColor } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

export interface SearchBarHandle {
  focus(): void;
  blur(): void;
}

type EntryProps = 'autoFocus' | 'onSubmitEditing' | 'placeholder' | 'placeholderTextColor' | 'returnKeyType';

export interface SearchBarProps extends Pick<AdaptiveTextInputProps, EntryProps> {
  readonly ref?: Ref<SearchBarHandle>;
  readonly value: string;
  readonly onChangeText: (text: string) => void;
  readonly onFocus?: () => void;
  readonly onBlur?: () => void;
  /** Told after the clear button has emptied the text. */
  readonly onClear?: () => void;
  readonly clearable?: boolean;
  readonly accessibilityLabel?: string;
  /** In place of the magnifying glass. */
  readonly prefix?: ReactNode;
  readonly prefixColor?: ColorName;
  /** After the clear button. */
  readonly suffix?: ReactNode;
  /** "bare" is for hosts that draw the surface and its focus themselves. */
  readonly variant?: 'pill' | 'bare';
  readonly styles?: {
    readonly layoutWrapper?: StyleProp<ViewStyle>;
    readonly addonPrefix?: StyleProp<ViewStyle>;
    readonly addonSuffix?: StyleProp<ViewStyle>;
    readonly inputText?: StyleProp<TextStyle>;
  };
  readonly testID?: string;
}

const APPEARANCE = { duration: DURATION_STANDARD, easing: EASING_ENTRANCE };

export function SearchBar({
  ref,
  value,
  onChangeText,
  onFocus,
  onBlur,
  onClear,
  clearable = true,
  placeholder,
  placeholderTextColor,
  accessibilityLabel,
  prefix,
  prefixColor = 'tertiary',
  suffix,
  variant = 'pill',
  styles: parts,
  testID,
  ...entry
}: SearchBarProps) {
  const { t } = useTranslation();
  const { colors, spacing, size, borderRadius, borderWidth, fontSize } = useTheme();
  const field = useRef<TextInput>(null);
  useImperativeHandle(ref, () => ({ focus: () => field.current?.focus(), blur: () => field.current?.blur() }), []);
  const focus = useSharedValue(0);
  const ring = useAnimatedStyle(() => ({ opacity: focus.value }));
  const hint = placeholder ?? t('search.placeholder');
  const isPill = variant === 'pill';

  const clear = () => {
    onChangeText('');
    onClear?.();
    // Whoever empties a search means to search for something else.
    field.current?.focus();
  };
  return (
    <View
      testID={testID}
      style={[
        styles.row,
        { minHeight: size.minHeight, gap: spacing.sm, paddingLeft: spacing.md, paddingRight: spacing.xs },
        isPill && { ...edge, borderRadius: borderRadius.xl, backgroundColor: colors.background.secondary },
        parts?.layoutWrapper,
      ]}
    >
      <View style={parts?.addonPrefix}>
        {prefix ?? <OrvikIcon name="search" type="material" size="title1" color={prefixColor} aria-hidden />}
      </View>
      <AdaptiveTextInput
        inputMode="search"
        returnKeyType="search"
        autoCorrect={false}
        {...entry}
        ref={field}
        testID={testID && `${testID}-input`}
        value={value}
        onChangeText={onChangeText}
        onFocus={() => {
          focus.value = withTiming(1, APPEARANCE);
          onFocus?.();
        }}
        onBlur={() => {
          focus.value = withTiming(0, APPEARANCE);
          onBlur?.();
        }}
        placeholder={hint}
        placeholderTextColor={placeholderTextColor ?? resolveTextColor(colors, 'tertiary')}
        accessibilityLabel={accessibilityLabel ?? hint}
        style={[styles.entry, { fontSize: fontSize.body2 }, parts?.inputText]}
      />
      {clearable && value ? (
        <CloseButton size={size.m24} accessibilityLabel={t('buttons.clear')} onPress={clear} />
      ) : null}
      {suffix ? <View style={parts?.addonSuffix}>{suffix}</View> : null}
      {isPill ? (
        <Animated.View
          pointerEvents="none"
          style={[
            FIXED_POSITION,
            { borderRadius: borderRadius.xl, borderWidth: borderWidth.xs, borderColor: chosenColor(colors) },
            ring,
          ]}
        />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  entry: { flex: 1 },
});
