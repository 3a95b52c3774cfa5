/** Orders of goods: priced, taken off the shelf and out of the bag, and noted with a receipt. */
import { beganAt, keyOfLine, leftBy } from '@/commerce/bag/ordered';
import { getText, objectsIn, type PlainObject } from '@/core/util/objects';
import type { Peer } from '../../call';
import { ApiFailure } from '../../http/failure';
import { partOf, type Row } from '../../records';
import { worldId } from '../../world/ids';
import { receiptRow } from '../../world/receipts';
import { programme } from '../cards/qualification';
import { use } from '../offers';
import { stampOrder } from '../rewards';
import { catalogue } from './catalogue';
import type { Sale, Trade } from './orderDesk';
import { priceGoods } from './pricing';

const PENNY = 0.005;

const sumOf = (payments: readonly PlainObject[]): number =>
  payments.reduce((sum, { amount }) => sum + Number(amount), 0);

/** A voucher is used whole, also for less than it is worth. */
function requireMoney(due: number, payments: readonly PlainObject[], isFree: boolean): void {
  const vouchers = sumOf(payments.filter(({ method }) => method === 'voucher'));
  const paid = sumOf(payments) - vouchers;
  const rest = Math.max(0, due / 100 - vouchers);
  if (!isFree && Math.abs(paid - rest) > PENNY)
    throw new ApiFailure(422, 'order_invalid_amount', `${paid} is paid in place of ${rest}`);
}

function takeOffShelf(peer: Peer, items: readonly PlainObject[]): void {
  for (const product of catalogue(peer)) {
    const taken = items
      .filter(({ sku }) => sku === product.sku)
      .reduce((sum, { quantity }) => sum + Number(quantity), 0);
    if (taken > 0) peer.records.put({ ...product, inventory: Number(product.inventory) - taken }, null);
  }
}

const documentOf = (peer: Peer, personId: string, cardId: string, key: string): Row | undefined =>
  peer.records.live('widgetdata', personId).find((row) => row.cardId === cardId && row.key === key);

/**
 * The phone does so, too, but may not have heard yet what another one has put into the bag meanwhile, and would take
 * that out with the rest.
 */
function takeOutOfBag(peer: Peer, order: PlainObject, personId: string): Row[] {
  const known = documentOf(peer, personId, getText(order, 'cardId') ?? '', 'bag');
  if (!known) return [];
  const left = leftBy(objectsIn(order.items));
  const data = partOf(known, 'data');
  const bags = objectsIn(data.bags).map((bag) => ({
    ...bag,
    items: objectsIn(bag.items).flatMap((line) => {
      const quantity = left(line);
      if (quantity === line.quantity) return line;
      return quantity > 0 ? { ...line, quantity, begunAt: new Date().toISOString() } : [];
    }),
  }));
  if (JSON.stringify(bags) === JSON.stringify(data.bags)) return [];
  return [peer.records.put({ id: known.id, _model: 'widgetdata', data: { ...data, bags } }, personId)];
}

/** The shop's own list of the card's orders, which the phone reads and writes, too. */
function noteOrder(peer: Peer, order: PlainObject, { personId, id }: Sale): Row[] {
  const cardId = getText(order, 'cardId');
  if (!cardId) return [];
  const known = documentOf(peer, personId, cardId, 'order');
  const orders = objectsIn(partOf(known ?? {}, 'data').orders).filter((other) => other.id !== id);
  const data = { orders: [...orders, { ...order, state: 'paid' }] };
  const row = {
    id: known?.id ?? worldId('orders', cardId),
    _model: 'widgetdata',
    key: 'order',
    cardId,
    personId,
    data,
  };
  return [peer.records.put({ ...row, visible: true }, personId)];
}

/** With the money go the offers that made it less. */
function spendOffers(peer: Peer, order: PlainObject, personId: string): Row[] {
  return objectsIn(order.discounts).flatMap(({ offerId }) => {
    const stored = peer.records.find('offer', String(offerId));
    return stored?.owner === personId ? [use(peer, stored.row, new Date().toISOString())] : [];
  });
}

/** Lines of a bag. What was ordered by itself lay in none. */
const linesOf = (order: PlainObject): string[] =>
  objectsIn(order.items).flatMap((line) => (beganAt(line) ? keyOfLine(line) : []));

const haveCommonLine = (order: PlainObject, other: PlainObject): boolean => {
  const lines = linesOf(other);
  return linesOf(order).some((line) => lines.includes(line));
};

/** A person's phones share a bag, and the other one may not have heard yet that it was ordered. */
function requireNew(order: PlainObject, personId: string, { records }: Peer): void {
  const ordered = records.live('purchase', personId).filter(({ status }) => status === 'completed');
  if (ordered.some((purchase) => haveCommonLine(order, partOf(purchase, 'order'))))
    throw new ApiFailure(409, 'order_price_mismatch', 'This was ordered already');
}

export const goodsTrade: Trade = {
  isSame: haveCommonLine,

  read(call, peer) {
    const { personId } = call.requirePerson();
    const master = programme(peer, call.requiredText('masterId'));
    const policy = partOf(master, 'bagPolicy');
    if (Object.keys(policy).length === 0) throw new ApiFailure(409, 'order_invalid', 'This brand sells nothing here');
    const isFree = partOf(policy, 'payments').enabled === false;
    if ((call.name === 'Cards.order') !== isFree)
      throw new ApiFailure(409, 'order_invalid', isFree ? 'Nothing is paid here' : 'This has to be paid');
    const order = call.record('order');
    requireNew(order, personId, peer);
    requireMoney(priceGoods(order, master, personId, peer), call.records('payments'), isFree);
    return order;
  },

  fulfil(peer, order, sale) {
    takeOffShelf(peer, objectsIn(order.items));
    const master = programme(peer, String(order.masterId));
    const receipt = peer.records.put(receiptRow(order, master, sale), sale.personId);
    const news = [receipt, ...stampOrder(peer, order, sale.personId)];
    // The phone sees to the rest itself where nothing is paid.
    if (sale.methods.length === 0) return news;
    const { personId } = sale;
    const kept = [...noteOrder(peer, order, sale), ...takeOutOfBag(peer, order, personId)];
    return [...spendOffers(peer, order, personId), ...kept, ...news];
  },
};
