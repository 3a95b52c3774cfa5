/** A bottom sheet that belongs to its screen: it is pulled higher or lower over a map, but never away. */
import BottomSheet, { type BottomSheetProps } from '@gorhom/bottom-sheet';
import { type ReactNode, type Ref, useRef } from 'react';
import { type LayoutChangeEvent, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { KeyboardTarget, SheetBackground, SheetHandle } from '@/shared/ui/modals/sheetParts';
import { FIXED_POSITION, getBottomSheetStyles } from '@/shared/ui/theme/layout';
import { DURATION_STANDARD, EASING_ENTRANCE } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

export interface PinnedSheetHandle {
  snapToIndex(index: number): void;
  /** So many points high. */
  snapToPosition(height: number): void;
}

interface PinnedSheetProps extends Pick<BottomSheetProps, 'index' | 'onChange' | 'onAnimate'> {
  readonly ref?: Ref<PinnedSheetHandle>;
  readonly snapPoints: string[];
  /** The screen has another height, at first and after it was hidden: a sheet finds its place only then. */
  readonly onPlaced?: (wasHidden: boolean) => void;
  readonly children: ReactNode;
}

/** The sheet measures itself first. */
const SETTLE_MS = 50;
const MOVEMENT = { duration: DURATION_STANDARD, easing: EASING_ENTRANCE };

export function PinnedSheet({ ref, snapPoints, onPlaced, children, ...settings }: PinnedSheetProps) {
  const height = useRef(0);
  const theme = useTheme();
  const { top } = useSafeAreaInsets();
  const styles = getBottomSheetStyles(theme, false);
  const follow = ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    const before = height.current;
    height.current = layout.height;
    if (layout.height > 0 && layout.height !== before) setTimeout(() => onPlaced?.(before === 0), SETTLE_MS);
  };
  return (
    <View pointerEvents="box-none" onLayout={follow} style={FIXED_POSITION}>
      <BottomSheet
        {...settings}
        ref={ref as Ref<BottomSheet>}
        snapPoints={snapPoints}
        topInset={top || theme.spacing.xl}
        enablePanDownToClose={false}
        enableOverDrag={false}
        enableDynamicSizing={false}
        keyboardBehavior="interactive"
        keyboardBlurBehavior="restore"
        android_keyboardInputMode="adjustPan"
        enableBlurKeyboardOnGesture
        animationConfigs={MOVEMENT}
        accessible={false}
        accessibilityRole={null}
        accessibilityLabel={null}
        backgroundComponent={SheetBackground}
        handleComponent={SheetHandle}
        {...styles}
      >
        <KeyboardTarget isFollowed isTouchable>
          {children}
        </KeyboardTarget>
      </BottomSheet>
    </View>
  );
}
