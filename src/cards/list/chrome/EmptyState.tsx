/** What stands in the place of a list without cards: why it is empty, and what to do about it. */
import { StyleSheet } from 'react-native';
import Animated, { FadeIn, FadeInUp, FadeOut, useAnimatedStyle } from 'react-native-reanimated';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { useKeyboard } from '@/shared/ui/motion/useKeyboard';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { DURATION_FAST, DURATION_QUICK } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

export interface EmptyStateProps {
  /** What was searched for without finding any; absent where there are no cards at all. */
  readonly searchTerm?: string;
  readonly onActionPress: () => void;
  /** Covered by what floats over the screen. */
  readonly topInset: number;
  readonly bottomInset: number;
}

const ICON_SIZE = 64;
const appearing = (delay: number) => FadeInUp.duration(DURATION_FAST).delay(delay);

export function EmptyState({ searchTerm, onActionPress, topInset, bottomInset }: EmptyStateProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const { height: keyboardHeight } = useKeyboard();
  const aboveKeyboard = useAnimatedStyle(() => ({ paddingBottom: Math.max(bottomInset, keyboardHeight.value) }));
  const isSearch = searchTerm !== undefined;
  return (
    <Animated.View
      exiting={FadeOut.duration(DURATION_QUICK)}
      style={[styles.panel, { paddingTop: topInset, paddingHorizontal: spacing.xl }, aboveKeyboard]}
    >
      {!isSearch && (
        <Animated.View entering={FadeIn.duration(DURATION_FAST)}>
          <OrvikIcon name="card-outline" size={ICON_SIZE} color="tertiary" accessible={false} aria-hidden />
        </Animated.View>
      )}
      <Animated.View entering={appearing(50)} style={{ marginTop: spacing.lg }}>
        <OrvikText size="heading1" weight="bold" style={styles.text}>
          {t(isSearch ? 'card.empty.noResults.title' : 'card.empty.noCards.title')}
        </OrvikText>
      </Animated.View>
      <Animated.View entering={appearing(100)} style={{ marginTop: spacing.sm }}>
        <OrvikText color="secondary" style={styles.text}>
          {isSearch ? t('card.empty.noResults.message', { term: searchTerm }) : t('card.empty.noCards.message')}
        </OrvikText>
      </Animated.View>
      <Animated.View entering={appearing(150)} style={{ marginTop: spacing.xl }}>
        <OrvikButton
          testID="empty-state-action-button"
          variant="outline"
          size="lg"
          icon={{ name: 'add', type: 'material' }}
          title={t('card.add')}
          onPress={onActionPress}
        />
      </Animated.View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  panel: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  text: { textAlign: 'center' },
});
