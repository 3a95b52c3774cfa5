/**
 * The start of a mode hands its services over here. Whoever needs one finds it through
 * `@/core/services`, which every floor can reach; nobody builds a service of their own.
 */
import {
  getPartyServices,
  hasPartyServices,
  hasReceptionServices,
  type PartyServices,
  type ReceptionServices,
  setPartyServices,
  setReceptionServices,
} from '@/core/services';

const REQUIRED_IN_RECEPTION = [
  'eventEmitter',
  'personRepository',
  'personService',
  'settingsService',
  'deviceCapabilityService',
  'remoteService',
  'receptionService',
] as const satisfies ReadonlyArray<keyof ReceptionServices>;

const REQUIRED_IN_PARTY = [
  'eventEmitter',
  'personRepository',
  'personService',
  'settingsService',
  'deviceCapabilityService',
  'remoteService',
  'cardRepository',
  'cardService',
  'cardMasterRepository',
  'cardMasterService',
  'offerRepository',
  'offerService',
  'placeRepository',
  'installationRepository',
] as const satisfies ReadonlyArray<keyof PartyServices>;

function requireServices(mode: string, services: object, names: readonly string[]): void {
  const missing = names.filter((name) => (Reflect.get(services, name) ?? null) === null);
  if (missing.length > 0) throw new Error(`Missing required ${mode} services: ${missing.join(', ')}`);
}

/** The first ones stay until the mode ends. */
export function registerReceptionServices(services: ReceptionServices): void {
  if (hasReceptionServices()) return;
  requireServices('Reception', services, REQUIRED_IN_RECEPTION);
  setReceptionServices(services);
}

export function registerPartyServices(
  services: PartyServices,
  { skipValidation = false }: { skipValidation?: boolean } = {},
): void {
  const all = hasPartyServices() ? { ...getPartyServices(), ...services } : services;
  if (!skipValidation) requireServices('Party', all, REQUIRED_IN_PARTY);
  setPartyServices(all);
}
