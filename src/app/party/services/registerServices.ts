/** The services of the signed-in mode, built in the order in which they need each other. */

import { resolveAddress } from '@/core/addresses/addresses';
import { globalEventEmitter } from '@/core/events/bus';
import { syncAppLanguage } from '@/core/locale/locale';
import { logger, setErrorRecorder } from '@/core/log/logger';
import type { PartyServices } from '@/core/services';
import { verifyAuthState } from '@/data/auth/authState';
import { DatabaseManager } from '@/data/database/manager';
import { createLocationService, type LocationServiceOptions } from '@/location/locationService';
import { registerAnalyticsProviders, registerGeocodingProviders } from '@/location/providers/registry/registration';
import { createProviderRegistryManager } from '@/location/providers/registry/registryManager';
import { createRemoteService, setRemoteService } from '@/remote/service';
import { getSyncEngine } from '@/remote/sync/models/models';
import { createDeviceCapabilityService } from '@/settings/capabilities/service';
import { createAppEventRepositoryService } from '@/settings/events/appEventRepository';
import { createAppEventService } from '@/settings/events/appEventService';
import { createInstallationRepositoryService } from '@/settings/installation/installationRepository';
import { createPersonRepositoryService } from '@/settings/person/personRepository';
import { createPersonService } from '@/settings/person/personService';
import { createSettingsService } from '@/settings/service/settingsService';
import { claimPhone } from '../../personalData';
import { detectDeviceCapabilities } from '../../services/deviceCapabilities';
import { loadOtherSettings } from '../../services/otherSettings';
import { registerPartyServices } from '../../services/registry';
import { isMigrationCompleted, migrateV6CredentialsIfNeeded } from '../../upgrade/previousGeneration';
import type { Foundation } from '../areas/area';
import { beginBeforeServices, type ModeStart } from '../areas/begin';
import { buildAreaServices } from './areaServices';

type ProviderConfigs = NonNullable<LocationServiceOptions['geocoding']>['providerConfigs'];

const log = logger('bootstrapParty');

async function takeOverPaymentMethods(): Promise<void> {
  if (isMigrationCompleted()) return;
  const { migrated, paymentCount, errors } = await migrateV6CredentialsIfNeeded();
  if (!migrated) return;
  log.info(`Payment methods of the former app were taken over: ${paymentCount}`);
  if (errors.length > 0) log.warn('Not all of the former app could be taken over', { errors });
}

/** Each service goes into `built` as soon as it exists, so that a start that fails can end it. */
export async function registerServices(start: ModeStart, built: object[]): Promise<PartyServices> {
  const { lifetime } = start;
  const eventEmitter = globalEventEmitter;
  const keep = <Service extends object>(service: Service): Service => {
    built.push(service);
    return service;
  };
  await lifetime.wait(DatabaseManager.initialize());
  const { personId } = await lifetime.wait(verifyAuthState());
  if (personId) await lifetime.wait(claimPhone(personId));
  void beginBeforeServices(start);
  await lifetime.wait(takeOverPaymentMethods());

  const personRepository = keep(createPersonRepositoryService(eventEmitter));
  const settingsService = keep(createSettingsService(eventEmitter));
  const deviceCapabilityService = keep(createDeviceCapabilityService(eventEmitter));
  await lifetime.wait(Promise.all([settingsService.initCritical(), detectDeviceCapabilities(deviceCapabilityService)]));
  loadOtherSettings(settingsService);

  let services: PartyServices | undefined;
  const registryManager = createProviderRegistryManager();
  registerGeocodingProviders(registryManager);
  registerAnalyticsProviders(registryManager);
  const { providers: providerConfigs } = settingsService.getApp<{ providers?: ProviderConfigs }>('location') ?? {};
  const locationService = keep(
    createLocationService(
      { getPlaceRepository: () => services?.placeRepository, geocoding: { providerConfigs } },
      registryManager,
    ),
  );

  const requestLocation = { getLocationContext: () => locationService.getLocationContext(), resolveAddress };
  const remoteService = await lifetime.wait(createRemoteService(settingsService, requestLocation).then(keep));
  await lifetime.wait(remoteService.initializeToken());
  setRemoteService(remoteService);

  const personService = keep(createPersonService(personRepository, eventEmitter, remoteService));
  personService.initialize();

  const appEventRepository = keep(createAppEventRepositoryService(eventEmitter));
  const installationRepository = keep(createInstallationRepositoryService(eventEmitter, settingsService));
  await lifetime.wait(installationRepository.initializeRecord(personId));
  syncAppLanguage();
  const appEventService = keep(createAppEventService(appEventRepository, eventEmitter, getSyncEngine));

  // No wait from here on: whoever finds one of these services finds them all, and so does a sign-out.
  lifetime.check();
  lifetime.atEnd(() => setErrorRecorder(null));
  setErrorRecorder((record) => appEventRepository.create(record));
  const foundation: Foundation = {
    eventEmitter,
    personRepository,
    personService,
    settingsService,
    deviceCapabilityService,
    remoteService,
    appEventRepository,
    appEventService,
    locationService,
    installationRepository,
    registryManager,
  };
  services = buildAreaServices(foundation, personId);
  registerPartyServices(services, { skipValidation: true });
  return services;
}
