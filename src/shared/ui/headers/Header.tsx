/**
 * The top bar of a screen or a sheet: a button at each end, between them the title, and below what
 * belongs to it, such as a search field. A title in the middle stays in the middle of the screen,
 * however wide the buttons are.
 */
import { createContext, memo, type ReactElement, type ReactNode, useState } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, View, type ViewProps, type ViewStyle } from 'react-native';
import Animated, { type AnimatedStyle } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Fog } from '@/shared/ui/scrolling/Fog';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { HeaderTitle } from './HeaderTitle';
import { type HeaderButton, type HeaderVariant, useHeaderButtons } from './headerButtons';
import { useTopBar } from './topBars';

const Z_INDEX = 10;
const NO_WIDTH = { left: 0, right: 0 };

/** By it an overlay tells that it hides the header's row, which then is out of everybody's way. */
export const CoverHeaderContext = createContext<((isCovered: boolean) => void) | null>(null);

export interface HeaderProps {
  readonly variant?: HeaderVariant;
  readonly title?: string | ReactElement;
  readonly largeTitle?: boolean;
  readonly titleAlign?: 'left' | 'center';
  readonly titleStyle?: StyleProp<TextStyle>;
  readonly onTitlePress?: () => void;
  readonly onTitleLongPress?: () => void;
  /** By itself the way back, where there is one. */
  readonly leftButton?: HeaderButton;
  readonly rightButton?: HeaderButton;
  /** Lies over the title and the buttons. */
  readonly overlay?: ReactNode;
  /** Between the title's row and the content below it. */
  readonly divider?: ReactNode;
  readonly children?: ReactNode;
  /** What scrolls below the header fades out under it. */
  readonly fogGradient?: boolean;
  readonly containerStyle?: StyleProp<AnimatedStyle<ViewStyle>>;
  /** Of the row with the title and the buttons. */
  readonly contentStyle?: StyleProp<ViewStyle>;
  readonly titleRowAnimatedStyle?: StyleProp<AnimatedStyle<ViewStyle>>;
  readonly titleRowPointerEvents?: ViewProps['pointerEvents'];
  readonly childrenAnimatedStyle?: StyleProp<AnimatedStyle<ViewStyle>>;
  readonly childrenPointerEvents?: ViewProps['pointerEvents'];
  readonly onChildrenHeightChange?: (height: number) => void;
}

export const Header = memo(function Header({
  variant = 'screen',
  title,
  largeTitle = false,
  titleAlign = largeTitle ? 'left' : 'center',
  titleStyle,
  onTitlePress,
  onTitleLongPress,
  leftButton,
  rightButton,
  overlay,
  divider,
  children,
  fogGradient = false,
  containerStyle,
  contentStyle,
  titleRowAnimatedStyle,
  titleRowPointerEvents = 'box-none',
  childrenAnimatedStyle,
  childrenPointerEvents = 'box-none',
  onChildrenHeightChange,
}: HeaderProps) {
  const { colors, spacing, size } = useTheme();
  const { top } = useSafeAreaInsets();
  const buttons = useHeaderButtons(leftButton, rightButton, variant);
  useTopBar(variant !== 'bottomSheet');
  const [widths, setWidths] = useState(NO_WIDTH);
  const [isCovered, setCovered] = useState(false);

  const margin = spacing.xl;
  const besideMiddle = margin + Math.max(widths.left, widths.right, spacing.lg);
  const surface = colors.background.primary;
  const { paddingTop, ...height } = {
    screen: { paddingTop: top || spacing.md, height: size.headerBar },
    pageSheet: { paddingTop: top + (largeTitle ? spacing.md : 0), minHeight: size.headerBar },
    bottomSheet: { paddingTop: 0, minHeight: size.minHeight },
  }[variant];

  const end = (side: keyof typeof NO_WIDTH) => (
    <View
      pointerEvents="box-none"
      onLayout={({ nativeEvent: { layout } }) =>
        setWidths((known) => (known[side] === layout.width ? known : { ...known, [side]: layout.width }))
      }
      style={[
        styles[side],
        buttons[side] ? { minWidth: size.headerBar } : undefined,
        variant === 'bottomSheet' && styles.atTop,
      ]}
    >
      {buttons[side]}
    </View>
  );
  return (
    <Animated.View
      pointerEvents="box-none"
      style={[styles.header, { backgroundColor: variant === 'bottomSheet' ? 'transparent' : surface }, containerStyle]}
    >
      {fogGradient ? (
        <View style={styles.below}>
          <Fog color={surface} height={spacing.md} />
        </View>
      ) : null}
      <View pointerEvents="box-none" style={{ paddingTop }}>
        <View pointerEvents="box-none" style={height}>
          <Animated.View
            pointerEvents={titleRowPointerEvents}
            style={[
              styles.row,
              height,
              { paddingHorizontal: margin },
              contentStyle,
              titleRowAnimatedStyle,
              isCovered && styles.covered,
            ]}
          >
            {end('left')}
            <View
              pointerEvents="box-none"
              style={
                titleAlign === 'center' ? [styles.middle, { left: besideMiddle, right: besideMiddle }] : styles.between
              }
            >
              {typeof title === 'string' ? (
                <HeaderTitle
                  text={title}
                  variant={variant}
                  isLarge={largeTitle}
                  align={titleAlign}
                  style={titleStyle}
                  onPress={onTitlePress}
                  onLongPress={onTitleLongPress}
                />
              ) : (
                title
              )}
            </View>
            {end('right')}
          </Animated.View>
          <CoverHeaderContext value={setCovered}>{overlay}</CoverHeaderContext>
        </View>
      </View>
      {divider}
      {childrenAnimatedStyle && children ? (
        <Animated.View
          pointerEvents={childrenPointerEvents}
          onLayout={({ nativeEvent }) => onChildrenHeightChange?.(nativeEvent.layout.height)}
          style={childrenAnimatedStyle}
        >
          <View pointerEvents="box-none" style={styles.clipped}>
            {children}
          </View>
        </Animated.View>
      ) : (
        children
      )}
    </Animated.View>
  );
});
Header.displayName = 'Header';

const styles = StyleSheet.create({
  header: { zIndex: Z_INDEX },
  below: { position: 'absolute', top: '100%', left: 0, right: 0, pointerEvents: 'none' },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  left: { alignItems: 'flex-start' },
  right: { alignItems: 'flex-end' },
  atTop: { alignSelf: 'flex-start' },
  between: { flex: 1, alignItems: 'flex-start', justifyContent: 'center' },
  middle: { position: 'absolute', top: 0, bottom: 0, alignItems: 'center', justifyContent: 'center' },
  covered: { display: 'none' },
  clipped: { overflow: 'hidden' },
});
