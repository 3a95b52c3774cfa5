/** The pages of messages are made for the person, and name them: they go with the person. */
import { fileExists, removeDirectory } from '@/remote/transfer/fileOperations';
import { getFormerRoot, getMessagesRoot } from '../pages/paths';

/** Another one after each sign-out. */
let session = Symbol('session');
export const currentSession = (): symbol => session;

export async function forgetMessagePages(): Promise<void> {
  session = Symbol('session');
  await Promise.all([getMessagesRoot(), getFormerRoot()].map(removeDirectory));
  fileExists.invalidatePattern(getMessagesRoot());
}
