export type BackgroundFetchStatus = 'available' | 'denied' | 'restricted';

export interface BackgroundFetchOptions {
  /** Minutes. */
  minimumFetchInterval: number;
  stopOnTerminate: boolean;
  startOnBoot: boolean;
  enableHeadless: boolean;
}

export interface BackgroundFetch {
  configure(
    options: BackgroundFetchOptions,
    onEvent: (taskId: string) => void,
    onTimeout: (taskId: string) => void,
  ): Promise<BackgroundFetchStatus>;
  finish(taskId: string): void;
  status(): Promise<BackgroundFetchStatus>;
  stop(): Promise<void>;
  /** Runs when the system wakes the app without its screens. Registered at process start. */
  registerHeadlessTask(task: (event: { taskId: string; timeout: boolean }) => Promise<void>): void;
}
