/** How a check-in or a shift is written down. */
import {
  type CheckinMethodType,
  SessionStatus,
  SessionType,
  type Spot,
  type SpotData,
  type SpotSession,
} from './types';

const MINUTE_MS = 60_000;

type SessionPlan = Pick<SpotSession, 'cardId' | 'spotId' | 'ttl' | 'fulfillments' | 'sessionType'> & {
  method: CheckinMethodType;
  cardMasterIds?: string[];
};

/** Not kept anywhere yet. */
export function buildSession(spotData: SpotData, { method, cardMasterIds = [], ...plan }: SessionPlan): SpotSession {
  const { placeId, type = 'store', name = '', position = [], radius = 0, coordinates } = spotData;
  const { cardId, spotId, ttl, fulfillments, sessionType } = plan;
  const now = Date.now();
  const suffix = Math.random().toString(36).slice(2, 8);
  const shared = {
    placeId,
    cardId,
    sessionId: `${sessionType === SessionType.SHIFT ? 'shift' : 'session'}_${now}_${suffix}`,
    status: SessionStatus.ACTIVE,
    ttl,
    expiresAt: now + ttl * MINUTE_MS,
    fulfillments,
    duration: 0,
  };
  const described = { name, type, position, radius };
  const spot: Spot = {
    ...shared,
    ...described,
    id: spotId,
    createdAt: now,
    inUse: false,
    ...(coordinates && { coordinates }),
    ...(cardMasterIds.length > 0 && { businessContext: { cardMasterIds } }),
  };
  const metadata = { checkInMethod: method, ...described };
  return { ...shared, spotId, checkedInAt: now, sessionType, useCount: 0, spot, metadata };
}

/** How long a shift lasts is told in copies only; the stored session does not tick. */
export function withDuration(session: SpotSession): SpotSession {
  const duration = Date.now() - session.checkedInAt;
  return { ...session, duration, spot: { ...session.spot, duration } };
}
