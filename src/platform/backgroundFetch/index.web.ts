import { onReset } from '../standIns/resets';
import { BackgroundRuns } from './runs';
import type { BackgroundFetch, BackgroundFetchStatus } from './types';

const runs = new BackgroundRuns();
let status: BackgroundFetchStatus = 'available';

export const backgroundFetch: BackgroundFetch = {
  configure: async (_options, onEvent, onTimeout) => {
    runs.configure(onEvent, onTimeout);
    return status;
  },
  finish: (taskId) => runs.finish(taskId),
  status: async () => status,
  stop: async () => runs.stop(),
  registerHeadlessTask: (task) => runs.registerHeadlessTask(task),
};

export const backgroundFetchControls = {
  /** Settles when the app has reported its run finished. */
  wakeBackgroundFetch: () => runs.begin(),
  /** Tells the app that the time of its run is up. */
  expireBackgroundFetch: () => runs.expire(),
  setBackgroundFetchStatus(given: BackgroundFetchStatus): void {
    status = given;
  },
};

onReset(() => {
  status = 'available';
});
