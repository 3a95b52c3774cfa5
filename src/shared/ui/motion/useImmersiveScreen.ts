import { useMemo } from 'react';
import { StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { FIXED_TOP_POSITION } from '@/shared/ui/theme/layout';
import type { Theme } from '@/shared/ui/theme/theme';

const HEADER_HEIGHT = 60;

/** Styles of a screen that fills the window and has its own header over its content. */
export function useImmersiveScreen({ colors, spacing }: Pick<Theme, 'colors' | 'spacing'>) {
  const safeArea = useSafeAreaInsets();
  const { top } = safeArea;
  const styles = useMemo(() => {
    const backgroundColor = colors.background.primary;
    return StyleSheet.create({
      container: { flex: 1, backgroundColor },
      header: {
        ...FIXED_TOP_POSITION,
        flexDirection: 'row',
        alignItems: 'center',
        justifyContent: 'space-between',
        paddingHorizontal: spacing.md,
        paddingVertical: spacing.sm,
        backgroundColor,
        zIndex: 100,
      },
      content: { flex: 1, paddingTop: top + HEADER_HEIGHT },
      floatingButton: { position: 'absolute', zIndex: 999 },
    });
  }, [colors, spacing, top]);
  return { safeArea, styles };
}
