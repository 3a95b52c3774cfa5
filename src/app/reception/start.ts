import { initializeErrorHandler } from '@/core/errors/errorHandler';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { initializeLocale, syncAppLanguage } from '@/core/locale/locale';
import { logger } from '@/core/log/logger';
import { getReceptionServices, hasReceptionServices } from '@/core/services';
import { isError } from '@/core/util/objects';
import { DatabaseManager } from '@/data/database/manager';
import { returnPushToken } from '@/notifications/pushReturn';
import { clock } from '@/platform/clock';
import type { Database } from '@/platform/database/types';
import { restoreRoute } from '@/reception/navigation/restore';
import type { ReceptionRoute } from '@/reception/navigation/routes';
import { tryPasskeyAutoLogin } from '@/reception/passkey/signIn';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { cleanupUIEventListeners, initializeUIEventListeners } from '@/shared/ui/listener/uiEventListener';
import { ERROR_HANDLING } from '../failures';
import type { Lifetime } from '../services/lifetime';
import { registerReceptionServices } from '../services/registry';
import { bootstrapReception } from './bootstrap';

const SOURCE = 'ReceptionApp';
const TARGET_MS = 296;
const log = logger(SOURCE);

async function startServices(): Promise<void> {
  // Those of a start that failed later on, or of a sign-in that didn't come to its end, still live.
  const services = hasReceptionServices() ? getReceptionServices() : await bootstrapReception();
  registerReceptionServices(services);
}

function startListening(lifetime: Lifetime): void {
  if (lifetime.isOver) return;
  initializeUIEventListeners();
  lifetime.atEnd(cleanupUIEventListeners, returnPushToken());
}

async function start(lifetime: Lifetime): Promise<void> {
  const startedAt = clock.monotonic();
  log.info('Reception bootstrap starting');
  await NetworkMonitor.initialize();
  initializeLocale().catch((cause: unknown) => log.warn('Locale initialization failed (non-blocking)', {}, cause));
  syncAppLanguage();
  initializeErrorHandler(ERROR_HANDLING);
  startListening(lifetime);
  // Waits also for what outlasts a failure: the next try must find the services there, not on their way.
  const steps = await Promise.allSettled([startServices(), globalI18nManager.init()]);
  const failed = steps.find((step) => step.status === 'rejected');
  if (failed) throw failed.reason;

  const duration = clock.monotonic() - startedAt;
  log.info('Reception bootstrap complete', { duration });
  if (duration > TARGET_MS) {
    log.warn('Reception bootstrap exceeded performance target', { duration, target: TARGET_MS });
  }
  // Last, since it can end this mode. Whoever can't be signed in this way sees the first screen.
  await tryPasskeyAutoLogin(getReceptionServices());
  // A sign-out is complete when this arrives.
  globalEventEmitter.emit('RECEPTION_SERVICES_READY', { timestamp: new Date().toISOString(), duration }, SOURCE);
}

interface ReceptionStart {
  readonly database: Database;
  readonly firstRoute: ReceptionRoute;
}

/** The way to the first screen before sign-in, also after a sign-out. */
export async function startReception(lifetime: Lifetime): Promise<ReceptionStart> {
  const database = await DatabaseManager.initialize();
  try {
    await start(lifetime);
    return { database, firstRoute: await restoreRoute(getReceptionServices().receptionService) };
  } catch (cause) {
    const failure = {
      error: isError(cause) ? cause.message : 'Bootstrap failed',
      bootstrapContext: 'RECEPTION_SERVICES_BOOTSTRAP_FAILED',
      timestamp: new Date().toISOString(),
    };
    globalEventEmitter.emit(Events.SYSTEM_ERROR, failure, SOURCE);
    throw cause;
  }
}
