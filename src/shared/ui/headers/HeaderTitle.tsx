import { Pressable, type StyleProp, StyleSheet, type TextStyle, View } from 'react-native';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { separateTextAndViewStyles } from '@/shared/ui/theme/styleParts';
import type { FontSizeKey } from '@/shared/ui/theme/tokens';
import type { HeaderVariant } from './headerButtons';

const LARGE: Readonly<Record<HeaderVariant, FontSizeKey>> = {
  screen: 'heading3',
  pageSheet: 'heading2',
  bottomSheet: 'title2',
};

export const getHeaderTitleSize = (variant: HeaderVariant, largeTitle: boolean): FontSizeKey =>
  largeTitle ? LARGE[variant] : 'body1';

interface HeaderTitleProps {
  readonly text: string;
  readonly variant: HeaderVariant;
  readonly isLarge: boolean;
  readonly align: 'left' | 'center';
  /** Its text properties go to the text, the others to what is around it. */
  readonly style?: StyleProp<TextStyle>;
  readonly onPress?: () => void;
  readonly onLongPress?: () => void;
}

export function HeaderTitle({ text, variant, isLarge, align, style, onPress, onLongPress }: HeaderTitleProps) {
  const { viewStyle, textStyle } = separateTextAndViewStyles(style);
  const title = (
    <OrvikText
      accessibilityRole="header"
      size={getHeaderTitleSize(variant, isLarge)}
      weight={isLarge ? 'bold' : 'normal'}
      color="emphasis"
      numberOfLines={1}
      adjustsFontSizeToFit
      minimumFontScale={0.5}
      style={[{ textAlign: align }, textStyle]}
    >
      {text}
    </OrvikText>
  );
  if (!onPress && !onLongPress) {
    return (
      <View pointerEvents="none" style={[styles.title, viewStyle]}>
        {title}
      </View>
    );
  }
  // A short cut for fingers: to everybody else the title stays a heading.
  const press = { onPress, onLongPress, accessible: false, tabIndex: -1 } as const;
  return (
    <Pressable {...press} style={[styles.title, viewStyle]}>
      {title}
    </Pressable>
  );
}

const styles = StyleSheet.create({ title: { maxWidth: '100%' } });
