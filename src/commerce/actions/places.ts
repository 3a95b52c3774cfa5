/** Where a bag is filled, and where it is handed over. */
import { type CommandData, listIn, memberIn, numberIn, recordIn, textIn } from '@/actions/command/data';
import { logger } from '@/core/log/logger';
import type { BagCommandServices } from './services';

const log = logger('BagActionCommand');

/** Metres, and minutes. */
const AT_THE_TABLE = { radius: 100, ttl: 5 } as const;
/** The code at the table says enough: nobody is sent away for a poor position. */
const LENIENT = { maxDistance: 1000, minAccuracy: 1000, requireValidation: false, allowFallback: true };

/** The person orders where a code or a tag says, so they are there. Nothing waits for it, and it never fails. */
export async function checkInWhereFilled(
  cardId: string,
  through: CommandData | undefined,
  { spotSessionManager }: Pick<BagCommandServices, 'spotSessionManager'>,
): Promise<void> {
  const location = recordIn(through, 'location');
  if (!location) return;
  const placeId = textIn(location, 'placeId');
  if (!placeId) return log.info('location check-in skipped: missing placeId');
  const type = textIn(location, 'type');
  const name = textIn(location, 'name');
  const spot = {
    type: type ?? 'custom',
    placeId,
    position: listIn(location, 'position') ?? [],
    // One without a name is taken, one with an empty name refused.
    ...(name && { name }),
    ttl: AT_THE_TABLE.ttl,
    radius: numberIn(location, 'radius') ?? AT_THE_TABLE.radius,
    resourceId: memberIn(location, 'resourceId') ?? placeId,
  };
  try {
    // A new check-in would end the one at the table, and the bag would lose the table.
    if ((await spotSessionManager.getActiveSession(cardId))?.placeId === placeId) return;
    const options = { cardId, fulfillments: type ? [type] : [], gpsValidation: LENIENT };
    const { success, errors } = await spotSessionManager.checkIn(spot, options);
    if (!success) throw new Error(errors[0]?.message ?? 'refused');
  } catch (cause) {
    log.warn('location check-in failed during bag operation', { cardId, placeId }, cause);
  }
}

/** True as well for somebody who is checked in nowhere. */
export async function isWhereCheckedIn(
  cardId: string,
  fulfillment: CommandData,
  { spotSessionManager }: Pick<BagCommandServices, 'spotSessionManager'>,
): Promise<boolean> {
  const session = await spotSessionManager.getActiveSession(cardId);
  if (!session) return true;
  const isOffered = session.fulfillments.some((type) => type === textIn(fulfillment, 'type'));
  return isOffered && session.placeId === textIn(fulfillment, 'destination.placeId');
}
