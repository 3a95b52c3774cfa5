import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface StepHeaderProps {
  readonly picture: ReactNode;
  /** A quieter line over the title. */
  readonly status?: string;
  readonly title: string | undefined;
}

/** A panel's title beside a picture. */
export function StepHeader({ picture, status, title }: StepHeaderProps) {
  const { spacing } = useTheme();
  return (
    <View style={[styles.row, { gap: spacing.lg }]}>
      {picture}
      <View style={styles.words}>
        {status && (
          <OrvikText size="caption2" color="secondary">
            {status}
          </OrvikText>
        )}
        {title ? (
          <OrvikText accessibilityRole="header" size="heading1" weight="bold">
            {title}
          </OrvikText>
        ) : null}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  words: { flex: 1 },
});
