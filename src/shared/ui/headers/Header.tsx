/**
 * The top bar of a screen or a sheet: its title, the way out, and below them what belongs to it, such as a search
 * field. A screen says which of the kinds it is; where things stand and how large they are is the same for all.
 */
import { createContext, memo, type ReactElement, type ReactNode, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import Animated, { type AnimatedStyle } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useCloseButton } from '@/shared/ui/modals/closeButton';
import { Fog } from '@/shared/ui/scrolling/Fog';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { type HeaderKind, HeaderTitle, type HeaderTitleProps } from './HeaderTitle';
import { drawAction, type HeaderButton, useWayOut, type WayOut } from './headerButtons';
import { useTopBar } from './topBars';

const Z_INDEX = 10;
const NO_WIDTH = { left: 0, right: 0 };
const STAY: WayOut = { onLeave: null };

/** By it an overlay tells that it hides the header's row, which then is out of everybody's way. */
export const CoverHeaderContext = createContext<((isCovered: boolean) => void) | null>(null);

export interface HeaderProps extends WayOut, Omit<HeaderTitleProps, 'text' | 'onPress' | 'onLongPress'> {
  readonly kind: HeaderKind;
  /** Only a screen that begins with a brand's picture has none. */
  readonly title?: string | ReactElement;
  readonly onTitlePress?: () => void;
  readonly onTitleLongPress?: () => void;
  /** On the right, before the button that closes. */
  readonly action?: HeaderButton;
  /** Lies over the title and the buttons. */
  readonly overlay?: ReactNode;
  /** Between the title's row and the content below it. */
  readonly divider?: ReactNode;
  readonly children?: ReactNode;
  /** What scrolls below the header fades out under it. */
  readonly fogGradient?: boolean;
  readonly containerStyle?: StyleProp<AnimatedStyle<ViewStyle>>;
  readonly titleRowAnimatedStyle?: StyleProp<AnimatedStyle<ViewStyle>>;
  readonly titleRowPointerEvents?: ViewProps['pointerEvents'];
  readonly childrenAnimatedStyle?: StyleProp<AnimatedStyle<ViewStyle>>;
  readonly childrenPointerEvents?: ViewProps['pointerEvents'];
  readonly onChildrenHeightChange?: (height: number) => void;
}

export const Header = memo(function Header({
  kind,
  title,
  logoUrl,
  badge,
  badgeName,
  onTitlePress,
  onTitleLongPress,
  action,
  overlay,
  divider,
  children,
  fogGradient = false,
  containerStyle,
  titleRowAnimatedStyle,
  titleRowPointerEvents = 'box-none',
  childrenAnimatedStyle,
  childrenPointerEvents = 'box-none',
  onChildrenHeightChange,
  ...wayOut
}: HeaderProps) {
  const { colors, spacing, size, isNarrow } = useTheme();
  const { top } = useSafeAreaInsets();
  const isInSheet = kind === 'sheet';
  const isDeeper = kind === 'deeper';
  const leave = useWayOut(!isDeeper, kind === 'tab' ? STAY : wayOut);
  useTopBar(!isInSheet);
  useCloseButton(leave !== null && !isDeeper);
  const [widths, setWidths] = useState(NO_WIDTH);
  const [isCovered, setCovered] = useState(false);

  const margin = spacing.xl;
  const besideMiddle = margin + spacing.sm + Math.max(widths.left, widths.right);
  const surface = colors.background.primary;
  const paddingTop = isInSheet ? 0 : top || spacing.md;
  const height = isInSheet ? { minHeight: size.navButton } : { height: size.headerBar };

  const end = (side: keyof typeof NO_WIDTH, buttons: ReactNode) => (
    <View
      pointerEvents="box-none"
      onLayout={({ nativeEvent: { layout } }) =>
        setWidths((known) => (known[side] === layout.width ? known : { ...known, [side]: layout.width }))
      }
      style={[styles.end, side === 'right' && styles.atEnd, { gap: spacing.sm }, isInSheet && styles.atTop]}
    >
      {buttons}
    </View>
  );
  return (
    <Animated.View
      pointerEvents="box-none"
      style={[styles.header, { backgroundColor: isInSheet ? 'transparent' : surface }, containerStyle]}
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
              { paddingHorizontal: margin, gap: spacing.md },
              // Where several buttons leave it no room, the title stands below them.
              isInSheet && isNarrow && styles.wrapped,
              titleRowAnimatedStyle,
              isCovered && styles.covered,
            ]}
          >
            {isDeeper ? end('left', leave) : null}
            <View
              pointerEvents="box-none"
              style={
                isDeeper && !isNarrow
                  ? [styles.middle, { left: besideMiddle, right: besideMiddle }]
                  : // The first line of a long title stays beside the buttons.
                    [
                      styles.between,
                      isInSheet && { paddingVertical: spacing.xxs },
                      isInSheet && isNarrow && styles.readable,
                    ]
              }
            >
              {typeof title === 'string' ? (
                <HeaderTitle
                  {...{ kind, logoUrl, badge, badgeName }}
                  text={title}
                  onPress={onTitlePress}
                  onLongPress={onTitleLongPress}
                />
              ) : (
                title
              )}
            </View>
            {end(
              'right',
              <>
                {drawAction(action)}
                {isDeeper ? null : leave}
              </>,
            )}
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
  end: { flexDirection: 'row', alignItems: 'center' },
  atEnd: { marginLeft: 'auto' },
  wrapped: { flexWrap: 'wrap-reverse' },
  readable: { minWidth: 100 },
  atTop: { alignSelf: 'flex-start' },
  between: { flex: 1, alignItems: 'flex-start', justifyContent: 'center' },
  middle: { position: 'absolute', top: 0, bottom: 0, alignItems: 'center', justifyContent: 'center' },
  covered: { display: 'none' },
  clipped: { overflow: 'hidden' },
});
