import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BOTTOM_INSET_FALLBACK, getBottomInsetPadding } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { TOOLBAR_CONSTANTS } from '@/shared/ui/theme/tokens';

/** How far a floating toolbar reaches up from the screen's bottom edge. */
export function useToolbarReach(): number {
  const { bottom } = useSafeAreaInsets();
  const { spacing } = useTheme();
  return getBottomInsetPadding(bottom, spacing[BOTTOM_INSET_FALLBACK]) + TOOLBAR_CONSTANTS.HEIGHT;
}
