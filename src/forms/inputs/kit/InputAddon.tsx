/** What stands before or after an entry: a text, an icon, or a control of its own. */
import { isValidElement } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, View } from 'react-native';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { separateTextAndViewStyles } from '@/shared/ui/theme/styleParts';
import type { Addon } from './contract';

/** An icon carries more than a letter of its size; in large entries it would outgrow the row. */
const ICON = { scale: 1.4, most: 44 };

interface InputAddonProps {
  readonly addon?: Addon;
  readonly customStyle?: StyleProp<TextStyle>;
  readonly inputTextStyle?: StyleProp<TextStyle>;
  readonly testID?: string;
}

function drawAddon(addon: Addon, textStyle: TextStyle) {
  if (typeof addon === 'string' || typeof addon === 'number') return <OrvikText style={textStyle}>{addon}</OrvikText>;
  if (isValidElement(addon)) return addon;
  if (!('name' in addon) || !addon.name) return null;
  const { fontSize, color } = textStyle;
  const size = addon.size ?? (fontSize === undefined ? undefined : Math.min(fontSize * ICON.scale, ICON.most));
  return (
    <OrvikIcon
      accessible={false}
      aria-hidden
      name={addon.name}
      type={addon.type}
      size={size}
      color={addon.color ?? (typeof color === 'string' ? color : undefined)}
      style={addon.style}
    />
  );
}

export function InputAddon({ addon, customStyle, inputTextStyle, testID }: InputAddonProps) {
  if (addon === undefined || addon === null) return null;
  const style = customStyle ? StyleSheet.flatten([inputTextStyle, customStyle]) : inputTextStyle;
  const { viewStyle, textStyle } = separateTextAndViewStyles(style);
  const drawn = drawAddon(addon, textStyle);
  return drawn ? (
    <View testID={testID} style={customStyle ? viewStyle : undefined}>
      {drawn}
    </View>
  ) : null;
}
