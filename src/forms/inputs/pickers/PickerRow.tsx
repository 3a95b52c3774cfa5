/** The line of an input that opens a picker. */
import { Pressable, StyleSheet } from 'react-native';
import type { InputProps } from '@/forms/inputs/kit/contract';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { resolveTextColor } from '@/shared/ui/theme/roles';
import { separateTextAndViewStyles } from '@/shared/ui/theme/styleParts';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface PickerRowProps extends Pick<InputProps, 'placeholder' | 'placeholderTextColor' | 'styles' | 'testID'> {
  readonly text: string;
  readonly name: string;
  readonly hint?: string;
  readonly disabled: boolean;
  readonly onPress: () => void;
}

export function PickerRow({
  text,
  placeholder = '',
  placeholderTextColor,
  name,
  hint,
  disabled,
  onPress,
  styles: parts,
  testID,
}: PickerRowProps) {
  const { colors } = useTheme();
  const { viewStyle, textStyle } = separateTextAndViewStyles([parts?.inputContainer, parts?.inputText]);
  const placeholderColor = placeholderTextColor ?? resolveTextColor(colors, 'tertiary');
  return (
    <Pressable
      role="button"
      aria-label={name}
      accessibilityHint={hint}
      disabled={disabled}
      onPress={onPress}
      style={[styles.row, viewStyle]}
      testID={testID}
    >
      <OrvikText numberOfLines={1} style={[textStyle, !text && { color: placeholderColor }]}>
        {text || placeholder}
      </OrvikText>
    </Pressable>
  );
}

const styles = StyleSheet.create({ row: { flexGrow: 1, flexShrink: 1, justifyContent: 'center' } });
