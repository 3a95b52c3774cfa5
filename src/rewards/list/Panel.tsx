import type { ReactNode } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import Animated from 'react-native-reanimated';
import { useTouchFeedback } from '@/shared/ui/motion/useTouchFeedback';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface PanelProps {
  readonly outline: string;
  /** Used or over: steps back. */
  readonly isPast?: boolean;
  readonly onPress: () => void;
  readonly children: ReactNode;
}

/** A stamp card in the list. */
export function Panel({ outline, isPast = false, onPress, children }: PanelProps) {
  const { colors, spacing, borderRadius } = useTheme();
  const touch = useTouchFeedback({ onPress, enableFrameMeasurement: false });
  const look = {
    gap: spacing.md,
    padding: spacing.lg,
    borderRadius: borderRadius.xl,
    borderColor: outline,
    backgroundColor: applyOpacity(colors.background.secondary, 0.3),
  };
  return (
    <Animated.View style={touch.animatedStyle}>
      <Pressable
        accessibilityRole="button"
        onPressIn={touch.handlePressIn}
        onPressOut={touch.handlePressOut}
        onPress={touch.handlePress}
        style={[styles.panel, look, isPast && styles.past]}
      >
        {children}
      </Pressable>
    </Animated.View>
  );
}

const styles = StyleSheet.create({ panel: { borderWidth: 1 }, past: { opacity: 0.9 } });
