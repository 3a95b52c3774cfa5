import type { ComponentType, ReactElement, ReactNode } from 'react';

export interface CrashReport {
  error: Error;
  /** What was thrown: not always an error object. */
  originalError: unknown;
  severity?: 'error' | 'warning' | 'info';
  context?: string;
  /** Reports with one hash count as one problem. */
  groupingHash?: string;
  /** Sections of facts, shown side by side with the report. */
  metadata: Record<string, Record<string, unknown>>;
}

export interface CrashServiceOptions {
  apiKey: string;
  appVersion: string;
  releaseStage: string;
  breadcrumbTypes: readonly string[];
  /** May change the report; false drops it. */
  filter: (report: CrashReport) => boolean;
}

export interface ErrorBoundaryProps {
  readonly children?: ReactNode;
  /** Shown in place of children that failed to draw; nothing without it. */
  readonly fallback?: ReactElement;
}

/** The crash-reporting service. Without a key nothing leaves the device. */
export interface CrashService {
  readonly isStarted: boolean;
  start(options: CrashServiceOptions): void;
  notify(error: unknown, edit?: (report: CrashReport) => void): void;
  breadcrumb(message: string, metadata?: Record<string, unknown>, type?: string): void;
  setUser(id?: string, name?: string): void;
  setMetadata(section: string, values: Record<string, unknown>): void;
  /** Reports what a subtree throws while drawing; null where the service has none. */
  readonly errorBoundary: ComponentType<ErrorBoundaryProps> | null;
}
