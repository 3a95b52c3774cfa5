/**
 * "engage.checkin": the person is at the door, with a ticket or as a guest. One ticket is redeemed at
 * once when the code or the tag at the door says so; otherwise the person chooses.
 */

import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getText, type PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { Offer } from '@/data/records/offers/offer';
import { CheckinMethodType } from '@/location/spots/types';
import { appState } from '@/platform/appState';
import type { CommandRun } from '../../command/baseCommand';
import { type CommandData, namesIn, textIn } from '../../command/data';
import { done, failed } from '../../command/results';
import type { CommandServices } from '../../command/services';
import { spotIn } from '../../command/spot';
import type { CommandResult } from '../../types';
import { tell } from '../../uiActions';
import { ActionObject, EngageAction } from '../../vocabulary';
import { type Arrivals, arriveAt } from './arrival';

export type Ticket = Pick<Offer, 'id' | 'cardId' | 'bookingId' | 'checkin'>;

interface QueuedEngagement extends PlainObject {
  /** The same engagement is queued once. */
  engageId: string;
}

export interface CheckInServices extends CommandServices {
  spotSessionManager: CommandServices['spotSessionManager'] & Arrivals;
  offerRepository: {
    /** Those that are valid now. */
    findActiveTickets(
      masterIds: readonly string[],
      cardId: string | undefined,
      cardMasterIds: readonly string[],
    ): Promise<readonly Ticket[]>;
  };
  offerService: { redeemOffer(id: string, personId: string, options: PlainObject): Promise<unknown> };
  engageService: {
    queueEngage(engagement: QueuedEngagement): void;
    isEngaging(): boolean;
    nextEngage(context: string | PlainObject, options: { includeCards: boolean }): Promise<unknown>;
  };
}

const EMITTER = 'EngageActionCommand';
const action = EngageAction.CHECKIN;
/** A queued engagement comes before all others. */
const FIRST = 1;
/** The ways in which a ticket may be redeemed without a word. */
const AT_ONCE: readonly string[] = ['nfc', 'qrcode'];

const log = logger(EMITTER);

function queueTickets(tickets: readonly Ticket[], cardId: string | undefined, { engageService }: CheckInServices) {
  const ids = tickets.map(({ id }) => id);
  const engageId = `checkin_${ids[0]}`;
  const now = new Date();
  engageService.queueEngage({
    id: engageId,
    engageId,
    object: ActionObject.OFFER,
    action: EngageAction.TICKET,
    priority: FIRST,
    createdAt: now,
    modifiedAt: now,
    cardId,
    data: { object: ActionObject.OFFER, ids, cardId },
  });
  return ids;
}

/** Nobody waits for the next engagement: it may be a long way until the person has answered it. */
function engage({ engageService }: CheckInServices): void {
  engageService
    .nextEngage('*', { includeCards: true })
    .catch((cause: unknown) => log.warn('No engagement after the check-in', {}, cause));
}

async function redeem(
  ticket: Ticket,
  data: CommandData,
  isAuthorized: boolean,
  services: CheckInServices,
): Promise<void> {
  const isTag = textIn(data, 'ticket.through') === 'nfc';
  const spot = spotIn(data);
  await services.offerService.redeemOffer(ticket.id, services.personService.getPerson()?.id ?? '', {
    channel: isTag ? 'nfc' : 'qr',
    authorizationData: {
      method: isTag ? 'nfc' : 'scan',
      action: 'authorize',
      data: {
        masterIds: namesIn(data, 'ticket.masterIds'),
        merchantIds: [],
        cardMasterIds: namesIn(data, 'cardMasterIds'),
      },
    },
    spot,
    isAuthorized,
  });
  const { cardId, bookingId, checkin } = ticket;
  if (!cardId || !spot) return;
  const resourceId = getText(checkin, 'resourceId');
  const place = resourceId ? { ...spot, resourceId } : spot;
  const context = bookingId ? { bookingId } : undefined;
  services.eventEmitter.emit(Events.WIDGET_CHECKIN, { cardId, mode: 'attendee', spot: place, context }, EMITTER);
}

const refuse = (reason: string): CommandResult => ({
  ...failed('CHECKIN_ERROR', `Checkin failed: ${reason}`, { action }),
  uiActions: [tell(translate('spot.cannotCheckIn'), translate('spot.checkInFailed'))],
});

/** Null where a link has led here, which is no door, and there is no ticket that the person could use. */
export async function checkIn(
  data: CommandData,
  { admit }: CommandRun,
  card: Card | undefined,
  services: CheckInServices,
): Promise<CommandResult | null> {
  const { cardRepository, eventEmitter, offerRepository, spotSessionManager } = services;
  const cardId = card?.id;
  const spot = spotIn(data);
  const through = textIn(data, 'ticket.through');
  const method = through === 'nfc' ? CheckinMethodType.NFC : CheckinMethodType.QR;
  // The code names the tickets that it lets in, so it counts without the server.
  const isAuthorized = await admit('scanned');
  const isAtDoor = isAuthorized || (await admit('brandHere'));
  const refusal = spot && card && isAtDoor ? await arriveAt(spot, card, method, spotSessionManager) : null;
  const answer = (mode: string, more: PlainObject = {}): CommandResult => {
    const placeId = textIn(data, 'placeId') ?? getText(spot, 'placeId');
    return done({ checkedIn: spot !== undefined && isAtDoor && !refusal, mode, cardId, placeId, ...more });
  };

  const offerMasterIds = namesIn(data, 'ticket.masterIds');
  const isForTickets = offerMasterIds.length > 0;
  const found = isForTickets
    ? await offerRepository.findActiveTickets(offerMasterIds, cardId, namesIn(data, 'cardMasterIds'))
    : [];
  // Without a card here, those of all cards are found.
  const tickets: Ticket[] = [];
  for (const each of found) {
    const holder = each.cardId === cardId ? card : await cardRepository.findById(each.cardId ?? '');
    if (await admit('ownBrand', holder)) tickets.push(each);
  }
  const [ticket] = tickets;
  if (!ticket) {
    if (!isAtDoor) return null;
    // Who has a ticket gets in all the same: without a network the phone may not know the place.
    if (refusal) return refuse(refusal);
    const mode = isForTickets ? 'guest' : undefined;
    eventEmitter.emit(Events.WIDGET_CHECKIN, { cardId, spot, ...(mode && { mode }) }, EMITTER);
    return answer(mode ?? 'plain');
  }

  if (isAtDoor && tickets.length === 1 && ticket.checkin?.startTime && AT_ONCE.includes(through ?? '')) {
    try {
      await redeem(ticket, data, isAuthorized, services);
      const ticketIds = queueTickets(tickets, cardId, services);
      // The answer comes first.
      setTimeout(() => engage(services), 0);
      return answer('ticket-auto', { ticketIds, through });
    } catch (cause) {
      log.warn('The ticket has to be redeemed by hand', { ticketId: ticket.id }, cause);
    }
  }
  const ticketIds = queueTickets(tickets, cardId, services);
  if (appState.current === 'active' && !services.engageService.isEngaging()) engage(services);
  return answer('ticket-carousel', { ticketCount: ticketIds.length, ticketIds, through });
}
