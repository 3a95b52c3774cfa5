/** Money that people put on their cards: it is there once it is paid. */
import { objectsIn } from '@/core/util/objects';
import type { Call } from '../../call';
import { ApiFailure } from '../../http/failure';
import { cents } from '../../money';
import { partOf } from '../../records';
import { currency } from '../../world/programmes/paid';
import { worthOf } from '../../world/programmes/topUps';
import { receiptRow } from '../../world/receipts';
import { ownCard } from '../cards/ownCards';
import { programme } from '../cards/qualification';
import { requireYes } from '../cards/shares';
import type { Trade } from './orderDesk';

/** Sold for less than it is worth, money on one card would buy more of it on the next. */
export function requireFreshMoney(call: Call): void {
  const isHeld = call.records('payments').some(({ method }) => method === 'storedvalue' || method === 'voucher');
  if (isHeld) throw new ApiFailure(409, 'payment_type_unsupported', 'Balances pay for no balance');
}

export const topUpTrade: Trade = {
  read(call, peer) {
    const order = call.record('order');
    requireYes(ownCard(call, peer, String(order.cardId)));
    requireFreshMoney(call);
    const paid = call.records('payments').reduce((sum, { amount }) => sum + Number(amount), 0);
    if (!(paid > 0 && Math.abs(paid - Number(order.totalPrice)) < 0.005))
      throw new ApiFailure(422, 'order_invalid_amount', `${paid} is paid in place of ${order.totalPrice}`);
    return order;
  },

  fulfil(peer, order, sale) {
    const id = String(order.cardId);
    const storedValue = partOf(peer.records.find('card', id)?.row ?? {}, 'storedValue');
    const added = objectsIn(order.items).reduce((sum, item) => sum + worthOf(item), 0);
    const balance = cents(Number(storedValue.balance ?? 0) + added) / 100;
    const card = peer.records.put(
      { id, _model: 'card', storedValue: { currency, ...storedValue, balance } },
      sale.personId,
    );
    const master = programme(peer, String(order.masterId));
    return [card, peer.records.put(receiptRow(order, master, sale), sale.personId)];
  },
};
