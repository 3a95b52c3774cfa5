/** What editor and camera leave free for the picture: a photo then stands in both in the same place. */
import { useMemo } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useWindowSize } from '@/platform/windowSize';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Point, Size } from './scene';

export const CONTROLS_SIZE = 120;
/** Lower windows have the controls beside the picture. */
const LOW = 520;

export interface Room extends Size {
  readonly middle: Point;
  readonly window: Size;
  readonly hasControlsBeside: boolean;
}

export function useRoom(): Room {
  const { width, height } = useWindowSize();
  const insets = useSafeAreaInsets();
  const { spacing, size } = useTheme();
  const bottom = insets.bottom || spacing.md;
  const top = insets.top || spacing.md;
  return useMemo(() => {
    const hasControlsBeside = height < LOW && width > height;
    const free = hasControlsBeside
      ? { top: 0, left: insets.left, right: CONTROLS_SIZE + insets.right, bottom: 0 }
      : { top: top + size.headerBar, left: 0, right: 0, bottom: CONTROLS_SIZE + bottom };
    const room = { width: width - free.left - free.right, height: height - free.top - free.bottom };
    const middle = { x: free.left + room.width / 2, y: free.top + room.height / 2 };
    return { ...room, middle, window: { width, height }, hasControlsBeside };
  }, [width, height, insets.left, insets.right, bottom, top, size.headerBar]);
}
