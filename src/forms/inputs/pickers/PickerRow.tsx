/** The line of an input that opens a picker. */
import { Pressable, StyleSheet } from 'react-native';
import type { InputProps } from '@/forms/inputs/kit/contract';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { resolveTextColor } from '@/shared/ui/theme/roles';
import { separateTextAndViewStyles } from '@/shared/ui/theme/styleParts';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

const NO_TEXT = '\u200b';

interface PickerRowProps
  extends Pick<
    InputProps,
    'placeholder' | 'placeholderTextColor' | 'styles' | 'testID' | 'accessibilityHint' | 'aria-describedby'
  > {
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
  accessibilityHint,
  'aria-describedby': describedBy,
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
      accessibilityHint={[accessibilityHint, hint].filter(Boolean).join('. ')}
      // A button is neither required nor invalid by itself: the message says it.
      {...{ 'aria-describedby': describedBy }}
      disabled={disabled}
      onPress={onPress}
      style={[styles.row, viewStyle]}
      testID={testID}
    >
      <OrvikText numberOfLines={1} adjustsFontSizeToFit style={[textStyle, !text && { color: placeholderColor }]}>
        {/* As high as with a text, or nobody could see the focus on an empty row. */}
        {text || placeholder || NO_TEXT}
      </OrvikText>
    </Pressable>
  );
}

const styles = StyleSheet.create({ row: { flexGrow: 1, flexShrink: 1, justifyContent: 'center' } });
