/** What stands in the place of a list that has nothing to show: why, and what to do about it. */
import { StyleSheet } from 'react-native';
import Animated, { FadeIn, FadeInUp, FadeOut, useAnimatedStyle } from 'react-native-reanimated';
import { OrvikButton, type OrvikButtonProps } from '@/shared/ui/buttons/OrvikButton';
import { useKeyboard } from '@/shared/ui/motion/useKeyboard';
import { type IconDescription, OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { DURATION_FAST, DURATION_QUICK } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

export interface EmptyPanelProps {
  readonly icon?: Pick<IconDescription, 'name' | 'type'>;
  readonly title?: string;
  readonly message: string;
  /** Adds something, unless its icon says otherwise. */
  readonly action?: Pick<OrvikButtonProps, 'title' | 'onPress' | 'icon'>;
  /** Covered by what floats over the screen. */
  readonly topInset: number;
  readonly bottomInset: number;
  /** Of what floats above the keyboard, too. */
  readonly floatingFooterHeight?: number;
}

const ICON_SIZE = 64;
const appearing = (delay: number) => FadeInUp.duration(DURATION_FAST).delay(delay);

export function EmptyPanel({
  icon,
  title,
  message,
  action,
  topInset,
  bottomInset,
  floatingFooterHeight = 0,
}: EmptyPanelProps) {
  const { spacing, fontSize } = useTheme();
  const { height: keyboardHeight } = useKeyboard();
  const aboveKeyboard = useAnimatedStyle(() => ({
    paddingBottom: Math.max(bottomInset, keyboardHeight.value) + floatingFooterHeight,
  }));
  return (
    <Animated.View
      exiting={FadeOut.duration(DURATION_QUICK)}
      style={[styles.panel, { paddingTop: topInset, paddingHorizontal: spacing.xl }, aboveKeyboard]}
    >
      {icon && (
        <Animated.View entering={FadeIn.duration(DURATION_FAST)}>
          <OrvikIcon {...icon} size={ICON_SIZE} color="tertiary" />
        </Animated.View>
      )}
      {title && (
        <Animated.View entering={appearing(50)} style={{ marginTop: spacing.lg }}>
          <OrvikText size="heading1" weight="bold" style={styles.text}>
            {title}
          </OrvikText>
        </Animated.View>
      )}
      <Animated.View entering={appearing(100)} style={{ marginTop: spacing.sm }}>
        <OrvikText color="secondary" style={styles.text}>
          {message}
        </OrvikText>
      </Animated.View>
      {action && (
        <Animated.View entering={appearing(150)} style={{ marginTop: spacing.xl }}>
          <OrvikButton
            testID="empty-state-action-button"
            variant="outline"
            size="lg"
            icon={{ name: 'add', type: 'material' }}
            titleStyle={{ fontSize: fontSize.title1 }}
            {...action}
          />
        </Animated.View>
      )}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  panel: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  text: { textAlign: 'center' },
});
