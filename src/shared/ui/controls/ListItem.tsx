/** The standard row of a list: a picture or icon, what it is, its value, and a sign that it leads on. */
import type { ReactNode } from 'react';
import {
  Pressable,
  type PressableProps,
  type StyleProp,
  StyleSheet,
  View,
  type ViewProps,
  type ViewStyle,
} from 'react-native';
import { CachedImage, type CachedImageProps } from '@/shared/ui/images/CachedImage';
import type { ImageSource } from '@/shared/ui/images/imageSource';
import { OrvikIcon, type OrvikIconProps } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText, type OrvikTextProps } from '@/shared/ui/primitives/OrvikText';
import { type TapGuardOptions, useGuardedCallback } from '@/shared/ui/primitives/tapGuard';
import { shadowStyle } from '@/shared/ui/theme/shadows';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface ListItemLook {
  readonly title?: string;
  readonly subtitle?: string;
  readonly value?: string;
  /** Elements in place of the row's own; null for nothing at all. */
  readonly left?: ReactNode;
  readonly main?: ReactNode;
  readonly right?: ReactNode;
  readonly emoji?: string;
  readonly icon?: OrvikIconProps;
  readonly image?: string | ImageSource;
  readonly imageProps?: Pick<CachedImageProps, 'cacheProfile' | 'placeholder' | 'style'> & {
    readonly onImageLoad?: CachedImageProps['onLoad'];
    readonly onImageError?: CachedImageProps['onError'];
  };
  /** Laid over the sign that the row leads on; null hides it. */
  readonly chevronIcon?: Partial<OrvikIconProps> | null;
  readonly titleProps?: Partial<OrvikTextProps>;
  readonly subtitleProps?: Partial<OrvikTextProps>;
  readonly valueProps?: Partial<OrvikTextProps>;
  readonly leftContainerStyle?: StyleProp<ViewStyle>;
  readonly mainContainerStyle?: StyleProp<ViewStyle>;
  readonly rightContainerStyle?: StyleProp<ViewStyle>;
}

/** `throttleMode` "component" is for rows that people tick one after the other. */
interface ListItemProps<Item> extends ListItemLook, ViewProps, Pick<TapGuardOptions, 'throttleMode'> {
  readonly item?: Item;
  readonly onPress?: (item: Item | undefined) => unknown;
  readonly disabled?: boolean;
  readonly touchableProps?: Omit<PressableProps, 'onPress' | 'disabled' | 'style' | 'children'>;
  readonly containerStyle?: StyleProp<ViewStyle>;
  readonly disabledContainerStyle?: StyleProp<ViewStyle>;
}

/** The row speaks for what it shows. */
const SILENT = { accessible: false, 'aria-hidden': true } as const;

export function ListItem<Item>({
  item,
  onPress,
  disabled = false,
  throttleMode,
  touchableProps,
  style,
  containerStyle,
  disabledContainerStyle,
  title,
  subtitle,
  value,
  left,
  main,
  right,
  emoji,
  icon,
  image,
  imageProps,
  chevronIcon,
  titleProps,
  subtitleProps,
  valueProps,
  leftContainerStyle,
  mainContainerStyle,
  rightContainerStyle,
  ...rest
}: ListItemProps<Item>) {
  const { spacing, size, colors } = useTheme();
  const handlePress = useGuardedCallback(onPress && (() => onPress(item)), { disabled, throttleMode });
  const look = { title, subtitle, value, left, main, right, emoji, icon, image, imageProps, chevronIcon };
  const content = (
    <>
      <Left {...look} leftContainerStyle={leftContainerStyle} />
      <Main {...look} {...{ titleProps, subtitleProps, mainContainerStyle }} />
      <Right {...look} {...{ valueProps, rightContainerStyle }} isPressable={onPress !== undefined} />
    </>
  );
  const row = [
    styles.row,
    { paddingHorizontal: spacing.md, paddingVertical: spacing.sm, gap: spacing.md, minHeight: size.m56 },
    { outlineColor: colors.text.primary },
    style,
    containerStyle,
    disabled && [styles.disabled, disabledContainerStyle],
  ];
  if (!onPress) {
    return (
      <View {...rest} style={row}>
        {content}
      </View>
    );
  }
  return (
    <Pressable
      accessibilityRole="button"
      {...rest}
      {...touchableProps}
      disabled={disabled}
      onPress={handlePress}
      style={({ pressed }) => [row, pressed && styles.pressed]}
    >
      {content}
    </Pressable>
  );
}

function Left({ left, emoji, icon, image, imageProps = {}, leftContainerStyle }: ListItemLook) {
  const { size, borderRadius, shadow } = useTheme();
  const { onImageLoad, onImageError, cacheProfile = 'web', placeholder, style } = imageProps;
  if (left === null || (left === undefined && !emoji && !icon && !image)) return null;

  let visual = left;
  if (left !== undefined) visual = left;
  else if (emoji) {
    visual = (
      <OrvikText {...SILENT} size="heading3" style={{ lineHeight: size.m32 }}>
        {emoji}
      </OrvikText>
    );
  } else if (icon) visual = <OrvikIcon {...SILENT} size="body1" color="primary" {...icon} />;
  else {
    visual = (
      <CachedImage
        source={typeof image === 'string' ? { uri: image } : image}
        placeholder={placeholder}
        cacheProfile={cacheProfile}
        onLoad={onImageLoad}
        onError={onImageError}
        style={[
          { width: size.m56, height: size.m56, borderRadius: borderRadius.sm, overflow: 'hidden' },
          shadowStyle(shadow.tertiary),
          style,
        ]}
      />
    );
  }
  return <View style={leftContainerStyle}>{visual}</View>;
}

function Main({ main, title, subtitle, titleProps, subtitleProps, mainContainerStyle }: ListItemLook) {
  const { spacing, isNarrow } = useTheme();
  return (
    <View style={[styles.main, mainContainerStyle]}>
      {main !== undefined ? (
        main
      ) : (
        <>
          {title ? (
            <OrvikText
              numberOfLines={2}
              ellipsizeMode="middle"
              // Smaller words rather than cut ones.
              adjustsFontSizeToFit={isNarrow}
              minimumFontScale={0.7}
              {...titleProps}
            >
              {title}
            </OrvikText>
          ) : null}
          {subtitle ? (
            <OrvikText
              size="caption2"
              color="secondary"
              numberOfLines={isNarrow ? 3 : 2}
              {...subtitleProps}
              style={[{ marginTop: spacing.xxs }, subtitleProps?.style]}
            >
              {subtitle}
            </OrvikText>
          ) : null}
        </>
      )}
    </View>
  );
}

function Right({
  right,
  value,
  valueProps,
  chevronIcon,
  rightContainerStyle,
  isPressable,
}: ListItemLook & { readonly isPressable: boolean }) {
  const { spacing, isNarrow } = useTheme();
  const content =
    right !== undefined ? (
      right
    ) : value ? (
      <OrvikText
        color="secondary"
        numberOfLines={1}
        ellipsizeMode="middle"
        // An amount with its end cut off is another amount.
        adjustsFontSizeToFit
        minimumFontScale={0.7}
        {...valueProps}
        style={[styles.value, valueProps?.style]}
      >
        {value}
      </OrvikText>
    ) : null;
  const hasChevron = isPressable && chevronIcon !== null && !isNarrow;
  if (!content && !hasChevron) return null;
  return (
    <View style={[styles.right, rightContainerStyle]}>
      {content}
      {hasChevron ? (
        <OrvikIcon
          {...SILENT}
          name="chevron_right"
          type="material"
          size="title2"
          color="tertiary"
          {...chevronIcon}
          // The glyph has air of its own, which would keep it off the row's edge.
          style={[{ marginRight: -(spacing.sm + spacing.xxs) }, chevronIcon?.style]}
        />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  // Groups of rows cut off what reaches over their edge, focus rings as well.
  row: { flexDirection: 'row', alignItems: 'center', outlineOffset: -3 },
  pressed: { opacity: 0.7 },
  disabled: { opacity: 0.5 },
  main: { flex: 1, justifyContent: 'center' },
  right: { flexDirection: 'row', alignItems: 'center', maxWidth: '50%' },
  value: { flexShrink: 1 },
});
