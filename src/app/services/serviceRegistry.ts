/** Both modes' services from outside of them, for tests and diagnostics. The app itself asks `@/core/services`. */
import { messageOf } from '@/core/errors/caught';
import { logger } from '@/core/log/logger';
import {
  areServicesReady,
  clearPartyServices,
  clearReceptionServices,
  getPartyServices,
  getReceptionServices,
  isPartyMode,
  isReceptionMode,
  type PartyServices,
  type ReceptionServices,
} from '@/core/services';
import { resetPartyBootstrap } from '../party/bootstrap';
import { disposePartyServices } from '../party/disposal';
import { disposeReceptionServices } from '../reception/disposal';
import { registerPartyServices, registerReceptionServices } from './registry';

const log = logger('ServiceRegistry');

/** Forgets the services without ending them. */
export async function resetServices(): Promise<void> {
  clearReceptionServices();
  clearPartyServices();
  await resetPartyBootstrap();
}

export class ServiceRegistry {
  readonly registerReception = registerReceptionServices;
  readonly registerParty = registerPartyServices;
  readonly disposeReception = disposeReceptionServices;
  readonly disposeParty = disposePartyServices;
  readonly isReceptionMode = isReceptionMode;
  readonly isPartyMode = isPartyMode;
  readonly isInitialized = areServicesReady;
  readonly reset = resetServices;
  private readonly isStrict: boolean;

  constructor({ throwOnMissingService = true } = {}) {
    this.isStrict = throwOnMissingService;
  }

  getReceptionServices(): Partial<ReceptionServices> {
    return this.read(getReceptionServices);
  }

  getPartyServices(): Partial<PartyServices> {
    return this.read(getPartyServices);
  }

  private read<Services extends object>(get: () => Services): Partial<Services> {
    try {
      return get();
    } catch (cause) {
      if (this.isStrict) throw cause;
      log.error(messageOf(cause));
      return {};
    }
  }
}
