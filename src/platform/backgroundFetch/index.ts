import * as BackgroundTask from 'expo-background-task';
import { defineTask, getTaskOptionsAsync, isTaskRegisteredAsync } from 'expo-task-manager';
import { BackgroundRuns } from './runs';
import type { BackgroundFetch, BackgroundFetchStatus } from './types';

const TASK = 'orvik-background-fetch';

const runs = new BackgroundRuns();

// The system looks for the task as soon as the script is loaded, long before any screen.
defineTask(TASK, async () => {
  await runs.begin();
  return BackgroundTask.BackgroundTaskResult.Success;
});
BackgroundTask.addExpirationListener(() => runs.expire());

async function readStatus(): Promise<BackgroundFetchStatus> {
  const status = await BackgroundTask.getStatusAsync();
  return status === BackgroundTask.BackgroundTaskStatus.Available ? 'available' : 'restricted';
}

export const backgroundFetch: BackgroundFetch = {
  // The system's own job list always outlives the app and a restart of the phone, which is
  // what the other options ask for.
  configure: async ({ minimumFetchInterval }, onEvent, onTimeout) => {
    runs.configure(onEvent, onTimeout);
    // A registered task keeps its interval until it is registered anew.
    const known = await getTaskOptionsAsync<BackgroundTask.BackgroundTaskOptions | null>(TASK);
    if (known && known.minimumInterval !== minimumFetchInterval) await BackgroundTask.unregisterTaskAsync(TASK);
    await BackgroundTask.registerTaskAsync(TASK, { minimumInterval: minimumFetchInterval });
    return readStatus();
  },
  finish: (taskId) => runs.finish(taskId),
  status: readStatus,
  stop: async () => {
    runs.stop();
    if (await isTaskRegisteredAsync(TASK)) await BackgroundTask.unregisterTaskAsync(TASK);
  },
  registerHeadlessTask: (task) => runs.registerHeadlessTask(task),
};
