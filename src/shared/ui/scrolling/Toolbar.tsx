/** A row of floating pills with buttons, at the left, in the middle and at the right. */
import { memo, type ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { useWindowSize } from '@/platform/windowSize';
import { IconButton, type IconButtonProps } from '@/shared/ui/buttons/IconButton';
import { GlassSurface } from '@/shared/ui/dialogs/GlassSurface';
import { usePresence } from '@/shared/ui/primitives/usePresence';
import { EASING_ENTRANCE } from '@/shared/ui/theme/motion';
import { shadowStyle } from '@/shared/ui/theme/shadows';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { TOOLBAR_CONSTANTS } from '@/shared/ui/theme/tokens';
import { HintScrollView } from './HintScrollView';
import { getSpacer, type ToolbarPosition, widthOfGroup, widthOfMiddle, widthOfRow } from './toolbarLayout';

const { GROUP_GAP, GROUP_SPACING, HEIGHT_MULTIPLIER, ICON_SIZE, PILL_GAP } = TOOLBAR_CONSTANTS;
const POSITIONS = ['left', 'center', 'right'] as const satisfies readonly ToolbarPosition[];

interface Placed {
  readonly id: string;
  readonly position: ToolbarPosition;
  /** False leaves it out. */
  readonly visible?: boolean;
}

type IconItemProps =
  | 'icon'
  | 'color'
  | 'size'
  | 'onPress'
  | 'onLongPress'
  | 'disabled'
  | 'allowConcurrent'
  | 'testID'
  | 'style'
  | 'accessibilityHint';

export interface ToolbarIconItem extends Placed, Pick<IconButtonProps, IconItemProps> {
  /** The button has no other words. */
  readonly accessibilityLabel: string;
}

interface ToolbarOwnItem extends Placed {
  readonly render: () => ReactNode;
}

export type ToolbarItem = ToolbarIconItem | ToolbarOwnItem;

interface ToolbarGroupStyle {
  readonly containerStyle?: StyleProp<ViewStyle>;
  readonly contentStyle?: StyleProp<ViewStyle>;
  /** The group's items scroll sideways in the room that there is. */
  readonly scrollable?: boolean;
}

interface ToolbarProps {
  readonly items?: readonly ToolbarItem[];
  readonly iconSize?: number;
  readonly height?: number;
  readonly variant?: 'solid' | 'blur';
  readonly groupStyles?: Readonly<Partial<Record<ToolbarPosition, ToolbarGroupStyle>>>;
  /** With "space-between" the middle group takes the room that the others leave. */
  readonly style?: StyleProp<ViewStyle>;
}

export const Toolbar = memo(function Toolbar({
  items = [],
  iconSize = ICON_SIZE,
  height = iconSize * HEIGHT_MULTIPLIER,
  variant = 'solid',
  groupStyles = {},
  style,
}: ToolbarProps) {
  const { width: windowWidth } = useWindowSize();
  if (items.length === 0) return null;

  const shown = items.filter(({ visible }) => visible !== false);
  const groups = POSITIONS.map((position) => {
    const members = shown.filter((item) => item.position === position);
    return { position, members, natural: widthOfGroup(members.length, height), ...groupStyles[position] };
  });
  const [left, , right] = groups.map(({ members }) => members.length);
  const naturals = groups.map(({ natural }) => natural);
  const spreads = StyleSheet.flatten(style)?.justifyContent === 'space-between';
  const spacer = getSpacer(left ?? 0, right ?? 0, height);
  const isCramped = widthOfRow(naturals) > windowWidth;
  // Groups that spread stand at the edges.
  const hasSpacer = !spreads && widthOfRow([...naturals, Math.abs(spacer)]) <= windowWidth;

  const widthOf = ({ position, natural, containerStyle }: (typeof groups)[number]): ViewStyle => {
    if (position !== 'center') return { width: natural };
    if (spreads && !left && !right) return { width: widthOfMiddle(windowWidth, height), marginHorizontal: 'auto' };
    return (spreads || isCramped) && !containerStyle ? styles.flexible : { width: natural };
  };
  return (
    <View pointerEvents="box-none" style={[styles.row, style]}>
      {hasSpacer && spacer > 0 ? <View style={{ width: spacer }} /> : null}
      {groups.map((group) =>
        group.members.length > 0 ? (
          <ItemGroup
            key={group.position}
            toolbarHeight={height}
            variant={variant}
            isScrollable={group.scrollable ?? (isCramped && group.position === 'center')}
            containerStyle={[widthOf(group), group.containerStyle]}
            contentStyle={group.contentStyle}
          >
            {group.members.map((item) => (
              <Item key={item.id} item={item} iconSize={iconSize} height={height} />
            ))}
          </ItemGroup>
        ) : null,
      )}
      {hasSpacer && spacer < 0 ? <View style={{ width: -spacer }} /> : null}
    </View>
  );
});
Toolbar.displayName = 'Toolbar';

interface ItemProps {
  readonly item: ToolbarItem;
  readonly iconSize: number;
  readonly height: number;
}

function Item({ item, iconSize, height }: ItemProps) {
  if ('render' in item) return item.render();
  const { id: _id, position: _position, visible: _visible, icon, color = 'primary', size = height, ...button } = item;
  return <IconButton variant="clear" {...button} color={color} size={size} icon={{ size: iconSize, ...icon }} />;
}

interface ToolBarAnimation {
  readonly isVisible: boolean;
  readonly duration?: number;
  /** It comes in from so far to the right. */
  readonly slideDistance?: number;
}

/** Fades and slides something of a toolbar in and out. What has gone is in nobody's way. */
export function useToolBarAnimation({
  isVisible,
  duration = TOOLBAR_CONSTANTS.ANIMATION_DURATION,
  slideDistance = TOOLBAR_CONSTANTS.ANIMATION_SLIDE_DISTANCE,
}: ToolBarAnimation) {
  const { presence, isGone } = usePresence(isVisible, { duration, easing: EASING_ENTRANCE });
  const moving = useAnimatedStyle(() => ({
    opacity: presence.value,
    transform: [{ translateX: slideDistance * (1 - presence.value) }],
  }));
  return [moving, isGone && styles.gone];
}

interface ItemGroupProps extends Pick<ToolbarGroupStyle, 'containerStyle' | 'contentStyle'> {
  readonly isVisible?: boolean;
  readonly toolbarHeight: number;
  readonly variant?: 'solid' | 'blur';
  readonly isScrollable?: boolean;
  readonly children: ReactNode;
}

export const ItemGroup = memo(function ItemGroup({
  isVisible = true,
  toolbarHeight,
  variant = 'solid',
  isScrollable = false,
  containerStyle,
  contentStyle,
  children,
}: ItemGroupProps) {
  const { colors, shadow } = useTheme();
  const presence = useToolBarAnimation({ isVisible });
  const { backgroundColor, overflow: _overflow, ...outer } = StyleSheet.flatten(containerStyle) ?? {};
  const groupHeight = outer.height ?? toolbarHeight;
  const borderRadius = outer.borderRadius ?? (typeof groupHeight === 'number' ? groupHeight / 2 : 0);
  const isGlass = variant === 'blur' && !backgroundColor;
  return (
    <Animated.View style={[shadowStyle(shadow.tertiary), outer, { height: groupHeight, borderRadius }, presence]}>
      <View
        style={[
          styles.surface,
          { borderRadius, backgroundColor: isGlass ? undefined : (backgroundColor ?? colors.background.grouped) },
        ]}
      >
        {isGlass ? <GlassSurface borderRadius={0} /> : null}
        {isScrollable ? (
          <HintScrollView style={styles.fill} contentContainerStyle={[styles.items, styles.scrolled, contentStyle]}>
            {children}
          </HintScrollView>
        ) : (
          <View style={[styles.fill, styles.items, contentStyle]}>{children}</View>
        )}
      </View>
    </Animated.View>
  );
});
ItemGroup.displayName = 'ItemGroup';

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    width: '100%',
    gap: GROUP_GAP,
    paddingHorizontal: GROUP_GAP,
  },
  gone: { display: 'none' },
  flexible: { flex: 1 },
  surface: { flex: 1, overflow: 'hidden' },
  fill: { flex: 1 },
  items: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: PILL_GAP },
  scrolled: { minWidth: '100%', paddingHorizontal: GROUP_SPACING },
});
