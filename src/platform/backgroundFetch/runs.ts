import type { BackgroundFetch } from './types';

type HeadlessTask = Parameters<BackgroundFetch['registerHeadlessTask']>[0];

/** The runs that the system has begun and the app has not yet reported finished. */
export class BackgroundRuns {
  private count = 0;
  private readonly open = new Map<string, () => void>();
  private onEvent: ((taskId: string) => void) | undefined;
  private onTimeout: ((taskId: string) => void) | undefined;
  private headlessTask: HeadlessTask | undefined;

  configure(onEvent: (taskId: string) => void, onTimeout: (taskId: string) => void): void {
    this.onEvent = onEvent;
    this.onTimeout = onTimeout;
  }

  registerHeadlessTask(task: HeadlessTask): void {
    this.headlessTask = task;
  }

  /** Wakes the app, or its headless task while no screen has configured anything; settles when the run is reported finished. */
  begin(): Promise<void> {
    this.count += 1;
    const taskId = `background-fetch-${this.count}`;
    return new Promise((resolve) => {
      this.open.set(taskId, resolve);
      if (this.onEvent) this.onEvent(taskId);
      else if (this.headlessTask) void this.headlessTask({ taskId, timeout: false });
      else this.finish(taskId);
    });
  }

  /** Tells the app that the time of its runs is up. */
  expire(): void {
    for (const taskId of [...this.open.keys()]) {
      if (this.onTimeout) this.onTimeout(taskId);
      else void this.headlessTask?.({ taskId, timeout: true });
    }
  }

  finish(taskId: string): void {
    this.open.get(taskId)?.();
    this.open.delete(taskId);
  }

  stop(): void {
    this.onEvent = undefined;
    this.onTimeout = undefined;
  }
}
