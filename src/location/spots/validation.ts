/**
 * Decides whether a card may check in at a spot: where the person stands, if anybody asks, and
 * what is known of the place. A place that the device lacks is fetched.
 */
import { messageOr } from '@/core/errors/caught';
import { logger } from '@/core/log/logger';
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Place } from '@/data/records/places/place';
import { areForProgram } from '@/data/records/places/placeList';
import type { PlaceListRepositoryService } from '@/data/repositories/placeList';
import { splitIntoBatches } from '@/remote/sync/engine/pacing';
import { getSyncEngine } from '@/remote/sync/models/models';
import { DEFAULT_LOCATION_CONFIG } from '../config';
import type { PlaceFinder } from '../locationService';
import { type Coordinates, calculateDistance, isValidPosition } from '../types';
import type { SpotSessionStore } from './sessionStore';
import { getStatedPosition } from './spotData';
import {
  type CheckInOptions,
  SpotValidationErrorCode as ErrorCode,
  type GPSOptions,
  type SpotData,
  type SpotIssue,
  type SpotValidation,
  type UserPosition,
  SpotValidationWarningCode as WarningCode,
} from './types';

const SEARCH_RADIUS_METRES = 2000;
const NO_COORDINATES = 'No coordinates available for spot';

const log = logger('SpotValidator');

interface RecordFinder<T> {
  findById(id: string, options?: { includeSoftDeleted?: boolean }): Promise<T | null>;
}

/** What a check-in asks of the floors that keep places and cards. */
export interface SpotSources {
  placeService: PlaceFinder & { isPlaceOpenById(placeId: string): boolean | Promise<boolean> };
  placeRepository: RecordFinder<Place>;
  cardRepository: RecordFinder<Pick<Card, 'masterId'>>;
  cardMasterRepository: RecordFinder<Pick<CardMaster, 'placeListIds'>>;
  placeListRepository: Pick<PlaceListRepositoryService, 'findByIds' | 'findByPlaceId'>;
}

interface RulesCheck extends SpotValidation {
  checks: {
    placeExists: boolean;
    placeOpen: boolean;
    cardAllowed: boolean;
    capacityOk: boolean;
    sessionLimitOk: boolean;
  };
}

interface GPSCheck extends SpotValidation {
  /** Metres, when it was measured. */
  distance?: number;
  accuracy?: number;
}

const answer = (errors: SpotIssue[], warnings: SpotIssue[] = []): SpotValidation => ({
  valid: errors.length === 0,
  errors,
  warnings,
});

export class SpotSessionValidator {
  constructor(
    private readonly sources: SpotSources,
    private readonly sessions: Pick<SpotSessionStore, 'canAddSession'>,
  ) {}

  async validate(spotData: SpotData, options: CheckInOptions): Promise<SpotValidation> {
    const { gpsValidation } = options;
    const position = gpsValidation?.requireValidation ? await this.validateGPS(spotData, gpsValidation) : answer([]);
    const rules = await this.validateBusinessRules(spotData, options);
    return answer([...position.errors, ...rules.errors], [...position.warnings, ...rules.warnings]);
  }

  async validateGPS(
    spotData: SpotData,
    {
      userPosition,
      maxDistance = DEFAULT_LOCATION_CONFIG.defaultSpotRange,
      minAccuracy = DEFAULT_LOCATION_CONFIG.goodAccuracyThreshold,
      allowFallback = false,
    }: GPSOptions,
  ): Promise<GPSCheck> {
    if (!userPosition) return answer([{ code: ErrorCode.GPS_UNAVAILABLE, message: 'GPS position not available' }]);

    const result = await this.getGPSResult(spotData, userPosition);
    if (result.type === 'unvalidated') {
      const { reason } = result;
      return allowFallback
        ? answer([], [{ code: WarningCode.GPS_ACCURACY_LOW, message: `GPS validation unavailable: ${reason}` }])
        : answer([{ code: ErrorCode.GPS_VALIDATION_FAILED, message: `GPS validation failed: ${reason}` }]);
    }

    const { distance, accuracy } = result;
    const metres = Math.round(distance);
    const errors: SpotIssue[] = [];
    const warnings: SpotIssue[] = [];
    if (distance > maxDistance && allowFallback) {
      const message = `Distance ${metres}m exceeds ${maxDistance}m limit`;
      warnings.push({ code: WarningCode.GPS_DISTANCE_HIGH, message });
    } else if (distance > maxDistance) {
      const message = `User is ${metres}m away, exceeds ${maxDistance}m limit`;
      errors.push({ code: ErrorCode.GPS_DISTANCE_HIGH, message });
    }
    if (accuracy !== undefined && accuracy > minAccuracy) {
      const message = `GPS accuracy ${Math.round(accuracy)}m is lower than ${minAccuracy}m`;
      warnings.push({ code: WarningCode.GPS_ACCURACY_LOW, message });
    }
    return { ...answer(errors, warnings), distance, accuracy };
  }

  async getGPSResult(
    spotData: SpotData,
    userPosition: UserPosition,
  ): Promise<{ type: 'validated'; distance: number; accuracy?: number } | { type: 'unvalidated'; reason: string }> {
    const spot = await this.getSpotCoordinates(spotData);
    if (!spot) return { type: 'unvalidated', reason: NO_COORDINATES };
    return { type: 'validated', distance: calculateDistance(userPosition, spot), accuracy: userPosition.accuracy };
  }

  /** Where the description says the spot is, else where its place is. */
  async getSpotCoordinates(spotData: SpotData): Promise<Coordinates | null> {
    const stated = getStatedPosition(spotData);
    if (stated) return stated;
    try {
      const place = await this.sources.placeRepository.findById(spotData.placeId);
      if (!place) return null;
      const { lat, lng, addressList } = place;
      const position = { lat, lng };
      if (isValidPosition(position)) return position;
      return getStatedPosition({ geo: addressList[0]?.geo ?? undefined });
    } catch (cause) {
      log.debug('The position of the place is unknown', {}, cause);
      return null;
    }
  }

  async validateBusinessRules(spotData: SpotData, options: CheckInOptions): Promise<RulesCheck> {
    const { placeId, resourceId = '' } = spotData;
    const { cardId } = options;
    const errors: SpotIssue[] = [];
    const warnings: SpotIssue[] = [];
    const checks = { placeExists: false, placeOpen: true, cardAllowed: true, capacityOk: true, sessionLimitOk: true };
    try {
      const place = await this.validatePlaceExists(placeId, options);
      if (!place) {
        const details = {
          suggestedActions: ['SYNC_PLACE_DATA', 'CHECK_PLACE_ID', 'CONTACT_SUPPORT'],
          severity: 'high',
          context: 'place_validation',
        };
        errors.push({ code: ErrorCode.PLACE_NOT_FOUND, message: `Place ${placeId} not found`, details });
        return { ...answer(errors), checks };
      }
      checks.placeExists = true;
      const { name } = place;
      if (place.deletedAt) {
        checks.placeOpen = false;
        errors.push({ code: ErrorCode.PLACE_INACTIVE, message: `Place ${name} is no longer available` });
      }
      if ((place.cardId && place.cardId !== cardId) || !(await this.isProgramAdmitted(placeId, options))) {
        checks.cardAllowed = false;
        errors.push({ code: ErrorCode.CARD_NOT_ALLOWED, message: `Card ${cardId} is not allowed at ${name}` });
      }
      if (place.openingHours && !(await this.sources.placeService.isPlaceOpenById(placeId))) {
        checks.placeOpen = false;
        warnings.push({ code: WarningCode.PLACE_CLOSING_SOON, message: `${name} is currently closed` });
      }
      const { allowed, reason = 'Session limit exceeded' } = this.sessions.canAddSession(cardId, resourceId);
      checks.capacityOk = allowed;
      checks.sessionLimitOk = allowed;
      if (!allowed) errors.push({ code: ErrorCode.TOO_MANY_SESSIONS, message: reason });
    } catch (cause) {
      const message = messageOr(cause, 'Unknown validation error');
      errors.push({ code: ErrorCode.UNKNOWN_ERROR, message });
    }
    return { ...answer(errors, warnings), checks };
  }

  /** What the sign says counts, else whose place it is by the lists of the brands. One on no list is anybody's. */
  private async isProgramAdmitted(placeId: string, { cardId, admittedMasterIds = [] }: CheckInOptions) {
    const { cardRepository, cardMasterRepository, placeListRepository } = this.sources;
    const masterId = (await cardRepository.findById(cardId))?.masterId;
    if (!masterId) return true;
    if (admittedMasterIds.length > 0) return admittedMasterIds.includes(masterId);
    const lists = await placeListRepository.findByPlaceId(placeId);
    const master = await cardMasterRepository.findById(masterId);
    return lists.length === 0 || areForProgram(lists, masterId, master?.placeListIds);
  }

  /** A deleted place is found as well: it deserves an answer of its own. */
  async validatePlaceExists(placeId: string, { cardId, gpsValidation }: CheckInOptions): Promise<Place | null> {
    const stored = await this.sources.placeRepository.findById(placeId, { includeSoftDeleted: true });
    const place = stored ?? (await this.fetchPlaceOnDemand(placeId, cardId));
    const position = gpsValidation?.userPosition;
    if (place || !position) return place;
    const nearby = await this.sources.placeService.findNearbyPlaces(position, SEARCH_RADIUS_METRES);
    return nearby.find(({ id }) => id === placeId) ?? null;
  }

  async fetchPlaceOnDemand(placeId: string, cardId?: string): Promise<Place | null> {
    try {
      const { success, itemCount } = await getSyncEngine().fetch('Place', [placeId]);
      const isFetched = (success && itemCount > 0) || (!!cardId && (await this.fetchPlaceListIfNeeded(cardId)));
      return isFetched ? await this.sources.placeRepository.findById(placeId) : null;
    } catch (cause) {
      log.warn('Place fetch failed', { placeId }, cause);
      return null;
    }
  }

  /** A brand's short lists are worth fetching whole; long ones come with synchronisation. */
  async fetchPlaceListIfNeeded(cardId: string): Promise<boolean> {
    const { cardRepository, cardMasterRepository, placeListRepository } = this.sources;
    try {
      const card = await cardRepository.findById(cardId);
      const master = card?.masterId ? await cardMasterRepository.findById(card.masterId) : null;
      const listIds = [...(master?.placeListIds ?? [])];
      if (listIds.length === 0) return false;
      const lists = await placeListRepository.findByIds(listIds);
      const placeCount = lists.reduce((count, { ids }) => count + ids.length, 0);
      if (lists.length > 0 && placeCount > BASE_SETTINGS.App.restore.fetchPlaceListThreshold) return false;
      await this.fetchPlaceListAndPlaces(listIds);
      return true;
    } catch (cause) {
      log.warn('PlaceList check failed', { cardId }, cause);
      return false;
    }
  }

  async fetchPlaceListAndPlaces(listIds: readonly string[]): Promise<void> {
    const engine = getSyncEngine();
    await engine.fetch('PlaceList', listIds);
    const lists = await this.sources.placeListRepository.findByIds(listIds);
    const batches = splitIntoBatches(
      lists.flatMap(({ ids }) => [...ids]),
      BASE_SETTINGS.App.sync.place.batchSize,
    );
    await Promise.all(batches.map((ids) => engine.fetch('Place', ids)));
  }
}
