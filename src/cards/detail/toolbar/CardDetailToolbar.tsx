/** The way back, what the card can do beside its widgets, and how it is changed. It slides away while the card lies. */
import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useWindowSize } from '@/platform/windowSize';
import type { IconDescription } from '@/shared/ui/primitives/OrvikIcon';
import { unreachable } from '@/shared/ui/primitives/unreachable';
import { Toolbar, type ToolbarIconItem, type ToolbarItem } from '@/shared/ui/scrolling/Toolbar';
import { widthOfGroup, widthOfRow } from '@/shared/ui/scrolling/toolbarLayout';
import { useToolbarReach } from '@/shared/ui/scrolling/useToolbarReach';
import { FIXED_BOTTOM_POSITION } from '@/shared/ui/theme/layout';
import { SPRING_CHROME_HIDE, SPRING_CHROME_SHOW } from '@/shared/ui/theme/motion';
import { TOOLBAR_CONSTANTS } from '@/shared/ui/theme/tokens';
import type { BaseWidget } from '@/widgets/baseWidget';
import { WidgetIcon } from '@/widgets/grid/WidgetIcon';

const { HEIGHT, GROUP_GAP, GROUP_SPACING } = TOOLBAR_CONSTANTS;
/** Its shadow goes with it. */
const SHADOW_REACH = 10;

interface CardDetailToolbarProps {
  readonly isVisible: boolean;
  readonly widgets: readonly BaseWidget[];
  readonly onBackPress: () => void;
  readonly onEditPress?: () => void;
  readonly onDeletePress?: () => void;
  readonly reattachTick: SharedValue<number>;
}

export function CardDetailToolbar({ isVisible, reattachTick, ...given }: CardDetailToolbarProps) {
  const reach = useToolbarReach();
  const offset = useSharedValue(isVisible ? 0 : reach + SHADOW_REACH);
  useEffect(() => {
    offset.value = isVisible ? withSpring(0, SPRING_CHROME_SHOW) : withSpring(reach + SHADOW_REACH, SPRING_CHROME_HIDE);
  }, [isVisible, offset, reach]);
  const slide = useAnimatedStyle(() => {
    void reattachTick.value;
    return { transform: [{ translateY: offset.value }] };
  });
  return (
    <Animated.View
      style={[
        FIXED_BOTTOM_POSITION,
        styles.above,
        { paddingBottom: reach - HEIGHT, pointerEvents: isVisible ? 'box-none' : 'none' },
        slide,
      ]}
      {...unreachable(!isVisible)}
    >
      <Buttons {...given} />
    </Animated.View>
  );
}

type ButtonsProps = Omit<CardDetailToolbarProps, 'isVisible' | 'reattachTick'>;

function Buttons({ widgets, onBackPress, onEditPress, onDeletePress }: ButtonsProps) {
  const { t } = useTranslation();
  const { width } = useWindowSize();
  const navigation = useNavigation();
  const button = (id: 'back' | 'edit' | 'delete', icon: IconDescription, onPress: () => void): ToolbarIconItem => ({
    id,
    position: id === 'back' ? 'left' : 'right',
    icon,
    color: id === 'delete' ? 'error' : 'secondary',
    accessibilityLabel: t(`buttons.${id}`),
    testID: `card-detail-${id}`,
    // Not while another screen is coming up over this one.
    onPress: () => navigation.isFocused() && onPress(),
  });
  const changes = [
    ...(onEditPress ? [button('edit', { name: 'edit' }, onEditPress)] : []),
    ...(onDeletePress ? [button('delete', { name: 'trash-o' }, onDeletePress)] : []),
  ];
  const items: ToolbarItem[] = [
    button('back', { name: 'arrow_back_ios_new', type: 'material' }, onBackPress),
    ...widgets.map((widget) => ({
      id: `widget-${widget.id}`,
      position: 'center' as const,
      render: () => <WidgetIcon key={widget.id} widget={widget} size={HEIGHT} color="secondary" variant="toolbar" />,
    })),
    ...changes,
  ];
  // In the middle of the screen also while there is nothing on its right.
  const sides = widthOfRow([HEIGHT, widthOfGroup(Math.max(1, changes.length), HEIGHT)]);
  const room = width - sides - GROUP_GAP;
  const needed = widthOfGroup(widgets.length, HEIGHT);
  const middle = {
    containerStyle: { width: Math.min(needed, room) },
    scrollable: needed > room,
    contentStyle: styles.middle,
  };
  return <Toolbar items={items} height={HEIGHT} groupStyles={{ center: middle }} style={styles.spread} />;
}

const styles = StyleSheet.create({
  // In a low window the card reaches down to here, and the way back must not lie under it.
  above: { zIndex: 2 },
  spread: { justifyContent: 'space-between' },
  middle: { paddingHorizontal: GROUP_SPACING / 2 },
});
