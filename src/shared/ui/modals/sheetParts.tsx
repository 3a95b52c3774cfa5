/** What a bottom sheet is made of besides its content. */
import {
  BottomSheetBackdrop,
  type BottomSheetBackdropProps,
  type BottomSheetBackgroundProps,
  BottomSheetFooter,
  type BottomSheetFooterProps,
  BottomSheetHandle,
  type BottomSheetHandleProps,
  useBottomSheet,
  useBottomSheetInternal,
} from '@gorhom/bottom-sheet';
import { createContext, type ReactNode, useContext } from 'react';
import { Pressable, StyleSheet, View, type ViewProps } from 'react-native';
import Animated, { type AnimatedProps, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { revealFocus } from '@/platform/focusReveal';
import { Speaker } from '@/shared/ui/primitives/Speaker';
import { BOTTOM_SHEET, FIXED_POSITION, getBottomSheetStyles } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { useBackdropRole } from './closeButton';
import type { SheetOptions } from './types';
import { useKeyboardOffset } from './useKeyboardOffset';

interface BackdropProps extends BottomSheetBackdropProps {
  readonly pressBehavior: SheetOptions['backdropPressBehavior'];
  readonly color: string;
}

export function SheetBackdrop({ pressBehavior, color, ...place }: BackdropProps) {
  const role = useBackdropRole();
  const { close, snapToIndex } = useBottomSheet();
  const leave = () => (typeof pressBehavior === 'number' ? snapToIndex(pressBehavior) : close());
  return (
    <BottomSheetBackdrop
      {...place}
      appearsOnIndex={0}
      disappearsOnIndex={-1}
      opacity={1}
      // Its own button can't be passed over by the keyboard, which has Escape.
      pressBehavior="none"
      accessible={false}
      accessibilityRole={null}
      accessibilityLabel={null}
      // Without one the library says something in English.
      accessibilityHint=" "
      style={[place.style, styles.clear]}
    >
      {pressBehavior === 'none' ? (
        <View pointerEvents="none" style={[FIXED_POSITION, { backgroundColor: color }]} />
      ) : (
        <Pressable {...role} onPress={leave} style={[FIXED_POSITION, { backgroundColor: color }]} />
      )}
    </BottomSheetBackdrop>
  );
}

/** The library's own is a slider to screen readers. */
export function SheetBackground({ style, pointerEvents }: BottomSheetBackgroundProps) {
  return <View pointerEvents={pointerEvents} style={style} />;
}

/** The library draws it so. */
const BAR_HEIGHT = 4;

/** The bar alone: whoever listens to the screen closes the sheet by its backdrop or the way back. */
export function SheetHandle({ style, ...props }: BottomSheetHandleProps & Pick<ViewProps, 'style'>) {
  const { size } = useTheme();
  const padding = (size[BOTTOM_SHEET.handleSpace] - BAR_HEIGHT) / 2;
  return (
    <BottomSheetHandle
      {...props}
      accessible={false}
      accessibilityRole={null}
      accessibilityLabel={null}
      style={[{ padding }, style]}
    />
  );
}

/** Who speaks in the sheet, on the app's own surface: the sheet's can have any colour, also that of the letters. */
function SpokenEdge({ children }: { readonly children: ReactNode }) {
  const { backgroundStyle } = getBottomSheetStyles(useTheme(), false);
  return (
    <View style={[backgroundStyle, styles.edge]}>
      {children}
      <Speaker style={styles.atEdge} />
    </View>
  );
}

export const SpokenHandle = (props: BottomSheetHandleProps) => (
  <SpokenEdge>
    <SheetHandle {...props} />
  </SpokenEdge>
);

/** For a sheet without the bar. */
export function SpokenSpace() {
  const { topSpaceStyle } = getBottomSheetStyles(useTheme(), true);
  return (
    <SpokenEdge>
      <View style={topSpaceStyle} />
    </SpokenEdge>
  );
}

export const FooterContext = createContext<ReactNode>(null);

/** It is in sight however far the sheet is open. */
const stay = () => undefined;

export function SheetFooter(place: BottomSheetFooterProps) {
  return (
    <BottomSheetFooter {...place} bottomInset={0}>
      <View onFocus={({ nativeEvent }) => revealFocus(nativeEvent, stay)}>{useContext(FooterContext)}</View>
    </BottomSheetFooter>
  );
}

interface KeyboardTargetProps {
  readonly isFollowed: boolean;
  readonly isTouchable: boolean;
  readonly style?: AnimatedProps<ViewProps>['style'];
  readonly children: ReactNode;
}

/** Tells the sheet of every input in it: by itself it makes room only for the library's own. */
export function KeyboardTarget({ isFollowed, isTouchable, style, children }: KeyboardTargetProps) {
  const { animatedKeyboardState } = useBottomSheetInternal();
  const { expand } = useBottomSheet();
  const setTarget = (target?: number) => {
    if (isFollowed) animatedKeyboardState.set((state) => ({ ...state, target }));
  };
  return (
    <Animated.View
      onFocus={({ nativeEvent }) => {
        setTarget(nativeEvent.target);
        revealFocus(nativeEvent, expand);
      }}
      onBlur={() => setTarget()}
      pointerEvents={isTouchable ? 'box-none' : 'none'}
      style={[styles.fill, style]}
    >
      {children}
    </Animated.View>
  );
}

/**
 * For a sheet that rises with the keyboard, but no further than the top of the screen: there it says who speaks. What the
 * keyboard covers then is `room` below the content. The sheet tells its own place in `top`.
 */
export function useKeyboardLift() {
  const top = useSharedValue(0);
  const offset = useKeyboardOffset();
  const lift = useAnimatedStyle(() => ({ transform: [{ translateY: -Math.min(offset.value, top.value) }] }));
  const room = useAnimatedStyle(() => ({ paddingBottom: Math.max(0, offset.value - top.value) }));
  return { top, lift, room };
}

interface KeyboardLiftProps {
  readonly lift: ReturnType<typeof useKeyboardLift>['lift'];
  readonly children: ReactNode;
}

export function KeyboardLift({ lift, children }: KeyboardLiftProps) {
  return (
    <Animated.View pointerEvents="box-none" style={[FIXED_POSITION, lift]}>
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  clear: { backgroundColor: 'transparent' },
  edge: { borderBottomLeftRadius: 0, borderBottomRightRadius: 0 },
  atEdge: { paddingTop: 0 },
});
