/** Checks the person in at a place, as codes, tags and widgets describe it, and out again. */
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import type { PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { Place } from '@/data/records/places/place';
import { SpotErrorCode } from '@/location/spots/types';
import type { CommandRun } from '../../command/baseCommand';
import { resolvePlaceOnly } from '../../command/commandContext';
import type { Question } from '../../command/consent';
import {
  type CommandData,
  flagIn,
  listIn,
  memberIn,
  namesIn,
  numberIn,
  recordIn,
  recordsIn,
  textIn,
} from '../../command/data';
import { done, failed } from '../../command/results';
import { detachPlace } from '../../detach';
import type { CommandResult } from '../../types';
import { LocationAction } from '../../vocabulary';
import type { LocationCommandServices } from './services';

const EMITTER = 'LocationActionCommand';
const OWN_FAILURE = { category: 'business', retryable: true } as const;
const DEFAULTS = { type: 'custom', ttl: 60, radius: 100 } as const;

const explain = (code: string, message: string, data: PlainObject): CommandResult =>
  failed(code, message, data, OWN_FAILURE);

/** A list of labelled values locates the spot inside its place; two numbers are coordinates, longitude first. */
function readPosition(source: CommandData): PlainObject {
  const position = listIn(source, 'position') ?? [];
  const isLabelled = position.length > 0 && recordsIn(source, 'position').length === position.length;
  const [lng, lat] = position.length === 2 ? [numberIn(source, 'position.0'), numberIn(source, 'position.1')] : [];
  const stated = lng !== undefined && lat !== undefined ? { lng, lat } : undefined;
  const point = recordIn(source, 'coordinates') ?? listIn(source, 'coordinates') ?? stated;
  return { ...(isLabelled && { position }), ...(point !== undefined && { coordinates: point }) };
}

function buildSpot(source: CommandData, placeId: string, place: Place): PlainObject {
  const name = textIn(source, 'name')?.trim() || place.name;
  return {
    type: memberIn(source, 'type') ?? DEFAULTS.type,
    placeId,
    ttl: numberIn(source, 'ttl') ?? DEFAULTS.ttl,
    radius: numberIn(source, 'radius') ?? DEFAULTS.radius,
    resourceId: memberIn(source, 'resourceId') ?? placeId,
    ...readPosition(source),
    ...(name && { name }),
  };
}

type CheckInServices = Pick<LocationCommandServices, 'eventEmitter'> & {
  readonly placeRepository: Pick<LocationCommandServices['placeRepository'], 'findById'>;
  readonly spotSessionManager: Pick<LocationCommandServices['spotSessionManager'], 'checkIn'>;
};

export async function checkInAtSpot(
  data: CommandData,
  { context }: CommandRun,
  card: Card | undefined,
  { eventEmitter, placeRepository, spotSessionManager }: CheckInServices,
): Promise<CommandResult> {
  const action = LocationAction.CHECKIN;
  const source = recordIn(data, 'spot') ?? data;
  const placeId = textIn(source, 'placeId') || textIn(data, 'placeId');
  if (!placeId) return explain('MISSING_PLACE_ID', 'Place ID is required for check-in', { action });
  const place = await placeRepository.findById(placeId);
  if (!place) return explain('INVALID_PLACE', 'Invalid place ID', { action, placeId });

  const cardId = card?.id;
  let spot = buildSpot(source, placeId, place);
  if (cardId) {
    const fulfillments = namesIn(data, 'fulfillments');
    const admittedMasterIds = namesIn(data, 'cardMasterIds');
    const own = context.cardMaster?.id ?? card.masterId;
    const cardMasterIds = admittedMasterIds.length > 0 ? admittedMasterIds : [own];
    const options = { cardId, fulfillments, admittedMasterIds, sessionOptions: { cardMasterIds } };
    const { success, spot: kept, errors } = await spotSessionManager.checkIn(spot, options);
    // The person would stand at the counter and hear from the next action that they have not checked in.
    if (!success) {
      const isElsewhere = errors[0]?.code === SpotErrorCode.CARD_NOT_ALLOWED;
      const code = isElsewhere ? SpotErrorCode.CARD_NOT_ALLOWED : 'CHECKIN_ERROR';
      return explain(code, `Check-in failed: ${errors[0]?.message ?? 'refused'}`, { action });
    }
    spot = { ...(kept ?? spot) };
  }
  if (!flagIn(data, 'options.noEvent')) {
    const through = recordIn(data, 'through');
    eventEmitter.emit(Events.WIDGET_CHECKIN, { ...through, cardId: cardId ?? '', spot }, EMITTER);
  }
  return { ...done({ action, spot, place: detachPlace(place), checkedIn: true }), value: spot };
}

/** Names the place as the phone has it, and not as whoever has checked them in there has called it. */
export async function askToLeave(
  data: CommandData,
  card: Card | undefined,
  { placeRepository, spotSessionManager }: LocationCommandServices,
): Promise<Question> {
  const placeId = textIn(data, 'placeId') ?? (card && (await spotSessionManager.getActiveSession(card.id))?.placeId);
  const place = await resolvePlaceOnly(placeId, { placeRepository });
  return { title: translate('spot.checkOutPrompt', { spotName: place?.name || translate('spot.thisPlace') }) };
}

export async function checkOutOfSpots(
  data: CommandData,
  card: Card | undefined,
  { spotSessionManager }: LocationCommandServices,
): Promise<CommandResult> {
  const action = LocationAction.REMOVESPOT;
  const placeId = textIn(data, 'placeId');
  const manual = flagIn(data, 'manual') ?? true;
  const cardId = card?.id;
  if (!cardId) return explain('MISSING_CARD_ID', 'Card ID required for checkout', { action });
  const sessions = await spotSessionManager.getActiveSessionsByCard(cardId);
  if (sessions.length === 0) return explain('NO_ACTIVE_SPOT', 'No active spots to check out from', { action });
  const left = sessions.filter((session) => !placeId || session.placeId === placeId);
  if (left.length === 0) return explain('PLACE_NOT_FOUND', `No spot found for place ${placeId}`, { action });
  const ended = left.filter(({ sessionId }) => spotSessionManager.checkOut(sessionId, manual).success);
  if (ended.length === 0) return explain('CHECKOUT_ERROR', 'Failed to check out', { action });
  const checkout = { cardId, placeId, cardMasterIds: namesIn(data, 'cardMasterIds'), manual, timestamp: Date.now() };
  return done({ action, checkout, checkedOut: true });
}
