/** The sessions on this device, found by card, place and spot without a look at all of them. */

import { logger } from '@/core/log/logger';
import { isOver } from '@/core/time/period';
import type { KeyValueStore } from '@/platform/keyValue/types';
import { SessionStatus, SessionType, type SpotSession } from './types';

export const SPOT_SESSION_CACHE_KEY = 'spot-sessions-v2';
const VERSION = 2;

const log = logger('SpotSessionStore');

/** 0 never ends. */
export const isExpired = ({ expiresAt }: SpotSession): boolean => expiresAt > 0 && isOver(expiresAt);

const isShift = ({ sessionType }: SpotSession): boolean => sessionType === SessionType.SHIFT;

/** A shift is never live: it has an end of its own, and the limits are not for it. */
export const isLive = (session: SpotSession): boolean =>
  session.status === SessionStatus.ACTIVE && !isShift(session) && !isExpired(session);

/** Widgets end with their process: a shift that stayed held by one of an earlier process would never end. */
const release = (session: SpotSession): SpotSession => ({
  ...session,
  useCount: 0,
  spot: { ...session.spot, inUse: false },
});

const INDEXED = ['cardId', 'placeId', 'spotId'] as const;
type Indexed = (typeof INDEXED)[number];

export class SpotSessionStore {
  static readonly MAX_SESSIONS_PER_USER = 10;
  static readonly MAX_SESSIONS_PER_SPOT = 5;

  private readonly sessions = new Map<string, SpotSession>();
  /** For each field, the ids of the sessions by its value, in the order of their arrival. */
  private readonly indexes: Readonly<Record<Indexed, Map<string, Set<string>>>> = {
    cardId: new Map(),
    placeId: new Map(),
    spotId: new Map(),
  };

  static load(keyValueStore: KeyValueStore): SpotSessionStore {
    const store = new SpotSessionStore();
    try {
      const text = keyValueStore.getString(SPOT_SESSION_CACHE_KEY);
      const { version, sessions }: { version?: unknown; sessions?: SpotSession[] } = text ? JSON.parse(text) : {};
      if (version === VERSION) for (const session of sessions ?? []) store.add(release(session));
      return store;
    } catch (cause) {
      log.warn('Failed to load SpotSessionStore', {}, cause);
      return new SpotSessionStore();
    }
  }

  persist(keyValueStore: KeyValueStore): void {
    const stored = { sessions: [...this.sessions.values()], version: VERSION, lastUpdated: Date.now() };
    keyValueStore.set(SPOT_SESSION_CACHE_KEY, JSON.stringify(stored));
  }

  get(sessionId: string): SpotSession | undefined {
    return this.sessions.get(sessionId);
  }

  getByCard(cardId: string): SpotSession[] {
    return this.find('cardId', cardId);
  }

  getByPlace(placeId: string): SpotSession[] {
    return this.find('placeId', placeId);
  }

  getBySpot(spotId: string): SpotSession[] {
    return this.find('spotId', spotId);
  }

  getActiveSessions(): SpotSession[] {
    return [...this.sessions.values()].filter(isLive);
  }

  getCardsOnShift(): string[] {
    return [...this.sessions.values()].filter(isShift).map(({ cardId }) => cardId);
  }

  /** When the next session is over. A shift that a widget shows ends after it has let go. */
  getNextEnd(): number | undefined {
    const ends = [...this.sessions.values()]
      .filter((session) => session.expiresAt > 0 && !(isShift(session) && session.useCount > 0))
      .map(({ expiresAt }) => expiresAt);
    return ends.length > 0 ? Math.min(...ends) : undefined;
  }

  add(session: SpotSession): void {
    const { sessionId } = session;
    this.sessions.set(sessionId, session);
    for (const field of INDEXED) {
      const index = this.indexes[field];
      index.set(session[field], (index.get(session[field]) ?? new Set()).add(sessionId));
    }
  }

  /** A session whose card, place and spot are the same keeps its rank. */
  update(session: SpotSession): void {
    const known = this.sessions.get(session.sessionId);
    if (known && INDEXED.some((field) => known[field] !== session[field])) this.remove(session.sessionId);
    this.add(session);
  }

  remove(sessionId: string): void {
    const session = this.sessions.get(sessionId);
    if (!session) return;
    this.sessions.delete(sessionId);
    for (const field of INDEXED) {
      const index = this.indexes[field];
      const ids = index.get(session[field]);
      ids?.delete(sessionId);
      if (ids?.size === 0) index.delete(session[field]);
    }
  }

  /**
   * The card's own sessions take no room at the spot: its next check-in replaces them. Spots
   * without an id have nothing in common, so they share no room either.
   */
  canAddSession(cardId: string, spotId: string): { allowed: boolean; reason?: string } {
    const { MAX_SESSIONS_PER_USER, MAX_SESSIONS_PER_SPOT } = SpotSessionStore;
    if (this.getByCard(cardId).filter(isLive).length >= MAX_SESSIONS_PER_USER) {
      return { allowed: false, reason: `Maximum active sessions (${MAX_SESSIONS_PER_USER}) exceeded for user` };
    }
    const others = spotId
      ? this.getBySpot(spotId).filter((session) => isLive(session) && session.cardId !== cardId)
      : [];
    if (others.length < MAX_SESSIONS_PER_SPOT) return { allowed: true };
    return { allowed: false, reason: `Spot capacity of ${MAX_SESSIONS_PER_SPOT} sessions exceeded` };
  }

  /** Removes expired check-ins, and answers how many. */
  cleanup(): number {
    const expired = [...this.sessions.values()].filter((session) => !isShift(session) && isExpired(session));
    for (const { sessionId } of expired) this.remove(sessionId);
    return expired.length;
  }

  getStats() {
    return {
      totalSessions: this.sessions.size,
      activeSessions: this.getActiveSessions().length,
      uniqueCards: this.indexes.cardId.size,
      uniquePlaces: this.indexes.placeId.size,
      uniqueSpots: this.indexes.spotId.size,
    };
  }

  clear(): void {
    this.sessions.clear();
    for (const field of INDEXED) this.indexes[field].clear();
  }

  private find(field: Indexed, value: string): SpotSession[] {
    return [...(this.indexes[field].get(value) ?? [])].flatMap((sessionId) => this.sessions.get(sessionId) ?? []);
  }
}
