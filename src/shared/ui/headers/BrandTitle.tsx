import { memo } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import { Avatar } from '@/shared/ui/controls/Avatar';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface BrandTitleProps {
  readonly text: string;
  readonly logoUrl?: string | null;
  /** How many there are; 0 is not worth a badge. */
  readonly badgeContent?: string | number | null;
  readonly accessibilityLabel?: string;
  readonly style?: StyleProp<ViewStyle>;
  readonly textStyle?: StyleProp<TextStyle>;
}

/** A header's title for what belongs to a brand: its logo, the words, and their number. */
export const BrandTitle = memo(function BrandTitle({
  text,
  logoUrl,
  badgeContent,
  accessibilityLabel,
  style,
  textStyle,
}: BrandTitleProps) {
  const { spacing } = useTheme();
  return (
    <View style={[styles.row, { gap: spacing.sm }, style]}>
      {logoUrl ? (
        <View aria-hidden>
          <Avatar size="xs" source={logoUrl} />
        </View>
      ) : null}
      <OrvikText
        accessibilityRole="header"
        accessibilityLabel={accessibilityLabel}
        size="title1"
        weight="bold"
        color="primary"
        numberOfLines={1}
        adjustsFontSizeToFit
        minimumFontScale={0.5}
        style={[styles.text, textStyle]}
      >
        {text}
      </OrvikText>
      {badgeContent ? <OrvikBadge content={badgeContent} color="tertiary" size="sm" /> : null}
    </View>
  );
});
BrandTitle.displayName = 'BrandTitle';

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', maxWidth: '100%' },
  text: { flexShrink: 1 },
});
