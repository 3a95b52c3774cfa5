/**
 * Whose page it is, out of the page's reach, as browsers say it. Anybody can write one that looks like the app's own
 * or like a bank's.
 */
import { useCallback, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { hostOf } from '@/shared/signOn/warmHosts';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

/**
 * While a page leads to another site nobody can say which of both is seen, and one that never ends loading would borrow
 * the name of the one before it: both are named.
 */
export function usePageHosts(url: string) {
  const [hosts, setHosts] = useState(() => [hostOf(url)]);
  // Pages without a host are written by the one that shows.
  const leave = useCallback((next: string) => setHosts(([from = '']) => [from, hostOf(next) || from]), []);
  const arrive = useCallback((page: string) => setHosts(([from = '']) => [hostOf(page) || from]), []);
  return { hosts, leave, arrive };
}

export function PageHost({ hosts }: { readonly hosts: readonly string[] }) {
  const { colors, spacing } = useTheme();
  return (
    <View
      style={[
        styles.line,
        { paddingHorizontal: spacing.xl, paddingVertical: spacing.sm, borderColor: colors.border.primary },
      ]}
    >
      {/* Never cut: the end of a name says whose it is. */}
      <OrvikText size="caption2" weight="600" style={styles.centred}>
        {[...new Set(hosts)].join(' → ')}
      </OrvikText>
    </View>
  );
}

const styles = StyleSheet.create({
  line: { borderBottomWidth: StyleSheet.hairlineWidth },
  centred: { textAlign: 'center' },
});
