/** Keeps a part of a screen that cannot be drawn from taking the rest along. */
import { Component, type ErrorInfo, type ReactNode } from 'react';
import { View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

const log = logger('ErrorBoundary');

export interface ErrorBoundaryProps {
  readonly children?: ReactNode;
  /** Shown in place of what failed. */
  readonly fallback?: ReactNode;
  readonly onError?: (error: Error, info: ErrorInfo) => void;
}

interface State {
  readonly error: Error | null;
}

/** What was thrown need not be an error. */
const toError = (cause: unknown): Error => (cause instanceof Error ? cause : new Error(String(cause ?? '')));

/** Once it shows the fallback it stays with it; a new `key` makes a new attempt. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, State> {
  static getDerivedStateFromError(cause: unknown): State {
    return { error: toError(cause) };
  }

  override state: State = { error: null };

  override componentDidCatch(cause: unknown, info: ErrorInfo): void {
    log.error('A part of the screen could not be drawn', undefined, cause);
    this.props.onError?.(toError(cause), info);
  }

  override render(): ReactNode {
    const { fallback, children } = this.props;
    if (!this.state.error) return children;
    return fallback === undefined ? <ErrorFallback error={this.state.error} /> : fallback;
  }
}

function ErrorFallback({ error }: { readonly error: Error }) {
  const { t } = useTranslation();
  const { colors, spacing, borderRadius } = useTheme();
  const unknown = t('err.unknown_generic');
  return (
    <View
      style={{
        gap: spacing.xs,
        padding: spacing.lg,
        borderRadius: borderRadius.md,
        backgroundColor: colors.semantic.error.subtle,
      }}
    >
      <OrvikText color="error" weight="bold">
        {unknown}
      </OrvikText>
      <OrvikText size="caption2" color="secondary">
        {error.message || unknown}
      </OrvikText>
    </View>
  );
}
