/** A bottom sheet that belongs to its screen: it is pulled higher or lower over a map, but never away. */
import BottomSheet, { type BottomSheetProps } from '@gorhom/bottom-sheet';
import { type ReactNode, type Ref, useRef, useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { KeyboardTarget, SheetBackground, SheetHandle } from '@/shared/ui/modals/sheetParts';
import { FIXED_POSITION, getBottomSheetStyles } from '@/shared/ui/theme/layout';
import { DURATION_STANDARD, EASING_ENTRANCE } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

export interface PinnedSheetHandle {
  snapToIndex(index: number, movement?: typeof AT_ONCE): void;
  /** So many points high. */
  snapToPosition(height: number, movement?: typeof AT_ONCE): void;
}

interface PinnedSheetProps extends Pick<BottomSheetProps, 'index' | 'onAnimate'> {
  readonly ref?: Ref<PinnedSheetHandle>;
  readonly snapPoints: string[];
  /** Where it rests now, and whether it hides all of what lies below: then nobody is to get lost there. */
  readonly onChange?: (index: number, isCovering: boolean) => void;
  /** The screen has another height, at first and after it was hidden: a sheet finds its place only then. */
  readonly onPlaced?: (wasHidden: boolean) => void;
  readonly children: ReactNode;
}

/** The sheet measures itself first. */
const SETTLE_MS = 50;
/** For a sheet that nobody sees yet. */
export const AT_ONCE = { duration: 0 };
const MOVEMENT = { duration: DURATION_STANDARD, easing: EASING_ENTRANCE };

export function PinnedSheet({ ref, snapPoints, onChange, onPlaced, children, ...settings }: PinnedSheetProps) {
  const height = useRef(0);
  // Behind another screen a browser gives it no height. It comes back at the top, and would be seen there.
  const [isPlaced, setPlaced] = useState(true);
  const theme = useTheme();
  const { top } = useSafeAreaInsets();
  const highest = top || theme.spacing.xl;
  const follow = ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    const before = height.current;
    height.current = layout.height;
    if (layout.height === before) return;
    if (layout.height === 0) return setPlaced(false);
    setTimeout(() => onPlaced?.(before === 0), SETTLE_MS);
    // The sheet needs some frames to get to its place; until then it is invisible.
    setTimeout(() => setPlaced(height.current > 0), 2 * SETTLE_MS);
  };
  return (
    <View pointerEvents="box-none" onLayout={follow} style={[FIXED_POSITION, !isPlaced && styles.unseen]}>
      <BottomSheet
        {...settings}
        ref={ref as Ref<BottomSheet>}
        snapPoints={snapPoints}
        topInset={highest}
        onChange={(index, position) => onChange?.(index, position <= highest)}
        enablePanDownToClose={false}
        enableOverDrag={false}
        enableDynamicSizing={false}
        keyboardBehavior="interactive"
        keyboardBlurBehavior="restore"
        android_keyboardInputMode="adjustPan"
        enableBlurKeyboardOnGesture
        animationConfigs={isPlaced ? MOVEMENT : AT_ONCE}
        accessible={false}
        accessibilityRole={null}
        accessibilityLabel={null}
        backgroundComponent={SheetBackground}
        handleComponent={SheetHandle}
        {...getBottomSheetStyles(theme, false)}
      >
        <KeyboardTarget isFollowed isTouchable>
          {children}
        </KeyboardTarget>
      </BottomSheet>
    </View>
  );
}

const styles = StyleSheet.create({ unseen: { opacity: 0 } });
