/** The backend of the sync benchmark, in a process of its own: the app's thread is to do the app's work only. */
import { startBackend } from '../../backend/server';
import { manyRecords, OWNER } from './world';

async function main(): Promise<void> {
  const { url, signIn } = await startBackend({ world: manyRecords() });
  process.send?.({ url, token: signIn(OWNER) });
}

void main();
