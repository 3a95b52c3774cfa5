/** What an order for cards asks for, in the programme's own terms. */
import { isObject, type PlainObject } from '@/core/util/objects';
import type { Call, Peer } from '../../call';
import { ApiFailure } from '../../http/failure';
import { partOf, type Row } from '../../records';
import { DAY } from '../../world/ids';
import { requireFreshMoney } from '../commerce/topUps';
import { flowOf, ownCard } from './ownCards';
import { programme, requireRoom } from './qualification';
import { applicant } from './registration';

export interface Order {
  id: string;
  personId: string;
  masterId: string;
  lines: { pricing: PlainObject; quantity: number }[];
  /** One for each person. */
  isMembership: boolean;
  /** The card that is renewed, changed for a better one or paid for; new cards without it. */
  cardId?: string;
}

export const isOrder = (value: unknown): value is Order => isObject(value) && Array.isArray(value.lines);

const CENT = 0.005;

const objectsOf = (value: unknown): PlainObject[] => (Array.isArray(value) ? value.filter(isObject) : []);

function priceOf(pricing: PlainObject): number {
  const { value, startAt, endAt } = partOf(pricing, 'salePrice');
  const isOn = !(Date.parse(String(startAt)) > Date.now()) && !(Date.parse(String(endAt)) < Date.now());
  return Number(value !== undefined && isOn ? value : pricing.unitPrice);
}

/** A device may know an older price; nobody pays another one than was shown. */
function readLines(order: PlainObject, master: Row): Order['lines'] {
  const pricings = objectsOf(partOf(master, 'commerce').pricings);
  const lines = objectsOf(order.items).map((item) => {
    const pricing = pricings.find(({ sku }) => sku === item.sku);
    const quantity = Number(item.quantity ?? 1);
    if (!pricing || !(quantity > 0) || Number(item.unitPrice) !== priceOf(pricing))
      throw new ApiFailure(409, 'item_not_found', 'Not sold at this price', { sku: item.sku });
    return { pricing, quantity };
  });
  const total = lines.reduce((sum, { pricing, quantity }) => sum + priceOf(pricing) * quantity, 0);
  if (lines.length === 0 || !(Math.abs(total - Number(order.totalPrice)) < CENT))
    throw new ApiFailure(422, 'request_validation_error', 'The total is not that of the items');
  return lines;
}

/** Days from a moment, by a text such as "P-30D". */
const moved = (at: unknown, by: unknown): number =>
  Date.parse(String(at)) + Number(/^P(-?\d+)D$/.exec(String(by))?.[1]) * DAY;

/** Paid for once: a second phone may not have heard yet that the first one has seen to it. */
function isDue(card: Row, renew: unknown): boolean {
  const { steps, at } = flowOf(card);
  if (steps[Math.max(0, at)] === 'payment') return true;
  if (!isObject(renew) || !card.endTime) return false;
  return moved(card.endTime, renew.before) <= Date.now() && moved(card.endTime, renew.after) >= Date.now();
}

function requireTarget(call: Call, peer: Peer, cardId: string, master: Row): void {
  const card = ownCard(call, peer, cardId);
  const { upgrade, renew } = partOf(partOf(master, 'policies'), 'qualifiers');
  const isOpen = card.masterId === master.id ? isDue(card, renew) : card.state !== 'terminated';
  if (!isOpen) throw new ApiFailure(409, 'card_not_qualify', 'It is paid already');
  const from = isObject(upgrade) && Array.isArray(upgrade.fromMasters) ? upgrade.fromMasters : [];
  if (card.deletedAt || ![master.id, ...from].includes(card.masterId)) throw new ApiFailure(409, 'card_not_qualify');
}

export function readOrder(call: Call, peer: Peer): Order {
  const personId = applicant(call);
  const master = programme(peer, call.requiredText('masterId'));
  if (partOf(master, 'storedValue').enabled === true) requireFreshMoney(call);
  const order = call.record('order');
  const lines = readLines(order, master);
  const isMembership = partOf(master, 'features').pay2Join === true;
  const cardId = order.cardId ?? call.record('options').cardId;
  const read = { id: String(order.id), personId, masterId: master.id, lines, isMembership };
  if (typeof cardId === 'string') {
    requireTarget(call, peer, cardId, master);
    return { ...read, cardId };
  }
  requireRoom(peer, personId, master);
  const most = Number(partOf(master, 'policies').perOrder ?? 1);
  if (most > 0 && lines.reduce((sum, { quantity }) => sum + quantity, 0) > most)
    throw new ApiFailure(409, 'card_maximum_limit');
  return read;
}
