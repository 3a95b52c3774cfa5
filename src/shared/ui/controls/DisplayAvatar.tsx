/** The picture of a person or brand; without one initials, and without a name a glyph. */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getInitials } from '@/settings/person/names';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import type { ImageSource } from '@/shared/ui/images/imageSource';
import { IMAGES } from '@/shared/ui/images/pictures';
import { OrvikIcon, type OrvikIconProps } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { FLEX_ROW_CENTER } from '@/shared/ui/theme/layout';
import { shadowStyle } from '@/shared/ui/theme/shadows';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import {
  type AvatarShape,
  type AvatarSize,
  getAvatarSize,
  getIconSize,
  getShapeBorderRadius,
  getTextSize,
} from './avatarMeasures';

export interface DisplayAvatarProps {
  readonly size?: AvatarSize | number;
  readonly shape?: AvatarShape;
  readonly source?: string | { readonly uri?: string | null } | null;
  /** Chooses the picture that stands in while the person's own loads, or when it cannot be had. */
  readonly gender?: string | null;
  /** In place of the one by gender. */
  readonly placeholder?: ImageSource;
  /** A name, of which the initials are shown. */
  readonly text?: string | null;
  readonly icon?: Partial<OrvikIconProps> | null;
  readonly containerStyle?: StyleProp<ViewStyle>;
  readonly style?: StyleProp<ViewStyle>;
  readonly textStyle?: StyleProp<TextStyle>;
  readonly accessibilityLabel?: string;
  readonly testID?: string;
  readonly children?: ReactNode;
}

function standInFor(gender: string | null | undefined): number {
  if (!gender) return IMAGES.ORVIK_LOGO;
  if (gender === 'f') return IMAGES.AVATAR_FEMALE;
  return gender === 'm' ? IMAGES.AVATAR_MALE : IMAGES.AVATAR_UNKNOWN;
}

export const addressOf = (source: DisplayAvatarProps['source']): string | undefined =>
  (typeof source === 'string' ? source : source?.uri) || undefined;

export function DisplayAvatar({
  size = 'md',
  shape = 'circle',
  source,
  gender,
  placeholder = standInFor(gender),
  text,
  icon,
  containerStyle,
  style,
  textStyle,
  accessibilityLabel,
  testID,
  children,
}: DisplayAvatarProps) {
  const theme = useTheme();
  const { t } = useTranslation();
  const side = getAvatarSize(theme.size, size);
  const uri = addressOf(source);
  const initials = text ? getInitials(text) : '';
  const square = { width: side, height: side, borderRadius: getShapeBorderRadius(theme.borderRadius, shape, side) };

  let content: ReactNode;
  if (uri) {
    content = (
      <CachedImage
        source={{ uri }}
        placeholder={placeholder}
        cacheProfile="web"
        accessibilityLabel={accessibilityLabel ?? t('me.imageLabel')}
        style={{ width: side, height: side }}
      />
    );
  } else if (initials) {
    content = (
      <OrvikText
        size={getTextSize(side)}
        weight="bold"
        numberOfLines={1}
        adjustsFontSizeToFit
        allowFontScaling={false}
        accessibilityLabel={accessibilityLabel}
        // The name itself stands beside them, or on the button around them.
        aria-hidden={!accessibilityLabel}
        style={[styles.initials, textStyle]}
      >
        {initials}
      </OrvikText>
    );
  } else {
    content = (
      <OrvikIcon
        name="person"
        type="material"
        size={getIconSize(side)}
        color="primary"
        allowFontScaling={false}
        {...icon}
      />
    );
  }

  return (
    <View testID={testID} style={[square, shadowStyle(theme.shadow.tertiary), containerStyle]}>
      <View
        style={[
          FLEX_ROW_CENTER,
          styles.disc,
          square,
          { backgroundColor: theme.colors.background.grouped, borderColor: theme.colors.border.secondary },
          style,
        ]}
      >
        {content}
        {children}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  disc: { borderWidth: StyleSheet.hairlineWidth, overflow: 'hidden' },
  initials: { textAlign: 'center' },
});
