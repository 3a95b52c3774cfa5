/** The one text entry that every input types into: the app's type, and no size of its own. */
import { memo, type Ref } from 'react';
import { StyleSheet, TextInput, type TextInputProps } from 'react-native';
import { MAX_FONT_SCALE } from '@/core/device/deviceFacts';
import { fonts } from '@/platform/fonts';
import { growingTextStyle } from '@/platform/growingText';
import { resolveTextColor } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

/** Shows a long value from its beginning. */
const AT_START = { start: 0, end: 0 };

export interface AdaptiveTextInputProps extends TextInputProps {
  readonly ref?: Ref<TextInput>;
}

export const AdaptiveTextInput = memo(function AdaptiveTextInput({
  style,
  placeholderTextColor,
  editable = true,
  readOnly = false,
  selection,
  ...rest
}: AdaptiveTextInputProps) {
  const { fontFamily, fontSize, colors } = useTheme();
  const isReadOnly = readOnly || !editable;
  const { fontFamily: ownFamily, ...own } = StyleSheet.flatten(style) ?? {};
  return (
    <TextInput
      maxFontSizeMultiplier={MAX_FONT_SCALE}
      {...rest}
      editable={!isReadOnly}
      selection={selection ?? (isReadOnly ? AT_START : undefined)}
      placeholderTextColor={placeholderTextColor ?? resolveTextColor(colors, 'tertiary')}
      style={[
        { fontSize: fontSize.body1, color: colors.text.primary },
        styles.entry,
        rest.multiline ? growingTextStyle : undefined,
        own,
        { fontFamily: fonts.styleName(ownFamily ?? fontFamily) },
      ]}
    />
  );
});
AdaptiveTextInput.displayName = 'AdaptiveTextInput';

const styles = StyleSheet.create({
  entry: {
    padding: 0,
    margin: 0,
    minHeight: 0,
    minWidth: 0,
    includeFontPadding: false,
    textAlignVertical: 'center',
    // The field around it shows the focus.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
});
