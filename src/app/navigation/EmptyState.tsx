import { StyleSheet, View } from 'react-native';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface EmptyStateProps {
  readonly icon: string;
  readonly title: string;
  readonly text?: string;
}

export function EmptyState({ icon, title, text }: EmptyStateProps) {
  const { colors, spacing, size } = useTheme();
  return (
    <View style={[styles.middle, { gap: spacing.sm, padding: spacing.xxl }]}>
      <View
        style={[
          styles.badge,
          { width: size.m96, height: size.m96, borderRadius: size.m48, marginBottom: spacing.sm },
          { backgroundColor: colors.background.grouped },
        ]}
      >
        <OrvikIcon name={icon} size="display3" color="secondary" accessible={false} />
      </View>
      <OrvikText size="title2" weight="bold" style={styles.text}>
        {title}
      </OrvikText>
      {text ? (
        <OrvikText color="secondary" style={styles.text}>
          {text}
        </OrvikText>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  badge: { alignItems: 'center', justifyContent: 'center' },
  text: { textAlign: 'center' },
});
