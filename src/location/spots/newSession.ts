/** How a check-in or a shift is written down. */
import { onOneLine, truncate } from '@/core/util/text';
import {
  type CheckinMethodType,
  SessionStatus,
  SessionType,
  type Spot,
  type SpotData,
  type SpotPosition,
  type SpotSession,
} from './types';

const MINUTE_MS = 60_000;

/**
 * Anybody can print a code for a spot, and a bag shows its words as the app's own: they have room for the name of a place,
 * for "Selbstbedienungskasse 12" or an id, and for little else.
 */
const LONGEST = { name: 40, position: 24 } as const;
/** Such as building, level, row and seat. */
const MOST_POSITIONS = 4;
/**
 * In minutes, two weeks: as long as people stay at a hotel or a festival. A code at a table can't keep them there for ever,
 * where somebody else would get what they order.
 */
const LONGEST_STAY = 20_160;

const brief = (text: string, length: number = LONGEST.position): string => truncate(onOneLine(text), length);

/** By which a shop finds the table: half of one is none. Nobody says much in so many signs without a blank. */
const ID = /^[\w-]{1,36}$/;

const briefly = ({ key, label, value }: SpotPosition): SpotPosition => ({
  key: brief(key),
  ...(typeof label === 'string' && { label: brief(label) }),
  value: typeof value === 'string' && !ID.test(value) ? brief(value) : value,
});

type SessionPlan = Pick<SpotSession, 'cardId' | 'spotId' | 'ttl' | 'fulfillments' | 'sessionType'> & {
  method: CheckinMethodType;
  cardMasterIds?: string[];
};

/** Not kept anywhere yet. */
export function buildSession(spotData: SpotData, { method, cardMasterIds = [], ...plan }: SessionPlan): SpotSession {
  const { placeId, type = 'store', name = '', position = [], radius = 0, coordinates } = spotData;
  const { cardId, spotId, fulfillments, sessionType } = plan;
  const ttl = Math.min(plan.ttl, LONGEST_STAY);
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
  const described = {
    name: brief(name, LONGEST.name),
    type,
    position: position.slice(0, MOST_POSITIONS).map(briefly),
    radius,
  };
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
