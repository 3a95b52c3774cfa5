/**
 * The screen on which a card is filled in or changed: the card stays where it stood, its form rises
 * below it, and both scroll away under the name of the brand.
 */
import type { ReactNode } from 'react';
import { StyleSheet, type ViewStyle } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  type AnimatedStyle,
  Extrapolation,
  interpolate,
  useAnimatedStyle,
  useSharedValue,
} from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { FormScrollView } from '@/forms/form/FormScrollView';
import { useDoNotDisturb } from '@/shared/ui/browser/useDoNotDisturb';
import { Header } from '@/shared/ui/headers/Header';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { Fog } from '@/shared/ui/scrolling/Fog';
import { useToolbarReach } from '@/shared/ui/scrolling/useToolbarReach';
import { FIXED_BOTTOM_POSITION, FIXED_TOP_POSITION } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { useSwipeBack } from '../detail/useSwipeBack';
import { CardEditToolbar, type CardEditToolbarProps } from './CardEditToolbar';
import { useFormEntrance } from './useFormEntrance';

const FOG_REACH = 80;
const FOG_FROM = 40;
const MOST_WIDTH = 480;

interface CardFormScreenProps {
  readonly title: string;
  readonly logoUrl?: string;
  /** Where the card begins, from the window's top. */
  readonly cardTop: number;
  readonly card?: ReactNode;
  readonly children: ReactNode;
  /** Nothing to press while there is nothing to save. */
  readonly toolbar?: Omit<CardEditToolbarProps, 'onBackPress' | 'style'>;
  readonly onBack: () => void;
  /** Of the whole screen, for one that a card flies to. */
  readonly style?: AnimatedStyle<ViewStyle>;
  /** Then nothing can be touched. */
  readonly isFlying?: boolean;
}

export function CardFormScreen({
  title,
  logoUrl,
  cardTop,
  card,
  children,
  toolbar,
  onBack,
  style,
  isFlying = false,
}: CardFormScreenProps) {
  const { colors, spacing, size } = useTheme();
  const { top } = useSafeAreaInsets();
  const scrollY = useSharedValue(0);
  const { chromeStyle, formStyle } = useFormEntrance();
  useScreenBackHandler({ onBack });
  // Elsewhere a swipe turns to another face of the card.
  const swipe = useSwipeBack(true, onBack, false);
  useDoNotDisturb();

  const headerHeight = top + size.headerBar;
  const headerStyle = useAnimatedStyle(() => ({
    transform: [{ translateY: -Math.min(Math.max(scrollY.value, 0), headerHeight) }],
  }));
  const fogStyle = useAnimatedStyle(() => ({
    opacity: interpolate(scrollY.value, [0, FOG_FROM], [0, 1], Extrapolation.CLAMP),
  }));
  const background = colors.background.primary;
  const toolbarReach = useToolbarReach();
  return (
    <GestureDetector gesture={swipe}>
      <Animated.View style={[styles.screen, { backgroundColor: background }, isFlying && styles.untouchable, style]}>
        <Animated.View style={[FIXED_TOP_POSITION, styles.header, chromeStyle, headerStyle]}>
          <Animated.View style={[FIXED_TOP_POSITION, fogStyle]}>
            <Fog color={background} height={headerHeight + FOG_REACH} />
          </Animated.View>
          <Header kind="deeper" title={title} logoUrl={logoUrl} onLeave={null} containerStyle={styles.clear} />
        </Animated.View>
        <FormScrollView
          showsVerticalScrollIndicator={false}
          bottomOffset={toolbarReach + spacing.md}
          scrollEventThrottle={16}
          onScroll={({ nativeEvent }) => {
            scrollY.value = nativeEvent.contentOffset.y;
          }}
          contentContainerStyle={{ paddingTop: cardTop, paddingBottom: toolbarReach + spacing.xl }}
        >
          {card}
          <Animated.View style={[styles.column, { padding: spacing.xl }, formStyle]}>{children}</Animated.View>
        </FormScrollView>
        <Animated.View style={[FIXED_BOTTOM_POSITION, styles.untouchable, chromeStyle]}>
          <Fog color={background} isUpward height={toolbarReach + spacing.xxl} denseHeight={toolbarReach} />
        </Animated.View>
        {toolbar && <CardEditToolbar {...toolbar} onBackPress={onBack} style={chromeStyle} />}
      </Animated.View>
    </GestureDetector>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, overflow: 'hidden' },
  column: { width: '100%', maxWidth: MOST_WIDTH, alignSelf: 'center' },
  untouchable: { pointerEvents: 'none' },
  header: { pointerEvents: 'none', zIndex: 10 },
  clear: { backgroundColor: 'transparent' },
});
