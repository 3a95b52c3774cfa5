/**
 * Where orders arrive, for cards and for goods. There is one for each id that the phone gives, however often
 * and under whatever key it comes. What is open for half an hour has ended; an order that was cancelled
 * before it arrived stays cancelled.
 */
import { generateId } from '@/core/util/ids';
import { getText, objectsIn, type PlainObject, textsIn } from '@/core/util/objects';
import type { Call, Handler, Handlers, Peer } from '../../call';
import { ApiFailure } from '../../http/failure';
import { partOf, type Row } from '../../records';
import { isTopUp } from '../../world/programmes/topUps';
import { flowOf } from '../cards/ownCards';
import { cardTrade } from '../cards/purchases';
import { claimHolds } from '../payments';
import { goodsTrade } from './goods';
import { openIntent } from './intents';
import { machineTrade } from './machines';
import { giveBackParts, type Part, readParts, takeParts } from './parts';
import { topUpTrade } from './topUps';

/** One kind of order. */
export interface Trade {
  /** Refuses what can't be ordered; answers what is to be remembered of it. */
  read(call: Call, peer: Peer): PlainObject;
  /** Whether both are for one thing, of which nobody wants two: two phones can order it at once. */
  isSame?(order: PlainObject, other: PlainObject): boolean;
  /** Hands it over: the rows that have changed, the most important first. */
  fulfil(peer: Peer, order: PlainObject, sale: Sale): Row[];
}

export interface Sale {
  readonly id: string;
  readonly personId: string;
  /** The ways of payment, by the names that the app has for them; none where nothing is paid. */
  readonly methods: readonly string[];
}

/** Money for nothing that the shop hands over, such as a bill. */
const plainTrade: Trade = { read: (call) => call.record('order'), fulfil: () => [] };

const TRADES: Readonly<Record<string, Trade>> = {
  card: cardTrade,
  product: goodsTrade,
  payment: plainTrade,
  machine: machineTrade,
  topUp: topUpTrade,
};

/** What became of an order, by the names that the app knows. */
const Status = { DONE: 'completed', OPEN: 'pending', CANCELLED: 'cancelled' } as const;
const PAYABLE_MS = 30 * 60_000;

const purchases = (peer: Peer, personId: string): Row[] => peer.records.live('purchase', personId);
const partsOf = ({ parts }: PlainObject): Part[] =>
  objectsIn(parts).map(({ model, id, amount }) => ({
    model: model === 'offer' ? 'offer' : 'card',
    id: String(id),
    amount: Number(amount),
  }));

function tradeOf(type: unknown): Trade {
  const trade = Object.hasOwn(TRADES, String(type)) ? TRADES[String(type)] : undefined;
  if (!trade) throw new ApiFailure(422, 'order_invalid', `Nobody trades in "${type}"`);
  return trade;
}

/** With each card's step, for which the app has no field. */
function answer(peer: Peer, { intentId, id, status, touched, intent }: Row): object {
  const sync = objectsIn(touched).flatMap(({ _model, id: rowId }) => {
    const row = peer.records.find(String(_model), String(rowId))?.row;
    if (!row) return [];
    const { steps, at } = flowOf(row);
    return _model === 'card' ? [{ ...row, step: steps[at] ?? 'done' }] : [row];
  });
  const open = status === Status.OPEN ? partOf({ intent }, 'intent') : {};
  return { orderId: id, payment: { intent: { id: intentId, status, ...open } }, sync };
}

function finish(peer: Peer, purchase: Row, personId: string): Row {
  const { type, order, methods } = purchase;
  const sale = { id: purchase.id, personId, methods: textsIn(methods) };
  const rows = tradeOf(type).fulfil(peer, partOf({ order }, 'order'), sale);
  const paidWith = partsOf(purchase).map(({ model, id }) => ({ _model: model, id }));
  const touched = [...rows.map(({ _model, id }) => ({ _model, id })), ...paidWith];
  return peer.records.put({ id: purchase.id, _model: 'purchase', status: Status.DONE, touched }, personId);
}

function cancel(peer: Peer, purchase: Row, personId: string): Row {
  const parts = partsOf(purchase);
  if (purchase.status === Status.OPEN) giveBackParts(peer, parts, personId);
  const touched = parts.map(({ model, id }) => ({ _model: model, id }));
  return peer.records.put({ id: purchase.id, _model: 'purchase', status: Status.CANCELLED, touched }, personId);
}

/** As it is now: nobody waits for a payment for ever. */
function find(peer: Peer, personId: string, matches: (purchase: Row) => boolean): Row | undefined {
  const purchase = purchases(peer, personId).find(matches);
  const isOver = purchase?.status === Status.OPEN && Date.parse(String(purchase.createdAt)) + PAYABLE_MS < Date.now();
  return purchase && isOver ? cancel(peer, purchase, personId) : purchase;
}

/** What the bank or the wallet tells the server itself, whether or not the phone comes back. */
export function reportPaid(peer: Peer, orderId: string): void {
  const stored = peer.records.find('purchase', orderId);
  if (stored?.owner && stored.row.status === Status.OPEN) finish(peer, stored.row, stored.owner);
}

function purchaseOf(call: Call, peer: Peer): Row | undefined {
  const intent = partOf(call.record('payment'), 'intent').id;
  const orderId = call.record('order').id;
  return find(peer, call.requirePerson().personId, ({ intentId, id }) =>
    intent === undefined ? id === orderId : intentId === intent,
  );
}

const nameOfShop = ({ records }: Peer, { masterId }: PlainObject): string | undefined =>
  getText(records.find('cardmaster', String(masterId))?.row, 'brand.short');

function take(call: Call, peer: Peer): object {
  const { personId } = call.requirePerson();
  const id = getText(call.record('order'), 'id');
  if (!id) throw new ApiFailure(422, 'order_invalid', 'The order has no id');
  const known = find(peer, personId, (purchase) => purchase.id === id);
  if (known?.status === Status.CANCELLED) throw new ApiFailure(409, 'payment_canceled', 'The order was cancelled');
  if (known) return answer(peer, known);

  const payments = call.records('payments');
  const isHold = call.record('options').skipItems === true;
  const goods = isTopUp(objectsIn(call.record('order').items)[0]) ? 'topUp' : call.text('type');
  const parts = readParts(call, peer, payments).filter(({ amount }) => !isHold || amount > 0);
  const type = isHold ? 'machine' : call.name === 'Cards.pay' ? 'payment' : goods;
  const trade = tradeOf(type);
  const order = trade.read(call, peer);
  // Whoever pays anew, on whichever phone, has given up what they have left open.
  for (const other of purchases(peer, personId)) {
    const isOpen = other.status === Status.OPEN && other.type === type;
    if (isOpen && trade.isSame?.(order, partOf(other, 'order'))) cancel(peer, other, personId);
  }
  claimHolds(peer, payments, personId);
  takeParts(peer, parts, personId);
  const intentId = generateId();
  const intent = openIntent(payments, intentId, nameOfShop(peer, order));
  const methods = payments.map(({ method }) => method);
  const facts = { intentId, intent, type, order, parts, methods, touched: [] };
  const purchase = peer.records.put({ id, _model: 'purchase', status: Status.OPEN, ...facts }, personId);
  return answer(peer, intent ? purchase : finish(peer, purchase, personId));
}

const commitOrder: Handler = (call, peer) => {
  const purchase = purchaseOf(call, peer);
  if (!purchase) throw new ApiFailure(404, 'order_not_found');
  if (purchase.status === Status.CANCELLED) throw new ApiFailure(409, 'payment_canceled');
  const isOpen = purchase.status === Status.OPEN;
  return answer(peer, isOpen ? finish(peer, purchase, call.requirePerson().personId) : purchase);
};

const cancelOrder: Handler = (call, peer) => {
  const { personId } = call.requirePerson();
  const id = getText(call.record('order'), 'id');
  const purchase = purchaseOf(call, peer);
  if (purchase?.status === Status.DONE) throw new ApiFailure(409, 'payment_invalid_state', 'The order is paid');
  if (purchase) return answer(peer, cancel(peer, purchase, personId));
  if (!id) throw new ApiFailure(404, 'order_not_found');
  // It may still arrive, and must find the door closed.
  return answer(peer, peer.records.put({ id, _model: 'purchase', status: Status.CANCELLED }, personId));
};

export const orderCalls: Handlers = {
  'Cards.order': take,
  'Cards.orderPay': take,
  'CardMaster.orderCreateWithPayment': take,
  'Cards.orderCommit': commitOrder,
  'Cards.orderCancel': cancelOrder,
  'Cards.pay': take,
  'Cards.payCommit': commitOrder,
  'Cards.payCancel': cancelOrder,

  'Card.orderStatus': (call, peer) => {
    const purchase = find(peer, call.requirePerson().personId, ({ id }) => id === call.text('id'));
    if (!purchase) throw new ApiFailure(404, 'order_not_found');
    return answer(peer, purchase);
  },
};
