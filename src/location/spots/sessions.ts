/**
 * Who is checked in where, and who is on shift. A card is at one spot at a time: a new check-in
 * ends the one before. Every change is written down at once, so that sessions survive a restart.
 * A session ends by itself when its time is over, and a check-in when the person has walked away.
 *
 * After the end of the signed-in mode nothing is written any more: widgets that close late would
 * bring the sessions of the person who left back into the store.
 */
import { AppError, Source, toAppError } from '@/core/errors/appError';
import { LOCATION } from '@/core/errors/codes';
import { emitError } from '@/core/errors/report';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import type { KeyValueStore } from '@/platform/keyValue/types';
import { DEFAULT_LOCATION_CONFIG } from '../config';
import { calculateDistance, type Position } from '../types';
import { accept, type CheckInResult, refuse } from './checkInResult';
import { buildSession, withDuration } from './newSession';
import { isExpired, isLive, SpotSessionStore } from './sessionStore';
import { SpotDataParser } from './spotData';
import {
  type CheckInOptions,
  CheckinMethodType,
  SessionType,
  type SpotData,
  SpotErrorCode,
  type SpotIssue,
  type SpotSession,
  SpotValidationWarningCode,
} from './types';
import { SpotSessionValidator, type SpotSources } from './validation';

const EMITTER = 'SpotSessionManager';
const CHECK_IN_MINUTES = 480;
/** Timers know no longer waits than 24 days. */
const LONGEST_WAIT_MS = 86_400_000;

const log = logger(EMITTER);

interface CheckOutResult {
  success: boolean;
  errors: Array<{ message: string }>;
}

const summarize = ({ sessionId, spotId, placeId, cardId }: SpotSession) => ({
  sessionId,
  spotId,
  place: { id: placeId },
  card: { id: cardId },
});

export class SpotSessionManager {
  static readonly SHIFT_TTL_MINUTES = 720;

  private readonly store: SpotSessionStore;
  private readonly validator: SpotSessionValidator;
  private readonly releases: ReadonlyArray<() => void>;
  private nextEnd: ReturnType<typeof setTimeout> | undefined;
  private isDisposed = false;

  constructor(
    placeService: SpotSources['placeService'],
    placeRepository: SpotSources['placeRepository'],
    private readonly keyValueStore: KeyValueStore,
    cardRepository: SpotSources['cardRepository'],
    cardMasterRepository: SpotSources['cardMasterRepository'],
    placeListRepository: SpotSources['placeListRepository'],
  ) {
    const sources = { placeService, placeRepository, cardRepository, cardMasterRepository, placeListRepository };
    this.store = SpotSessionStore.load(keyValueStore);
    this.validator = new SpotSessionValidator(sources, this.store);
    this.releases = [
      // A phone that sleeps wakes no timer.
      globalEventEmitter.on(Events.APP_FOREGROUNDED, () => this.endOverdue()),
      globalEventEmitter.on(Events.LOCATION_POSITION_CHANGED, ({ position }) => this.followPosition(position)),
    ];
    this.awaitNextEnd();
  }

  dispose(): void {
    this.isDisposed = true;
    this.store.clear();
    clearTimeout(this.nextEnd);
    for (const release of this.releases) release();
  }

  // --- check-ins

  /** Never fails; the messages of a refusal are shown to the person. */
  async checkIn(
    spot: unknown,
    options: CheckInOptions,
    method: CheckinMethodType = CheckinMethodType.QR,
  ): Promise<CheckInResult> {
    try {
      const { spotData, errors, warnings } = SpotDataParser.parseSpotData(spot);
      if (!spotData) return refuse(errors, warnings, 'spotData');
      if (!options.cardId || options.cardId.includes('{{')) {
        return refuse([{ code: SpotErrorCode.INVALID_SPOT_DATA, message: 'Unresolved cardId template' }]);
      }
      const validation = await this.validator.validate(spotData, options);
      if (!validation.valid) return refuse(validation.errors, validation.warnings, 'businessRules');
      if (this.isDisposed) return refuse([{ code: SpotErrorCode.UNKNOWN_ERROR, message: 'The session has ended' }]);

      const refreshed = this.leaveEarlierSpots(options.cardId, spotData.resourceId ?? '');
      const session = this.createSession(spotData, options, method);
      this.keep(session);
      this.publish(Events.LOCATION_SPOT_CHECK_IN, {
        ...summarize(session),
        metadata: { checkInMethod: method },
      });
      return accept(session, [...validation.warnings, ...refreshed]);
    } catch (cause) {
      const error = toAppError(cause);
      emitError(error, 'spot');
      return refuse([{ code: error.code, message: error.message }], [], 'failure');
    }
  }

  checkInFromQR(spot: unknown, options: CheckInOptions): Promise<CheckInResult> {
    return this.checkIn(spot, options, CheckinMethodType.QR);
  }

  checkInFromNFC(spot: unknown, options: CheckInOptions): Promise<CheckInResult> {
    return this.checkIn(spot, options, CheckinMethodType.NFC);
  }

  /** A new check-in that is not kept yet. */
  createSession(
    spotData: SpotData,
    { cardId, fulfillments = [], sessionOptions = {} }: CheckInOptions,
    method: CheckinMethodType,
  ): SpotSession {
    const { customTTL, cardMasterIds } = sessionOptions;
    return buildSession(spotData, {
      cardId,
      spotId: spotData.resourceId ?? '',
      ttl: customTTL ?? spotData.ttl ?? CHECK_IN_MINUTES,
      fulfillments,
      sessionType: SessionType.SPOT,
      method,
      cardMasterIds,
    });
  }

  /** Any session can be checked out, a shift as well. `manual` is false when the app did it by itself. */
  checkOut(sessionId: string, manual = true): CheckOutResult {
    try {
      const session = this.store.get(sessionId);
      if (!session) return { success: false, errors: [{ message: 'Session not found' }] };
      this.drop(session);
      const duration = Date.now() - session.checkedInAt;
      this.publish(Events.LOCATION_SPOT_CHECK_OUT, { ...summarize(session), metadata: { duration, manual } });
      return { success: true, errors: [] };
    } catch (cause) {
      return { success: false, errors: [{ message: cause instanceof Error ? cause.message : 'Unknown error' }] };
    }
  }

  /** Answers the ids of the check-ins that have ended. A shift goes on: whoever works clocks out. */
  checkOutByCard(cardId: string, manual = true): string[] {
    return this.store
      .getByCard(cardId)
      .filter(isLive)
      .flatMap(({ sessionId }) => {
        const { success, errors } = this.checkOut(sessionId, manual);
        if (success) return sessionId;
        this.publish(Events.SYSTEM_ERROR, { data: { error: { cardId, sessionId, errors }, context: EMITTER } });
        return [];
      });
  }

  // --- look-ups

  getSession(sessionId: string): SpotSession | undefined {
    return this.store.get(sessionId);
  }

  getSessionsByCard(cardId: string): SpotSession[] {
    return this.store.getByCard(cardId);
  }

  getSessionsByPlace(placeId: string): SpotSession[] {
    return this.store.getByPlace(placeId);
  }

  getActiveSessions(): SpotSession[] {
    this.cleanup();
    return this.store.getActiveSessions();
  }

  /** The card's latest check-in. */
  async getActiveSession(cardId: string): Promise<SpotSession | undefined> {
    const sessions = await this.getActiveSessionsByCard(cardId);
    return sessions.sort((one, other) => other.checkedInAt - one.checkedInAt)[0];
  }

  async getActiveSessionsByCard(cardId: string): Promise<SpotSession[]> {
    this.cleanup();
    return this.store.getByCard(cardId).filter(isLive);
  }

  async getActiveSessionsByPlace(placeId: string): Promise<SpotSession[]> {
    this.cleanup();
    return this.store.getByPlace(placeId).filter(isLive);
  }

  async isSpotInUse(spotId: string): Promise<boolean> {
    this.cleanup();
    return this.store.getBySpot(spotId).some(isLive);
  }

  getStats(): ReturnType<SpotSessionStore['getStats']> {
    return this.store.getStats();
  }

  /** Removes expired check-ins, and answers how many. */
  cleanup(): number {
    const count = this.store.cleanup();
    if (count > 0) {
      this.persist();
      this.publish(Events.LOCATION_SPOT_EXPIRED, { data: { count } });
    }
    return count;
  }

  async cleanupExpiredSessions(): Promise<void> {
    this.cleanup();
  }

  // --- widgets that show a session

  acquireSession(sessionId: string): void {
    this.count(sessionId, 1);
  }

  releaseSession(sessionId: string): void {
    this.count(sessionId, -1);
  }

  isSessionInUse(sessionId: string): boolean {
    return (this.store.get(sessionId)?.useCount ?? 0) > 0;
  }

  updateWidgetContext(sessionId: string, context: Record<string, unknown>): void {
    const session = this.store.get(sessionId);
    if (!session) {
      throw new AppError({
        code: LOCATION.SPOT_SESSION_NOT_FOUND,
        message: `Session ${sessionId} not found`,
        details: { sessionId },
        source: Source.DEVICE,
      });
    }
    const merged = { ...session.metadata.widgetContext, ...context };
    const widgetContext = { ...merged, lastActivity: Date.now() };
    this.keep({ ...session, metadata: { ...session.metadata, widgetContext, inUse: merged.inUse } });
    this.publish(Events.LOCATION_SPOT_VALIDATED, { sessionId, data: { context: widgetContext } });
  }

  // --- shifts

  /** Somebody who is on shift already stays on that one. */
  clockIn(cardId: string, spot: SpotData, ttl?: number, cardMasterId?: string): SpotSession {
    const running = this.getShiftSession(cardId);
    if (running) return running;
    const session = buildSession(spot, {
      cardId,
      spotId: spot.resourceId ?? `shift_${cardId}`,
      ttl: ttl ?? spot.ttl ?? SpotSessionManager.SHIFT_TTL_MINUTES,
      fulfillments: [],
      sessionType: SessionType.SHIFT,
      method: CheckinMethodType.MANUAL,
      cardMasterIds: cardMasterId ? [cardMasterId] : [],
    });
    this.keep(session);
    const { sessionId, checkedInAt: createdAt, expiresAt, placeId } = session;
    const { name, type, position, radius } = session.metadata;
    const shift = { sessionId, cardId, createdAt, expiresAt, placeId, name, type, position, ttl: session.ttl, radius };
    this.publish(Events.CARD_CLOCK_IN, shift);
    return session;
  }

  /** Answers the ended shift, or null when the card had none. */
  clockOut(cardId: string): SpotSession | null {
    const shift = this.getShiftSession(cardId);
    if (shift) this.endShift(shift);
    else log.warn('clockOut: No shift session found', { cardId });
    return shift;
  }

  /** The card's shift with its duration so far. An expired one ends here, unless a widget still shows it. */
  getShiftSession(cardId: string): SpotSession | null {
    const session = this.store.getByCard(cardId).find(({ sessionType }) => sessionType === SessionType.SHIFT);
    if (!session) return null;
    const shift = withDuration(session);
    if (!isExpired(shift) || shift.useCount > 0) return shift;
    this.endShift(shift);
    return null;
  }

  isOnShift(cardId: string): boolean {
    return this.getShiftSession(cardId) !== null;
  }

  // --- what ends by itself

  private endOverdue(): void {
    this.cleanup();
    for (const cardId of this.store.getCardsOnShift()) this.getShiftSession(cardId);
    this.awaitNextEnd();
  }

  private awaitNextEnd(): void {
    clearTimeout(this.nextEnd);
    const end = this.isDisposed ? undefined : this.store.getNextEnd();
    if (end === undefined) return;
    // A millisecond later, since it still stands at its very end.
    const wait = Math.min(Math.max(0, end - Date.now()) + 1, LONGEST_WAIT_MS);
    this.nextEnd = setTimeout(() => this.endOverdue(), wait);
  }

  /**
   * Nobody follows the phone: positions that others ask for tell well enough that a person has left. Whom none
   * has shown near the place stays, since the place may be noted down where it is not.
   */
  private async followPosition(position: Position): Promise<void> {
    const { accuracy = Number.POSITIVE_INFINITY, timestamp = 0 } = position;
    if (accuracy > DEFAULT_LOCATION_CONFIG.goodAccuracyThreshold) return;
    for (const { sessionId, checkedInAt, spot } of this.store.getActiveSessions()) {
      const place = timestamp >= checkedInAt ? await this.validator.getSpotCoordinates(spot) : null;
      const session = this.store.get(sessionId);
      if (!place || !session) continue;
      const isNear = calculateDistance(position, place) < BASE_SETTINGS.App.location.walkingDistance;
      if (isNear && !session.wasSeenNear) this.keep({ ...session, wasSeenNear: true });
      if (!isNear && session.wasSeenNear) this.checkOut(sessionId, false);
    }
  }

  // --- inside

  /** Answers a warning for each session at the same spot, which the new one prolongs. */
  private leaveEarlierSpots(cardId: string, spotId: string): SpotIssue[] {
    const earlier = this.store.getByCard(cardId).filter(isLive);
    for (const { sessionId } of earlier) this.checkOut(sessionId, false);
    const message = 'Checked out previous session and created fresh check-in (TTL extended)';
    return earlier
      .filter((session) => session.spotId === spotId)
      .map(() => ({ code: SpotValidationWarningCode.SESSION_REFRESHED, message }));
  }

  private endShift(shift: SpotSession): void {
    this.drop(shift);
    const { cardId, sessionId, duration, placeId, checkedInAt: createdAt, expiresAt, metadata } = shift;
    const { name, type } = metadata;
    this.publish(Events.CARD_CLOCK_OUT, { cardId, sessionId, duration, placeId, name, type, createdAt, expiresAt });
  }

  private count(sessionId: string, change: 1 | -1): void {
    const session = this.store.get(sessionId);
    if (!session) return;
    const useCount = Math.max(0, session.useCount + change);
    this.keep({ ...session, useCount, spot: { ...session.spot, inUse: useCount > 0 } });
  }

  private keep(session: SpotSession): void {
    this.store.update(session);
    this.persist();
  }

  private drop({ sessionId }: SpotSession): void {
    this.store.remove(sessionId);
    this.persist();
  }

  private persist(): void {
    if (this.isDisposed) return;
    this.store.persist(this.keyValueStore);
    this.awaitNextEnd();
  }

  private publish(event: string, data: Record<string, unknown>): void {
    globalEventEmitter.emit(event, data, EMITTER);
  }
}

declare module '@/core/services' {
  interface PartyServices {
    spotSessionManager: SpotSessionManager;
  }
}
