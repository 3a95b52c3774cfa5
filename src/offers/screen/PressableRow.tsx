import type { ReactNode } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface PressableRowProps {
  readonly outline?: string;
  readonly onPress: () => void;
  readonly children: ReactNode;
}

export function PressableRow({ outline = 'transparent', onPress, children }: PressableRowProps) {
  const { colors, spacing, borderRadius } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [
        styles.row,
        {
          gap: spacing.md,
          padding: spacing.sm,
          borderRadius: borderRadius.lg,
          borderColor: outline,
          backgroundColor: colors.background.grouped,
          opacity: pressed ? 0.75 : 1,
          transform: [{ scale: pressed ? 0.98 : 1 }],
        },
      ]}
    >
      {children}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { flex: 1, flexDirection: 'row', alignItems: 'center', borderWidth: 1.5 },
});
