import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { ErrorBoundary, type ErrorBoundaryProps } from '@/shared/ui/errors/ErrorBoundary';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface FormErrorBoundaryProps extends Pick<ErrorBoundaryProps, 'onError'> {
  readonly onRetry?: () => void;
  readonly children: ReactNode;
}

/** Says that a form cannot be shown, and draws it anew on demand. */
export function FormErrorBoundary({ onRetry, onError, children }: FormErrorBoundaryProps) {
  const [attempt, setAttempt] = useState(0);
  const retry = () => {
    onRetry?.();
    setAttempt((count) => count + 1);
  };
  return (
    <ErrorBoundary key={attempt} onError={onError} fallback={<FormErrorCard onRetry={retry} />}>
      {children}
    </ErrorBoundary>
  );
}

function FormErrorCard({ onRetry }: { readonly onRetry: () => void }) {
  const { t } = useTranslation();
  const { colors, spacing, borderRadius, borderWidth } = useTheme();
  return (
    <View
      style={[
        styles.card,
        {
          gap: spacing.md,
          padding: spacing.xl,
          borderRadius: borderRadius.lg,
          borderWidth: borderWidth.xxs,
          borderColor: colors.semantic.error.main,
        },
      ]}
    >
      <OrvikText size="title1" weight="bold" color="error" accessibilityRole="header">
        {t('form.failed.title')}
      </OrvikText>
      <OrvikText color="secondary" style={styles.text}>
        {t('form.failed.message')}
      </OrvikText>
      <OrvikButton title={t('form.failed.retry')} color="secondary" size="sm" onPress={onRetry} />
    </View>
  );
}

const styles = StyleSheet.create({ card: { alignItems: 'center' }, text: { textAlign: 'center' } });
