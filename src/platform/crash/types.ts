export interface CrashReport {
  error: Error;
  severity?: 'error' | 'warning' | 'info';
  context?: string;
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

/** The crash-reporting service. Without a key nothing leaves the device. */
export interface CrashService {
  readonly isStarted: boolean;
  start(options: CrashServiceOptions): void;
  notify(error: Error, edit?: (report: CrashReport) => void): void;
  breadcrumb(message: string, metadata?: Record<string, unknown>, type?: string): void;
  setUser(id?: string, name?: string): void;
  setMetadata(section: string, values: Record<string, unknown>): void;
}
