import { useMemo } from 'react';
import type { InputStyles } from '@/forms/inputs/kit/contract';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

/** Inputs that stand in a line of text, and not in a form. */
export function useBoxedInput(): InputStyles {
  const { colors, spacing, size, borderRadius } = useTheme();
  return useMemo(
    () => ({
      layoutWrapper: {
        minHeight: size.minHeight,
        justifyContent: 'center',
        paddingHorizontal: spacing.sm,
        borderWidth: 0,
        borderRadius: borderRadius.sm,
        backgroundColor: colors.background.secondary,
      },
    }),
    [colors, spacing, size, borderRadius],
  );
}
