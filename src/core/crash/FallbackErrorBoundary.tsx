import { Component, type ErrorInfo, type ReactNode } from 'react';
import { logger } from '@/core/log/logger';
import type { ErrorBoundaryProps } from '@/platform/crash/types';

const log = logger('CrashReporter');

/** Takes the place of a subtree that failed to draw, where no crash service takes care of it. */
export class FallbackErrorBoundary extends Component<ErrorBoundaryProps, { failed: boolean }> {
  override state = { failed: false };

  static getDerivedStateFromError(): { failed: boolean } {
    return { failed: true };
  }

  override componentDidCatch(error: Error, { componentStack }: ErrorInfo): void {
    log.error('Uncaught error', { componentStack }, error);
  }

  override render(): ReactNode {
    const { children, fallback = null } = this.props;
    return this.state.failed ? fallback : children;
  }
}
