/** A bottom sheet that belongs to its screen: it is pulled higher or lower over a map, but never away. */
import BottomSheet, { type BottomSheetProps } from '@gorhom/bottom-sheet';
import type { ReactNode, Ref } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { KeyboardTarget, SheetBackground, SheetHandle } from '@/shared/ui/modals/sheetParts';
import { getBottomSheetStyles } from '@/shared/ui/theme/layout';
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
  readonly children: ReactNode;
}

const MOVEMENT = { duration: DURATION_STANDARD, easing: EASING_ENTRANCE };

export function PinnedSheet({ ref, snapPoints, children, ...settings }: PinnedSheetProps) {
  const theme = useTheme();
  const { top } = useSafeAreaInsets();
  const styles = getBottomSheetStyles(theme, false);
  return (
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
  );
}
