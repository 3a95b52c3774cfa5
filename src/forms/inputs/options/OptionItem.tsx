/**
 * One option as a row, a column or a card, for every list that people choose from. It draws and
 * takes the touches; what is chosen, and the mark that says so, are the list's.
 */
import type { ReactElement, ReactNode } from 'react';
import { Pressable, type StyleProp, StyleSheet, type TextStyle, View, type ViewProps } from 'react-native';
import type { StylePart, StyleParts } from '@/forms/inputs/kit/contract';
import type { IndicatorPosition, InputOption } from '@/forms/inputs/kit/inputConfigs';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { onKeys } from '@/shared/ui/controls/keys';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { IMAGES } from '@/shared/ui/images/pictures';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { type ColorName, chosenColor, resolveTextColor } from '@/shared/ui/theme/roles';
import { separateTextAndViewStyles } from '@/shared/ui/theme/styleParts';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { type ItemLayout, imageSizes, indicatorPlace, optionLook, pictureOf } from './optionLook';

interface OptionItemProps {
  /** Its label is in words already. */
  readonly option: InputOption;
  readonly itemLayout?: ItemLayout;
  readonly selected?: boolean;
  readonly disabled?: boolean;
  readonly unavailable?: boolean;
  readonly onPress?: () => void;
  readonly onLongPress?: () => void;
  /** How a screen reader calls it; all but a button say whether they are chosen. */
  readonly role?: 'checkbox' | 'radio' | 'switch' | 'button';
  /** Draws the box around the item, such as one that moves. */
  readonly renderBox?: (props: ViewProps) => ReactElement;
  readonly color?: ColorName;
  readonly indicator?: ReactNode;
  readonly indicatorPosition?: IndicatorPosition;
  readonly children?: ReactNode;
  readonly inputTextStyle?: StyleProp<TextStyle>;
  readonly styles?: StyleParts;
}

/** The text's own colour is the field's; an option's says whether it is chosen. */
export function withoutColor(style: StyleProp<TextStyle>): TextStyle {
  const { color: _, ...rest } = StyleSheet.flatten(style) ?? {};
  return rest;
}

function textColorOf({ disabled, unavailable, color, selected }: OptionItemProps): ColorName {
  if (disabled) return 'disabled';
  if (unavailable) return 'secondary';
  return color ?? (selected ? 'primary' : 'secondary');
}

/** What a long press takes away goes by the keys for it, too: nobody holds a key down. */
const keysFor = (press?: () => void, remove?: () => void) =>
  onKeys({ ...(press && { ' ': press }), ...(remove && { Delete: remove, Backspace: remove }) });

export function OptionItem(props: OptionItemProps) {
  const { option, itemLayout = 'row', selected = false, disabled = false, unavailable = false } = props;
  const {
    onPress,
    onLongPress,
    role = 'button',
    renderBox = (box) => <View {...box} />,
    children,
    styles: parts = {},
  } = props;
  const { indicator, indicatorPosition = 'left' } = props;
  const theme = useTheme();
  const color = resolveTextColor(theme.colors, textColorOf(props));
  const look = optionLook(theme, itemLayout);

  const isAt = (...positions: readonly IndicatorPosition[]) => positions.includes(indicatorPosition);
  // Over a corner it could cover a price, a count or the buttons there.
  const isTagWithin = itemLayout === 'row' || Boolean(children);
  const mark = indicator ? (
    <View style={[indicatorPlace(theme, indicatorPosition), parts.indicator]}>{indicator}</View>
  ) : null;
  const image = pictureOf(option);

  const content = (
    <>
      {isAt('left', 'leftCorner') ? mark : null}
      {image ? (
        <View>
          <View
            style={[
              styles.picture,
              imageSizes(theme, itemLayout),
              unavailable && !disabled && styles.dimmed,
              parts.image,
            ]}
          >
            <CachedImage
              source={{ uri: image }}
              placeholder={IMAGES.CARD_DEFAULT}
              cacheProfile="web"
              resizeMode="cover"
              accessible={false}
              style={styles.filling}
            />
          </View>
          {isAt('imageLeftCorner', 'imageRightCorner') ? mark : null}
        </View>
      ) : null}
      {option.icon && !image ? (
        <OrvikIcon
          accessible={false}
          aria-hidden
          {...option.icon}
          size={option.icon.size ?? 'body1'}
          color={color}
          style={parts.icon}
        />
      ) : null}
      <OptionTexts
        {...{ option, itemLayout, color, parts, isTagWithin }}
        inputTextStyle={withoutColor(props.inputTextStyle)}
        hasPicture={Boolean(image || option.icon)}
      />
      {isAt('right', 'rightCorner') ? mark : null}
      {children}
    </>
  );

  const isPressable = Boolean(onPress || onLongPress);
  const isBlocked = disabled || unavailable;
  const box = [look.content, parts.container, parts.content, disabled && styles.disabled];
  const item = (
    <>
      {isPressable ? (
        <Pressable
          {...(isBlocked ? undefined : keysFor(onPress, onLongPress))}
          role={role}
          aria-checked={role === 'button' ? undefined : selected}
          disabled={isBlocked}
          onPress={onPress}
          onLongPress={onLongPress}
          style={({ pressed }) => [...box, pressed && styles.pressed]}
        >
          {content}
        </Pressable>
      ) : (
        <View style={box}>{content}</View>
      )}
      {isTagWithin ? null : <OptionTag {...{ option, itemLayout, color }} style={[look.tag, parts.tag]} />}
    </>
  );
  // Seen at a glance, from among many.
  const outline = selected && itemLayout === 'card' && { borderColor: chosenColor(theme.colors) };
  return renderBox({ style: [look.wrapper, parts.wrapper, outline], children: item });
}
OptionItem.displayName = 'OptionItem';

interface TextsProps {
  readonly option: InputOption;
  readonly itemLayout: ItemLayout;
  readonly color: string;
  readonly hasPicture: boolean;
  readonly isTagWithin: boolean;
  readonly inputTextStyle: TextStyle;
  readonly parts: StyleParts;
}

function OptionTexts({ option, itemLayout, color, hasPicture, isTagWithin, inputTextStyle, parts }: TextsProps) {
  const { label, sublabel, tip } = option;
  const look = optionLook(useTheme(), itemLayout);
  const inRow = itemLayout === 'row';
  const shrinks = { ellipsizeMode: 'middle', adjustsFontSizeToFit: true, minimumFontScale: 0.8 } as const;
  return (
    <View
      style={[
        look.texts,
        hasPicture && look.textsAfterPicture,
        option.tag && !isTagWithin ? look.textsWithTag : null,
        parts.textContainer,
      ]}
    >
      <View style={[look.labels, parts.labelContainer]}>
        {label ? (
          <OrvikText
            {...shrinks}
            size="body1"
            color={color}
            numberOfLines={sublabel ? 2 : 3}
            style={[inputTextStyle, look.text, withoutColor(parts.label)]}
          >
            {label}
          </OrvikText>
        ) : null}
        {sublabel ? (
          <OrvikText
            {...shrinks}
            size="caption1"
            color={color}
            numberOfLines={2}
            style={[look.text, styles.quiet, parts.sublabel]}
          >
            {sublabel}
          </OrvikText>
        ) : null}
      </View>
      {tip || isTagWithin ? (
        <View style={inRow ? styles.end : look.labels}>
          {isTagWithin ? <OptionTag {...{ option, itemLayout, color }} style={parts.tag} /> : null}
          {tip ? (
            <OrvikText
              size={itemLayout === 'card' ? 'caption2' : 'body1'}
              color={color}
              numberOfLines={1}
              style={[styles.quiet, parts.tip]}
            >
              {tip}
            </OrvikText>
          ) : null}
        </View>
      ) : null}
    </View>
  );
}

interface TagProps {
  readonly option: InputOption;
  readonly itemLayout: ItemLayout;
  readonly color: string;
  readonly style?: StylePart;
}

function OptionTag({ option: { tag, tagVariant }, itemLayout, color, style }: TagProps) {
  const text = useLabelTranslator()(tag);
  if (!text) return null;
  const { viewStyle, textStyle } = separateTextAndViewStyles(style);
  return (
    <View style={viewStyle}>
      <OrvikText
        size={itemLayout === 'column' ? 'body1' : 'caption2'}
        color={tagVariant ?? color}
        numberOfLines={1}
        style={textStyle}
      >
        {text}
      </OrvikText>
    </View>
  );
}

const styles = StyleSheet.create({
  disabled: { opacity: 0.5 },
  pressed: { opacity: 0.7 },
  dimmed: { opacity: 0.4 },
  picture: { overflow: 'hidden' },
  filling: { width: '100%', height: '100%' },
  quiet: { opacity: 0.7 },
  end: { alignItems: 'flex-end', flexShrink: 0 },
});
