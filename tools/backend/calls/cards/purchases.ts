/**
 * Cards that are paid for: memberships and their renewals, better cards, gift cards, and cards that
 * a brand has sent for a price. An order is paid once, however often it arrives.
 */
import type { PlainObject } from '@/core/util/objects';
import type { Peer } from '../../call';
import { ApiFailure } from '../../http/failure';
import { cents } from '../../money';
import { partOf, type Row } from '../../records';
import { DAY } from '../../world/ids';
import { currencyOf } from '../../world/programmes/paid';
import type { Trade } from '../commerce/orderDesk';
import { issueCard } from './issue';
import { isOrder, type Order, readOrder } from './order';
import { flowOf, flowPast } from './ownCards';
import { programme } from './qualification';

const lasting = (from: number, { tenure }: PlainObject): PlainObject => {
  const days = Number(/^P(\d+)D$/.exec(String(tenure))?.[1]);
  return days ? { endTime: new Date(from + days * DAY).toISOString() } : {};
};

/** The card behind a finished step, and of use unless its holder has yet to register. */
function moveOn(peer: Peer, card: Row, step: string, more: PlainObject = {}): Row {
  const flow = flowPast(step, flowOf(card));
  const state = flow.steps[flow.at] === 'register' ? 'pending' : 'active';
  return peer.records.put({ id: card.id, _model: 'card', flow, state, ...more }, String(card.personId));
}

function newCard(peer: Peer, { personId, masterId }: Order, pricing: PlainObject, more: PlainObject): Row {
  const master = programme(peer, masterId);
  const { enabled } = partOf(master, 'storedValue');
  const storedValue = { balance: pricing.unitPrice, currency: currencyOf(pricing) };
  return issueCard(peer, personId, master, {
    ...lasting(Date.now(), pricing),
    ...(enabled === true && { storedValue, imageIndex: pricing.imageIndex }),
    ...more,
  });
}

/** What a card with money on it holds once somebody has paid for it. */
function loaded(peer: Peer, { masterId, storedValue }: Row, pricing: PlainObject): PlainObject {
  if (partOf(programme(peer, String(masterId)), 'storedValue').enabled !== true) return {};
  const { balance = 0 } = partOf({ storedValue }, 'storedValue');
  const sum = cents(Number(balance) + Number(pricing.unitPrice)) / 100;
  return { storedValue: { balance: sum, currency: currencyOf(pricing) } };
}

function fulfilLine(peer: Peer, order: Order, { pricing, quantity }: Order['lines'][number]): Row[] {
  const paid = new Date().toISOString();
  const target = order.cardId ? peer.records.find('card', order.cardId)?.row : undefined;
  if (!target)
    return Array.from({ length: quantity }, () =>
      moveOn(peer, newCard(peer, order, pricing, { when: { paid } }), 'payment'),
    );
  const when = { ...partOf(target, 'when'), paid };
  if (target.masterId === order.masterId)
    return [
      moveOn(peer, target, 'payment', {
        when,
        ...loaded(peer, target, pricing),
        ...lasting(Math.max(Date.parse(String(target.endTime)) || 0, Date.now()), pricing),
      }),
    ];
  // The member is known already; the better card takes the place of the old one.
  const { id, _model, displayName, formData } = target;
  const better = moveOn(peer, newCard(peer, order, pricing, { when, displayName, formData }), 'register');
  return [better, peer.records.put({ id, _model, state: 'terminated', endTime: paid }, order.personId)];
}

/** The cards that the order has changed or made. */
export const cardTrade: Trade = {
  read: (call, peer) => ({ ...readOrder(call, peer) }),
  isSame: (order, other) =>
    order.cardId === other.cardId &&
    order.masterId === other.masterId &&
    // Of cards with money on them people buy several.
    (order.cardId !== undefined || order.isMembership === true),
  fulfil(peer, order) {
    if (!isOrder(order)) throw new ApiFailure(500, 'request_server_error', 'The order is lost');
    return order.lines.flatMap((line) => fulfilLine(peer, order, line));
  },
};
