/** What the gallery's pages are arranged with. */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { shadowStyle } from '@/shared/ui/theme/shadows';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

export function Section({ title, children }: { readonly title: string; readonly children: ReactNode }) {
  const { spacing } = useTheme();
  return (
    <View style={{ gap: spacing.md }}>
      <OrvikText size="title2" weight="bold" accessibilityRole="header">
        {title}
      </OrvikText>
      {children}
    </View>
  );
}

export function Row({ children }: { readonly children: ReactNode }) {
  return <View style={[styles.row, { gap: useTheme().spacing.md }]}>{children}</View>;
}

export function Panel({ children }: { readonly children: ReactNode }) {
  const { colors, borderRadius, spacing, shadow } = useTheme();
  return (
    <View
      style={[
        { backgroundColor: colors.background.elevated, borderRadius: borderRadius.lg, padding: spacing.lg },
        { gap: spacing.md },
        shadowStyle(shadow.tertiary),
      ]}
    >
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
});
