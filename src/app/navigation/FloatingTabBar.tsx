/**
 * The tab bar: a blurred pill above the screen's bottom edge, and beside it a search button when
 * the screen in front offers one. It is there only while a tab's main screen asks for it, and
 * slides away as that screen is scrolled, without any work on the application's thread.
 */
import { BottomTabBar, type BottomTabBarProps } from '@react-navigation/bottom-tabs';
import { type ReactNode, useEffect, useMemo, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { feel } from '@/core/events/feel';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useRowKeys } from '@/platform/arrowKeys';
import { BlurView } from '@/platform/blur';
import { edge } from '@/platform/ownColors';
import { useWindowSize } from '@/platform/windowSize';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { useKeyboard } from '@/shared/ui/motion/useKeyboard';
import { unreachable } from '@/shared/ui/primitives/unreachable';
import { Fog } from '@/shared/ui/scrolling/Fog';
import { type TabBarSnapshot, tabBarRegistry } from '@/shared/ui/tabBar/tabBarRegistry';
import {
  BOTTOM_INSET_FALLBACK,
  DEFAULT_BLUR_AMOUNT,
  FIXED_BOTTOM_POSITION,
  FIXED_POSITION,
  getBottomInsetPadding,
  getElementBlurType,
} from '@/shared/ui/theme/layout';
import { shadowStyle } from '@/shared/ui/theme/shadows';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { TAB_BAR_CONSTANTS } from '@/shared/ui/theme/tokens';

const SOURCE = 'FloatingTabBar';
const { HEIGHT, ICON_SIZE } = TAB_BAR_CONSTANTS;
/** The bar goes faster than the content, so that a short scroll already gives the whole screen. */
const TAB_BAR_HIDE_GAIN = 2;
/** Of its reach: rows that pass under the bar can no longer be read there. */
const DENSE = 0.7;
/** Bounds of the bar's width, as shares of the window's. */
const WIDTH = { least: 0.3, most: 0.9 };
const SHEEN = { light: 'rgba(255, 255, 255, 0.3)', dark: 'rgba(26, 26, 26, 0.45)' };
const NO_INSETS = { top: 0, right: 0, bottom: 0, left: 0 };

function getBarWidth(windowWidth: number, tabCount: number, padding: number): number {
  const natural = tabCount * HEIGHT + 2 * padding;
  return Math.min(WIDTH.most * windowWidth, Math.max(WIDTH.least * windowWidth, natural));
}

interface FloatingTabBarProps extends BottomTabBarProps {
  /** Keeps above the on-screen keyboard. The tabs of the app have nothing to write in, so theirs doesn't. */
  readonly keyboardAware?: boolean;
}

export function FloatingTabBar(props: FloatingTabBarProps) {
  const snapshot = useSyncExternalStore(tabBarRegistry.subscribe, tabBarRegistry.getSnapshot);
  // Hidden for a moment it stays, so that the keyboard's focus can come back to it.
  return snapshot.scrollOffset ? <Bar {...props} {...snapshot} /> : null;
}

function Bar({
  scrollOffset,
  searchPillActive,
  isVisible,
  keyboardAware = false,
  ...bar
}: FloatingTabBarProps & TabBarSnapshot) {
  const { t } = useTranslation();
  const { spacing, shadow, colors } = useTheme();
  const insets = useSafeAreaInsets();
  const { width } = useWindowSize();
  const visible = useVisibleTabs(bar);
  useTabPresses(bar);

  const bottom = getBottomInsetPadding(insets.bottom, spacing[BOTTOM_INSET_FALLBACK]);
  const padding = spacing.sm + spacing.xxs;
  const barWidth = getBarWidth(width, visible.state.routes.length, padding);
  // In the middle, but on a narrow phone the search needs its place beside it.
  const besides = width - barWidth;
  const right = Math.max(besides / 2, searchPillActive ? HEIGHT + 2 * spacing.sm : 0);
  const farthest = HEIGHT + bottom;
  const { translateY: aboveKeyboard } = useKeyboard({ enabled: keyboardAware, bottomInset: insets.bottom });
  const slide = useAnimatedStyle(() => {
    const hidden = Math.min((scrollOffset?.value ?? 0) * TAB_BAR_HIDE_GAIN, farthest);
    return { transform: [{ translateY: hidden + aboveKeyboard.value }] };
  });
  const clearing = useAnimatedStyle(() => ({
    opacity: 1 - Math.min(((scrollOffset?.value ?? 0) * TAB_BAR_HIDE_GAIN) / farthest, 1),
  }));

  const pill = (
    <Animated.View
      testID="floating-tab-bar-animated"
      style={[
        styles.floating,
        { bottom, marginLeft: besides - right, marginRight: right, borderRadius: HEIGHT / 2 },
        shadowStyle(shadow.primary),
        slide,
        !isVisible && styles.hidden,
      ]}
    >
      <View ref={useRowKeys()} style={[styles.clipped, { width: barWidth, paddingHorizontal: padding }]}>
        <Frosted>
          <BottomTabBar {...bar} {...visible} insets={NO_INSETS} />
        </Frosted>
      </View>
      <View
        pointerEvents={searchPillActive ? 'box-none' : 'none'}
        {...unreachable(!searchPillActive)}
        style={[
          styles.searchPill,
          // Unseen it keeps behind the bar: beyond a narrow window's edge a browser would make the page wider.
          searchPillActive ? { right: -HEIGHT - spacing.sm } : styles.unseen,
          shadowStyle(shadow.primary),
        ]}
      >
        <View style={styles.clipped}>
          <Frosted>
            <IconButton
              variant="clear"
              size={HEIGHT}
              icon={{ name: 'search', size: ICON_SIZE * 0.75 }}
              color="primary"
              accessibilityLabel={t('common.searchCards')}
              onPress={openSearch}
            />
          </Frosted>
        </View>
      </View>
    </Animated.View>
  );
  return (
    <>
      <Animated.View pointerEvents="none" style={[FIXED_BOTTOM_POSITION, clearing, !isVisible && styles.hidden]}>
        <Fog
          isUpward
          color={colors.background.primary}
          height={farthest + spacing.xxl}
          denseHeight={farthest * DENSE}
        />
      </Animated.View>
      {pill}
    </>
  );
}

function openSearch(): void {
  feel('impactLight', 'tab_bar_search');
  globalEventEmitter.emit(Events.UI_TABBAR_OPEN_SEARCH, {}, SOURCE);
}

function Frosted({ children }: { readonly children: ReactNode }) {
  const { mode, colors } = useTheme();
  return (
    <>
      <BlurView
        blurType={getElementBlurType(mode)}
        blurAmount={DEFAULT_BLUR_AMOUNT}
        overlayColor={SHEEN[mode]}
        solidColor={colors.background.secondary}
        style={FIXED_POSITION}
      />
      {children}
    </>
  );
}

/** The navigator's tabs without those that have a button of their own, which draws nothing. */
function useVisibleTabs({ state, descriptors }: BottomTabBarProps): Pick<BottomTabBarProps, 'state' | 'descriptors'> {
  return useMemo(() => {
    const routes = state.routes.filter(({ key }) => !descriptors[key]?.options.tabBarButton);
    const focused = routes.findIndex(({ key }) => key === state.routes[state.index]?.key);
    return { descriptors: withoutSurface(descriptors), state: { ...state, routes, index: Math.max(0, focused) } };
  }, [state, descriptors]);
}

const AT_ONCE = { animation: 'timing', config: { duration: 0 } } as const;

/** The pill is the surface: the standard bar on it draws only icons. */
function withoutSurface(descriptors: BottomTabBarProps['descriptors']): BottomTabBarProps['descriptors'] {
  return Object.fromEntries(
    Object.entries(descriptors).map(([key, descriptor]) => {
      const options = {
        ...descriptor.options,
        tabBarBackground: () => <View style={StyleSheet.absoluteFill} />,
        tabBarStyle: styles.bare,
        tabBarItemStyle: [descriptor.options.tabBarItemStyle, styles.transparent],
        tabBarActiveBackgroundColor: 'transparent',
        tabBarInactiveBackgroundColor: 'transparent',
        tabBarHideOnKeyboard: false,
        tabBarVisibilityAnimationConfig: { show: AT_ONCE, hide: AT_ONCE },
      };
      return [key, { ...descriptor, options }];
    }),
  );
}

/**
 * While the tab without a button is in front, the bar shows its first one as chosen and would take a press on
 * it for one on an open tab. So the press itself leads there.
 */
function useTabPresses({ descriptors }: BottomTabBarProps): void {
  useEffect(() => {
    const releases = Object.values(descriptors).map(({ navigation, route }) =>
      navigation.addListener('tabPress', () => {
        feel('impactLight', 'tab_bar_icon_press');
        if (!navigation.isFocused()) navigation.navigate(route.name);
      }),
    );
    return () => {
      for (const release of releases) release();
    };
  }, [descriptors]);
}

const styles = StyleSheet.create({
  hidden: { display: 'none' },
  floating: { position: 'absolute', left: 0, right: 0, height: HEIGHT, overflow: 'visible' },
  clipped: { ...edge, height: HEIGHT, borderRadius: HEIGHT / 2, overflow: 'hidden' },
  searchPill: { position: 'absolute', top: 0, width: HEIGHT, height: HEIGHT, borderRadius: HEIGHT / 2 },
  unseen: { right: 0, opacity: 0 },
  bare: { height: HEIGHT, backgroundColor: 'transparent', borderTopWidth: 0, elevation: 0, shadowOpacity: 0 },
  transparent: { backgroundColor: 'transparent' },
});
