/**
 * Cards that are paid for: memberships and their renewals, better cards, gift cards, and cards that
 * a brand has sent for a price. An order is paid once, however often it arrives.
 */
import { generateId } from '@/core/util/ids';
import type { PlainObject } from '@/core/util/objects';
import type { Call, Handlers, Peer } from '../../call';
import { ApiFailure } from '../../http/failure';
import { partOf, type Row } from '../../records';
import { DAY } from '../../world/ids';
import { currencyOf } from '../../world/programmes/paid';
import { issueCard } from './issue';
import { isOrder, type Order, readOrder } from './order';
import { flowOf, flowPast } from './ownCards';
import { programme } from './qualification';

/** These ask the person in another app or on another page, and are committed afterwards. */
const REDIRECTING = new Set(['alipay', 'grabpay', 'linepay', 'tng', 'paynow']);

/** What became of an order, by the names that the app knows. */
const Status = { DONE: 'completed', OPEN: 'pending', CANCELLED: 'cancelled' } as const;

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
        ...lasting(Math.max(Date.parse(String(target.endTime)) || 0, Date.now()), pricing),
      }),
    ];
  // The member is known already; the better card takes the place of the old one.
  const { id, _model, displayName, formData } = target;
  const better = moveOn(peer, newCard(peer, order, pricing, { when, displayName, formData }), 'register');
  return [better, peer.records.put({ id, _model, state: 'terminated', endTime: paid }, order.personId)];
}

/** All or nothing: a balance that is too small leaves the others as they are. */
function charge(peer: Peer, { personId, charges }: Order): Row[] {
  const charged = charges.map(({ cardId, amount }) => {
    const storedValue = partOf(peer.records.find('card', cardId)?.row ?? {}, 'storedValue');
    const balance = Number(storedValue.balance) - amount;
    if (!(balance >= 0 && amount > 0)) throw new ApiFailure(402, 'payment_insufficient_balance');
    return { id: cardId, _model: 'card', storedValue: { ...storedValue, balance } };
  });
  return charged.map((row) => peer.records.put(row, personId));
}

const purchases = (peer: Peer, personId: string): Row[] => peer.records.live('purchase', personId);

/** With each card's step, for which the app has no field. */
function answer(peer: Peer, { intentId, id, status, cardIds }: Row): object {
  const cards = (Array.isArray(cardIds) ? cardIds : []).flatMap((cardId) => {
    const row = peer.records.find('card', String(cardId))?.row;
    const { steps, at } = flowOf(row ?? {});
    return row ? [{ ...row, step: steps[at] ?? 'done' }] : [];
  });
  return { orderId: id, payment: { intent: { id: intentId, status } }, sync: cards };
}

/** The ids of the cards that the order has changed, the bought ones first. */
function fulfil(peer: Peer, order: unknown): string[] {
  if (!isOrder(order)) throw new ApiFailure(500, 'request_server_error', 'The order is lost');
  const charged = charge(peer, order);
  return [...order.lines.flatMap((line) => fulfilLine(peer, order, line)), ...charged].map(({ id }) => id);
}

function pay(call: Call, peer: Peer): object {
  const { personId } = call.requirePerson();
  const known = purchases(peer, personId).find(({ id }) => id === call.record('order').id);
  if (known) return answer(peer, known);
  const order = readOrder(call, peer);
  const isOpen = call.records('payments').some(({ method }) => REDIRECTING.has(String(method)));
  const outcome = isOpen ? { status: Status.OPEN } : { status: Status.DONE, cardIds: fulfil(peer, order) };
  const purchase = { id: order.id, _model: 'purchase', intentId: generateId(), order, ...outcome };
  return answer(peer, peer.records.put(purchase, personId));
}

function purchaseOf(call: Call, peer: Peer): Row {
  const { id } = partOf(call.record('payment'), 'intent');
  const purchase = purchases(peer, call.requirePerson().personId).find(({ intentId }) => intentId === id);
  if (!purchase) throw new ApiFailure(404, 'order_not_found');
  return purchase;
}

export const purchaseCalls: Handlers = {
  'Cards.orderPay': pay,

  'Cards.orderCommit': (call, peer) => {
    const purchase = purchaseOf(call, peer);
    if (purchase.status === Status.CANCELLED) throw new ApiFailure(409, 'payment_canceled');
    if (purchase.status === Status.DONE) return answer(peer, purchase);
    const outcome = { status: Status.DONE, cardIds: fulfil(peer, purchase.order) };
    return answer(peer, peer.records.put({ id: purchase.id, _model: 'purchase', ...outcome }, null));
  },

  'Cards.orderCancel': (call, peer) => {
    const purchase = purchaseOf(call, peer);
    if (purchase.status === Status.DONE) throw new ApiFailure(409, 'payment_invalid_state', 'The order is paid');
    peer.records.put({ id: purchase.id, _model: 'purchase', status: Status.CANCELLED }, call.requirePerson().personId);
    return {};
  },

  'Card.orderStatus': (call, peer) => {
    const purchase = purchases(peer, call.requirePerson().personId).find(({ id }) => id === call.text('id'));
    if (!purchase) throw new ApiFailure(404, 'order_not_found');
    return answer(peer, purchase);
  },
};
