/**
 * The one entry that people type into: the theme's type, growing with the person's own within the
 * bounds that the layouts stand, and no size or border of its own. The field around it has those.
 */
import { type Ref, useImperativeHandle, useRef } from 'react';
import { StyleSheet, TextInput, type TextInputProps } from 'react-native';
import { IS_IOS, MAX_FONT_SCALE } from '@/core/device/deviceFacts';
import { fonts } from '@/platform/fonts';
import { useGrowingText } from '@/platform/growingText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

/** A value that nobody edits shows from its beginning. */
const FROM_START = { start: 0, end: 0 };
/** An iPhone's keys for numbers have none to put them away, unless it is asked for. */
const hasNoReturnKey = ({ keyboardType }: TextInputProps): boolean => IS_IOS && /-pad$/.test(keyboardType ?? '');

export interface AdaptiveTextInputProps extends TextInputProps {
  readonly ref?: Ref<TextInput>;
}

export function AdaptiveTextInput({
  ref,
  editable = true,
  readOnly = false,
  selection,
  style,
  ...entry
}: AdaptiveTextInputProps) {
  const { colors, fontFamily, fontSize } = useTheme();
  const input = useRef<TextInput>(null);
  useImperativeHandle(ref, () => input.current as TextInput, []);
  const growing = useGrowingText(input, entry.multiline === true);
  const isFixed = readOnly || !editable;
  const { fontFamily: family = fontFamily, ...own } = StyleSheet.flatten(style) ?? {};
  return (
    <TextInput
      ref={input}
      maxFontSizeMultiplier={MAX_FONT_SCALE}
      placeholderTextColor={colors.text.tertiary}
      returnKeyType={hasNoReturnKey(entry) ? 'done' : undefined}
      {...entry}
      editable={!isFixed}
      selection={selection ?? (isFixed ? FROM_START : undefined)}
      style={[
        styles.bare,
        growing,
        { color: colors.text.primary, fontSize: fontSize.body1 },
        own,
        { fontFamily: fonts.styleName(family) },
      ]}
    />
  );
}

const styles = StyleSheet.create({
  bare: {
    minHeight: 0,
    // Else a browser's entry keeps room for twenty letters and runs out of its row.
    minWidth: 0,
    margin: 0,
    padding: 0,
    includeFontPadding: false,
    textAlignVertical: 'center',
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
});
