/**
 * Where orders arrive, for cards and for goods. There is one for each id that the phone gives, however often
 * and under whatever key it comes. What is open for half an hour has ended; an order that was cancelled
 * before it arrived stays cancelled.
 */
import { generateId } from '@/core/util/ids';
import { getText, objectsIn, type PlainObject } from '@/core/util/objects';
import type { Call, Handlers, Peer } from '../../call';
import { ApiFailure } from '../../http/failure';
import { partOf, type Row } from '../../records';
import { flowOf, ownCard } from '../cards/ownCards';
import { cardTrade } from '../cards/purchases';
import { goodsTrade } from './goods';

/** One kind of order. */
export interface Trade {
  /** Refuses what can't be ordered; answers what is to be remembered of it. */
  read(call: Call, peer: Peer): PlainObject;
  /** Hands it over: the rows that have changed, the most important first. */
  fulfil(peer: Peer, order: PlainObject, sale: Sale): Row[];
}

export interface Sale {
  readonly id: string;
  readonly personId: string;
  /** The phone has nothing to do with the money; it sees to the offers itself where nothing is paid. */
  readonly isPaid: boolean;
}

interface Part {
  cardId: string;
  amount: number;
}

const TRADES: Readonly<Record<string, Trade>> = { card: cardTrade, product: goodsTrade };

/** These ask the person in another app or on another page, and are committed afterwards. */
const REDIRECTING = new Set(['alipay', 'grabpay', 'linepay', 'tng', 'paynow']);

/** What became of an order, by the names that the app knows. */
const Status = { DONE: 'completed', OPEN: 'pending', CANCELLED: 'cancelled' } as const;
const PAYABLE_MS = 30 * 60_000;

const purchases = (peer: Peer, personId: string): Row[] => peer.records.live('purchase', personId);
const partsOf = ({ parts }: PlainObject): Part[] =>
  objectsIn(parts).map(({ cardId, amount }) => ({ cardId: String(cardId), amount: Number(amount) }));

function tradeOf(type: unknown): Trade {
  const trade = Object.hasOwn(TRADES, String(type)) ? TRADES[String(type)] : undefined;
  if (!trade) throw new ApiFailure(422, 'order_invalid', `Nobody trades in "${type}"`);
  return trade;
}

/** All or nothing: a balance that is too small leaves the others as they are. */
function move(peer: Peer, parts: readonly Part[], personId: string, sign: 1 | -1): Row[] {
  const changed = parts.map(({ cardId, amount }) => {
    const storedValue = partOf(peer.records.find('card', cardId)?.row ?? {}, 'storedValue');
    const balance = Math.round((Number(storedValue.balance) + sign * amount) * 100) / 100;
    if (!(balance >= 0 && amount > 0)) throw new ApiFailure(402, 'payment_insufficient_balance');
    return { id: cardId, _model: 'card', storedValue: { ...storedValue, balance } };
  });
  return changed.map((row) => peer.records.put(row, personId));
}

/** With each card's step, for which the app has no field. */
function answer(peer: Peer, { intentId, id, status, touched }: Row): object {
  const sync = objectsIn(touched).flatMap(({ _model, id: rowId }) => {
    const row = peer.records.find(String(_model), String(rowId))?.row;
    if (!row) return [];
    const { steps, at } = flowOf(row);
    return _model === 'card' ? [{ ...row, step: steps[at] ?? 'done' }] : [row];
  });
  return { orderId: id, payment: { intent: { id: intentId, status } }, sync };
}

function finish(peer: Peer, purchase: Row, personId: string): Row {
  const { type, order, isPaid } = purchase;
  const sale = { id: purchase.id, personId, isPaid: isPaid === true };
  const rows = tradeOf(type).fulfil(peer, partOf({ order }, 'order'), sale);
  const paidWith = partsOf(purchase).map(({ cardId }) => ({ _model: 'card', id: cardId }));
  const touched = [...rows.map(({ _model, id }) => ({ _model, id })), ...paidWith];
  return peer.records.put({ id: purchase.id, _model: 'purchase', status: Status.DONE, touched }, personId);
}

function cancel(peer: Peer, purchase: Row, personId: string): Row {
  const parts = partsOf(purchase);
  if (purchase.status === Status.OPEN) move(peer, parts, personId, 1);
  const touched = parts.map(({ cardId }) => ({ _model: 'card', id: cardId }));
  return peer.records.put({ id: purchase.id, _model: 'purchase', status: Status.CANCELLED, touched }, personId);
}

/** As it is now: nobody waits for a payment for ever. */
function find(peer: Peer, personId: string, matches: (purchase: Row) => boolean): Row | undefined {
  const purchase = purchases(peer, personId).find(matches);
  const isOver = purchase?.status === Status.OPEN && Date.parse(String(purchase.createdAt)) + PAYABLE_MS < Date.now();
  return purchase && isOver ? cancel(peer, purchase, personId) : purchase;
}

function purchaseOf(call: Call, peer: Peer): Row | undefined {
  const intent = partOf(call.record('payment'), 'intent').id;
  const orderId = call.record('order').id;
  return find(peer, call.requirePerson().personId, ({ intentId, id }) =>
    intent === undefined ? id === orderId : intentId === intent,
  );
}

function take(call: Call, peer: Peer): object {
  const { personId } = call.requirePerson();
  const id = getText(call.record('order'), 'id');
  if (!id) throw new ApiFailure(422, 'order_invalid', 'The order has no id');
  const known = find(peer, personId, (purchase) => purchase.id === id);
  if (known?.status === Status.CANCELLED) throw new ApiFailure(409, 'payment_canceled', 'The order was cancelled');
  if (known) return answer(peer, known);

  const payments = call.records('payments');
  const parts = payments
    .filter(({ method }) => method === 'storedvalue')
    .map(({ cardId, amount }) => ({ cardId: ownCard(call, peer, String(cardId)).id, amount: Number(amount) }));
  const type = call.text('type');
  const order = tradeOf(type).read(call, peer);
  move(peer, parts, personId, -1);
  const isOpen = payments.some(({ method }) => REDIRECTING.has(String(method)));
  const facts = { intentId: generateId(), type, order, parts, isPaid: payments.length > 0, touched: [] };
  const purchase = peer.records.put({ id, _model: 'purchase', status: Status.OPEN, ...facts }, personId);
  return answer(peer, isOpen ? purchase : finish(peer, purchase, personId));
}

export const orderCalls: Handlers = {
  'Cards.order': take,
  'Cards.orderPay': take,

  'Cards.orderCommit': (call, peer) => {
    const purchase = purchaseOf(call, peer);
    if (!purchase) throw new ApiFailure(404, 'order_not_found');
    if (purchase.status === Status.CANCELLED) throw new ApiFailure(409, 'payment_canceled');
    const isOpen = purchase.status === Status.OPEN;
    return answer(peer, isOpen ? finish(peer, purchase, call.requirePerson().personId) : purchase);
  },

  'Cards.orderCancel': (call, peer) => {
    const { personId } = call.requirePerson();
    const id = getText(call.record('order'), 'id');
    const purchase = purchaseOf(call, peer);
    if (purchase?.status === Status.DONE) throw new ApiFailure(409, 'payment_invalid_state', 'The order is paid');
    if (purchase) return answer(peer, cancel(peer, purchase, personId));
    if (!id) throw new ApiFailure(404, 'order_not_found');
    // It may still arrive, and must find the door closed.
    return answer(peer, peer.records.put({ id, _model: 'purchase', status: Status.CANCELLED }, personId));
  },

  'Card.orderStatus': (call, peer) => {
    const purchase = find(peer, call.requirePerson().personId, ({ id }) => id === call.text('id'));
    if (!purchase) throw new ApiFailure(404, 'order_not_found');
    return answer(peer, purchase);
  },
};
