import { StyleSheet, View } from 'react-native';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

/** As a coupon is torn off. */
export function TearLine() {
  const { colors, spacing } = useTheme();
  return <View style={[styles.tear, { borderColor: colors.border.secondary, marginHorizontal: spacing.lg }]} />;
}

const styles = StyleSheet.create({ tear: { borderTopWidth: 2, borderStyle: 'dashed' } });
