/**
 * The services of the running mode, for whoever needs one by name.
 *
 * Each area adds its own entries to the two interfaces by declaration merging, so that a
 * lower floor can ask for a service without importing the floor that builds it. The start
 * of a mode fills the holder; its end empties it.
 */

export interface PartyServices {}
export interface ReceptionServices {}

let partyServices: PartyServices | null = null;
let receptionServices: ReceptionServices | null = null;

export function setPartyServices(services: PartyServices): void {
  partyServices = services;
}

export function getPartyServices(): PartyServices {
  if (!partyServices) throw new Error('Party services not initialized');
  return partyServices;
}

/** For work that may run outside the signed-in mode. */
export function hasPartyServices(): boolean {
  return partyServices !== null;
}

export const isPartyMode = hasPartyServices;

export function clearPartyServices(): void {
  partyServices = null;
}

export function setReceptionServices(services: ReceptionServices): void {
  receptionServices = services;
}

export function getReceptionServices(): ReceptionServices {
  if (!receptionServices) throw new Error('Reception services not initialized');
  return receptionServices;
}

export function hasReceptionServices(): boolean {
  return receptionServices !== null;
}

export const isReceptionMode = (): boolean => hasReceptionServices() && !hasPartyServices();

/** False between two modes, too. */
export function areServicesReady(): boolean {
  return hasPartyServices() || hasReceptionServices();
}

export function clearReceptionServices(): void {
  receptionServices = null;
}
