/** What an update of the app has to do for whoever is signed in. No version has needed anything so far. */
import { messageOf } from '@/core/errors/caught';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { clock } from '@/platform/clock';
import type { VersionInfo } from './versions';

interface PostAuthUpgrade {
  versionInfo: VersionInfo;
  personId: string;
  eventEmitter: EventBus;
}

interface PostAuthUpgradeResult {
  success: boolean;
  operations: string[];
  errors?: string[];
  /** Milliseconds. */
  duration: number;
}

const log = logger('PostAuthUpgrade');

/** Never fails: the app works without it. */
export async function executePostAuthUpgrade({
  versionInfo,
  personId,
  eventEmitter,
}: PostAuthUpgrade): Promise<PostAuthUpgradeResult> {
  const startedAt = clock.monotonic();
  const elapsed = (): number => Math.round(clock.monotonic() - startedAt);
  const { isUpgrade, previousVersion: from, currentVersion: to } = versionInfo;
  if (!isUpgrade) return { success: true, operations: ['version_check'], duration: elapsed() };

  const operations: string[] = [];
  const tell = (event: string, news: object = {}): void => {
    eventEmitter.emit(event, { from, to, personId, ...news, timestamp: new Date().toISOString() });
  };
  try {
    tell(Events.UPGRADER_POSTAUTH_STARTED);
    operations.push('no_op');
    const duration = elapsed();
    tell(Events.UPGRADER_POSTAUTH_COMPLETED, { operations, duration });
    return { success: true, operations, duration };
  } catch (cause) {
    const error = messageOf(cause);
    const duration = elapsed();
    log.warn('Post-auth upgrade failed (non-critical)', { operations }, cause);
    try {
      tell(Events.UPGRADER_POSTAUTH_FAILED, { error, operations, duration });
    } catch {
      // Nobody is left to tell.
    }
    return { success: false, operations, errors: [error], duration };
  }
}
