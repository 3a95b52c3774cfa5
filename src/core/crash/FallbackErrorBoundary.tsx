import { Component, type ErrorInfo, type ReactNode } from 'react';
import { logger } from '@/core/log/logger';

const log = logger('CrashReporter');

/** Shows nothing in the place of a subtree that failed to draw, where no crash service takes care of it. */
export class FallbackErrorBoundary extends Component<{ children?: ReactNode }, { failed: boolean }> {
  override state = { failed: false };

  static getDerivedStateFromError(): { failed: boolean } {
    return { failed: true };
  }

  override componentDidCatch(error: Error, { componentStack }: ErrorInfo): void {
    log.error('Uncaught error', { componentStack }, error);
  }

  override render(): ReactNode {
    return this.state.failed ? null : this.props.children;
  }
}
