/**
 * The ground of the first screens: the product's amber from edge to edge, with a column in the room
 * that the keyboard leaves. Always light: what stands on amber is dark, white can't be read there.
 */
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useKeyboard } from '@/shared/ui/motion/useKeyboard';
import { SCROLLVIEW_PROPS } from '@/shared/ui/theme/layout';
import { ForcedTheme, useTheme } from '@/shared/ui/theme/ThemeProvider';

export const AMBER = '#ffb300';
export const INK = '#2B1D00';
export const ERROR_INK = '#8A1010';

interface AmberScreenProps {
  /** Behind the column, from edge to edge. */
  readonly backdrop?: ReactNode;
  readonly children: ReactNode;
}

export function AmberScreen({ backdrop, children }: AmberScreenProps) {
  const { top, bottom } = useSafeAreaInsets();
  const { spacing } = useTheme();
  const { heightStyle } = useKeyboard({ bottomInset: bottom });
  return (
    <ForcedTheme mode="light">
      <View style={styles.screen}>
        {backdrop}
        <ScrollView
          {...SCROLLVIEW_PROPS}
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={[
            styles.content,
            { paddingTop: top, paddingBottom: bottom, paddingHorizontal: spacing.xl },
          ]}
        >
          <View style={styles.column}>{children}</View>
        </ScrollView>
        <Animated.View style={heightStyle} />
      </View>
    </ForcedTheme>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: AMBER, overflow: 'hidden' },
  content: { flexGrow: 1, alignItems: 'center' },
  column: { flexGrow: 1, width: '100%', maxWidth: 480 },
});
