/** The panel below a card that asks its holder for something. It rises into place once the card has landed. */
import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, {
  type AnimatedStyle,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSpring,
} from 'react-native-reanimated';
import { useWindowSize } from '@/platform/windowSize';
import { OrvikButton, type OrvikButtonProps } from '@/shared/ui/buttons/OrvikButton';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

type StepButton = Omit<OrvikButtonProps, 'title' | 'loading' | 'disabled'> & { readonly title: string };

interface StepComponentProps {
  /** In place of a plain title. */
  readonly header?: ReactNode;
  readonly title?: string;
  readonly message?: string;
  readonly children?: ReactNode;
  /** One is busy until its press is done, and the others wait. */
  readonly buttons?: readonly StepButton[];
}

/** Below it the toolbar would lie over the second of two buttons. */
const LEAST_HEIGHT = 600;
const ENTRANCE_DELAY_MS = 300;
const SPRING_CONFIG = { damping: 8, stiffness: 120, mass: 1 };
const RISE = 20;
const SCALE_AT_FIRST = 0.92;

function useStepEntrance(): AnimatedStyle<ViewStyle> {
  const progress = useSharedValue(0);
  useEffect(() => {
    progress.value = withDelay(ENTRANCE_DELAY_MS, withSpring(1, SPRING_CONFIG));
  }, [progress]);
  return useAnimatedStyle(() => ({
    opacity: progress.value,
    transform: [
      { translateY: RISE * (1 - progress.value) },
      { scale: SCALE_AT_FIRST + (1 - SCALE_AT_FIRST) * progress.value },
    ],
  }));
}

export function StepComponent({ header, title, message, children, buttons = [] }: StepComponentProps) {
  const { colors, spacing, borderRadius } = useTheme();
  const entrance = useStepEntrance();
  const [busy, setBusy] = useState<string>();
  const isRow = useWindowSize().height < LEAST_HEIGHT && buttons.length === 2;
  const panel = {
    backgroundColor: colors.background.elevated,
    borderRadius: borderRadius.xl,
    padding: spacing.xl,
    gap: spacing.md,
  };
  return (
    <Animated.View style={[panel, entrance]}>
      {header}
      {title ? (
        <OrvikText accessibilityRole="header" size="heading1" weight="bold">
          {title}
        </OrvikText>
      ) : null}
      {message ? (
        <OrvikText size="body1" color="secondary">
          {message}
        </OrvikText>
      ) : null}
      {children}
      {buttons.length > 0 ? (
        <View style={[isRow && styles.row, { gap: spacing.md }]}>
          {buttons.map(({ onPress, ...button }) => (
            <OrvikButton
              key={button.title}
              size={isRow ? 'sm' : 'md'}
              {...button}
              loading={busy === button.title ? {} : null}
              disabled={busy !== undefined && busy !== button.title}
              onPress={async (event) => {
                setBusy(button.title);
                try {
                  await onPress?.(event);
                } finally {
                  setBusy(undefined);
                }
              }}
              style={[isRow ? [styles.half, { paddingHorizontal: spacing.sm }] : styles.button, button.style]}
            />
          ))}
        </View>
      ) : null}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  half: { flex: 1 },
  button: { alignSelf: 'stretch' },
});
