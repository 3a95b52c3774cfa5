/** Money beside orders: what is held on a card before an order takes it, balances that change hands, cards that are kept. */
import { generateId } from '@/core/util/ids';
import { getText, type PlainObject } from '@/core/util/objects';
import type { Handlers, Peer } from '../call';
import { ApiFailure } from '../http/failure';
import { partOf } from '../records';
import { ownCard } from './cards/ownCards';
import { requireYes } from './cards/shares';
import { openIntent } from './commerce/intents';
import { giveBackParts, takeParts } from './commerce/parts';

const secretOf = (kind: string): string => `${kind}_${generateId()}_secret_${generateId().replaceAll('-', '')}`;

/** An order takes what was held for it. */
export function claimHolds(peer: Peer, payments: readonly PlainObject[], personId: string): void {
  for (const payment of payments) {
    const id = getText(payment, 'intent.intentId');
    const hold = id && peer.records.find('hold', id);
    if (!hold) continue;
    if (hold.row.state !== 'held') throw new ApiFailure(409, 'payment_intent_unexpected_state');
    peer.records.put({ id: hold.row.id, _model: 'hold', state: 'claimed' }, personId);
  }
}

export const paymentCalls: Handlers = {
  'Cards.payIntent': (call, peer) => {
    const { personId } = call.requirePerson();
    const details = call.record('details');
    const { amount } = call.record('request');
    if (!details.storeId || !(Number(amount) >= 0)) throw new ApiFailure(422, 'request_validation_error');
    const intentId = generateId();
    peer.records.put({ id: intentId, _model: 'hold', state: 'held', ...call.record('request') }, personId);
    const open = openIntent([{ ...details, amount }], intentId);
    const isAsking = open?.status === 'requires_action';
    return { intentId, status: isAsking ? open.status : 'requires_capture', clientSecret: open?.clientSecret };
  },

  'Cards.payIntentCancel': (call, peer) => {
    const { personId } = call.requirePerson();
    const hold = peer.records.find('hold', String(call.record('payment').intentId));
    if (hold?.owner !== personId) throw new ApiFailure(404, 'payment_intent_unexpected_state');
    if (hold.row.state === 'claimed') throw new ApiFailure(409, 'payment_intent_already_claimed');
    peer.records.put({ id: hold.row.id, _model: 'hold', state: 'released' }, personId);
    return {};
  },

  'Cards.paySend': (call, peer) => {
    const { personId } = call.requirePerson();
    const amount = Number(call.fields.amount);
    const from = requireYes(ownCard(call, peer, call.requiredText('cardId')));
    const to = peer.records.find('card', call.text('toCardId'));
    if (!to && !call.text('toMobile')) throw new ApiFailure(404, 'card_not_found');
    if (to && requireYes(to.row).masterId !== from.masterId) throw new ApiFailure(409, 'card_not_qualify');
    const sync = takeParts(peer, [{ model: 'card', id: from.id, amount }], personId);
    if (to?.owner) {
      const got = giveBackParts(peer, [{ model: 'card', id: to.row.id, amount }], to.owner);
      if (to.owner === personId) sync.push(...got);
    }
    return { sync };
  },

  'Cards.paymentMethodsCreate': (call) => {
    const { personId } = call.requirePerson();
    return { intent: { clientSecret: secretOf('seti'), customerId: `cus_${personId}` } };
  },

  'Cards.paymentMethodsDelete': (call) => {
    call.requirePerson();
    if (!getText(partOf(call.fields, 'method'), 'external.paymentMethodId'))
      throw new ApiFailure(404, 'payment_method_not_found');
    return {};
  },
};
