/** Builds the services of the mode before sign-in. */
import { type EventBus, globalEventEmitter } from '@/core/events/bus';
import { logger } from '@/core/log/logger';
import type { PartyServices, ReceptionServices } from '@/core/services';
import { clock } from '@/platform/clock';
import { ReceptionService } from '@/reception/service/receptionService';
import { call, createRemoteService, setRemoteService } from '@/remote/service';
import { createDeviceCapabilityService } from '@/settings/capabilities/service';
import { createPersonRepositoryService } from '@/settings/person/personRepository';
import { createPersonService } from '@/settings/person/personService';
import { createSettingsService } from '@/settings/service/settingsService';
import { detectDeviceCapabilities } from '../services/deviceCapabilities';
import { loadOtherSettings } from '../services/otherSettings';

const TARGET_MS = 65;
const log = logger('bootstrapReception');

type CardRepository = PartyServices['cardRepository'];

let eventBus: EventBus | null = null;
let cardRepository: CardRepository | null = null;

async function build(): Promise<ReceptionServices> {
  const eventEmitter = globalEventEmitter;
  const personRepository = createPersonRepositoryService(eventEmitter);
  const settingsService = createSettingsService(eventEmitter);
  const deviceCapabilityService = createDeviceCapabilityService(eventEmitter);
  await Promise.all([settingsService.initCritical(), detectDeviceCapabilities(deviceCapabilityService)]);
  loadOtherSettings(settingsService);

  const remoteService = await createRemoteService(settingsService);
  await remoteService.initializeToken();
  setRemoteService(remoteService);
  remoteService.resetCircuitBreaker();

  // Not this mode's own service: the signed-in mode starts before onboarding ends, and brings the next one.
  const personService = createPersonService(personRepository, eventEmitter, { call });
  personService.initialize();
  eventBus = eventEmitter;
  return {
    eventEmitter,
    personRepository,
    personService,
    settingsService,
    deviceCapabilityService,
    remoteService,
    receptionService: new ReceptionService(eventEmitter, deviceCapabilityService),
  };
}

export async function bootstrapReception(): Promise<ReceptionServices> {
  const startedAt = clock.monotonic();
  const elapsed = () => clock.monotonic() - startedAt;
  try {
    const services = await build();
    const duration = elapsed();
    if (duration > TARGET_MS) {
      log.warn(`Reception bootstrap exceeded target: ${duration.toFixed(1)}ms (target: ≤${TARGET_MS}ms)`);
    }
    return services;
  } catch (cause) {
    log.error('Reception bootstrap failed', { duration: `${elapsed().toFixed(1)}ms` }, cause);
    throw cause;
  }
}

/** For the first card, which a person can get before the signed-in mode begins. */
export async function getCardRepository(): Promise<CardRepository> {
  const { createCardRepositoryService } = await import('../later');
  if (!eventBus) throw new Error('CardRepository not configured. Call bootstrapReception first.');
  cardRepository ??= createCardRepositoryService(eventBus);
  return cardRepository;
}

export function resetReceptionBootstrap(): void {
  cardRepository?.dispose();
  cardRepository = null;
  eventBus = null;
}
