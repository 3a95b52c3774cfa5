/**
 * Tells the person of a newer version of the app, and leads them to the store. Ends when they have answered, or when
 * something else took the question away, which `wasWithdrawn` tells.
 */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { openStoreListing } from '@/shared/ui/dialogs/storePage';
import { insist, recommend } from './prompts';
import { dismissUpdate, type UpdateCheck } from './updateChecks';

const EMITTER = 'EngageService';
const log = logger(EMITTER);

export async function showUpdate({ type, current, latest }: UpdateCheck, wasWithdrawn: () => boolean): Promise<void> {
  const isForced = type === 'force';
  const tell = (event: string, action: string): void => {
    const engageAction = isForced ? 'update.required' : 'update.recommended';
    const timestamp = new Date().toISOString();
    const versions = { currentVersion: current, latestVersion: latest };
    globalEventEmitter.emit(event, { engageAction, ...versions, action, timestamp }, EMITTER);
  };
  tell(Events.UPDATE_ENGAGE_SHOWN, 'shown');
  const isWanted = await (isForced ? insist(latest) : recommend(latest));
  if (isWanted) {
    tell(Events.UPDATE_ENGAGED, 'engaged');
    await openStoreListing().catch((cause: unknown) => log.warn('The store did not open', {}, cause));
  }
  if (isForced || wasWithdrawn()) return;
  dismissUpdate(latest);
  tell(Events.UPDATE_DISMISSED, 'dismissed');
}
