/**
 * What the framework asks of the signed-in mode's services. Most of them belong to higher floors;
 * a command class that needs more of them says so beside itself.
 */
import type { EventBus } from '@/core/events/bus';
import type { PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Person } from '@/data/records/person/person';
import type { Merchant } from '@/data/records/places/merchant';
import type { Place } from '@/data/records/places/place';
import type { SpotSession } from '@/location/spots/types';

type Found<T> = Promise<T | null | undefined>;

export interface CommandServices {
  eventEmitter: EventBus;
  personService: { getPerson(): Person | null };
  cardRepository: {
    findById(id: string): Found<Card>;
    /** Newest first; with `includeAll` also deleted and hidden ones. */
    findByMasterIds(masterIds: readonly string[], includeAll?: boolean): Promise<readonly Card[]>;
    update(id: string, changes: PlainObject): Promise<Card>;
  };
  cardMasterService: { findById(id: string): Found<CardMaster> };
  /** Asks the server for a card of the program; a refusal is a failure with a code and details. */
  cardService: { requestCard(masterId: string, personId: string): Promise<unknown> };
  merchantRepository: { findById(id: string): Found<Pick<Merchant, 'cardMasterIds'>> };
  placeRepository: { findById(id: string): Found<Place>; findByMachineId(machineId: string): Found<Place> };
  spotSessionManager: {
    getActiveSession(cardId: string): Promise<SpotSession | undefined>;
    /** Where the person works with the card just now. */
    getShiftSession(cardId: string): SpotSession | null;
  };
}

/** Asked at each use: services come and go with the sign-in. */
export type ServicesOf<Services> = () => Services;
