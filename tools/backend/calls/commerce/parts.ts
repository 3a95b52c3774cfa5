/** Parts of an order that are paid with what the person holds: balances of cards, and vouchers. */
import { getText, isObject, type PlainObject } from '@/core/util/objects';
import type { Call, Peer } from '../../call';
import { ApiFailure } from '../../http/failure';
import { cents } from '../../money';
import { partOf, type Row } from '../../records';
import { currency } from '../../world/programmes/paid';
import { ownCard } from '../cards/ownCards';
import { noteShare, requireYes } from '../cards/shares';
import { usedUp } from '../offers';

export interface Part {
  model: 'card' | 'offer';
  id: string;
  amount: number;
}

function readPart(call: Call, peer: Peer, payment: PlainObject): Part[] {
  const amount = Number(payment.amount);
  if (payment.method === 'storedvalue') {
    const cardId = payment.cardId ?? getText(payment, 'intent.cardId');
    return [{ model: 'card', id: requireYes(ownCard(call, peer, String(cardId))).id, amount }];
  }
  if (payment.method !== 'voucher') return [];
  const id = getText(payment, 'intent.offerId') ?? '';
  const offer = peer.records.find('offer', id);
  if (offer?.owner !== call.requirePerson().personId || offer.row.state !== 'active')
    throw new ApiFailure(409, 'discount_cannot_use', 'The voucher is no longer good');
  if (amount > Number(partOf(offer.row, 'discount').value)) throw new ApiFailure(402, 'payment_insufficient_balance');
  return [{ model: 'offer', id, amount }];
}

export const readParts = (call: Call, peer: Peer, payments: readonly PlainObject[]): Part[] =>
  payments.flatMap((payment) => readPart(call, peer, payment));

/** What its program takes: a card that never held money doesn't say. */
function currencyOf(peer: Peer, { masterId }: Row): PlainObject {
  const master = peer.records.find('cardmaster', String(masterId))?.row ?? {};
  const { currency: own } = partOf(master, 'storedValue');
  const { currency: paid } = partOf(master, 'payments');
  return [own, paid].find(isObject) ?? currency;
}

function moved(peer: Peer, { model, id, amount }: Part, isBack: boolean): Row {
  const row = peer.records.find(model, id)?.row ?? { id, _model: model };
  if (model === 'offer') {
    if (!isBack) return usedUp(row, new Date().toISOString());
    const { redemption, when } = row;
    const counted = typeof partOf(row, 'redemption').remain === 'number';
    const remain = Number(partOf(row, 'redemption').remain) + 1;
    return {
      id,
      _model: model,
      state: 'active',
      when: { ...partOf({ when }, 'when'), redeemed: null },
      ...(counted && { redemption: { ...partOf({ redemption }, 'redemption'), remain } }),
    };
  }
  const storedValue: PlainObject = { currency: currencyOf(peer, row), ...partOf(row, 'storedValue') };
  const balance = cents(Number(storedValue.balance ?? 0) + (isBack ? amount : -amount)) / 100;
  if (!(balance >= 0 && amount > 0)) throw new ApiFailure(402, 'payment_insufficient_balance');
  return { id, _model: model, storedValue: { ...storedValue, balance } };
}

const moveAll = (peer: Peer, parts: readonly Part[], personId: string, isBack: boolean): Row[] =>
  // All or nothing: a balance that is too small leaves the others as they are.
  parts.map((part) => moved(peer, part, isBack)).map((row) => peer.records.put(row, personId));

export function takeParts(peer: Peer, parts: readonly Part[], personId: string): Row[] {
  const taken = moveAll(peer, parts, personId, false);
  // Who pays with a friend's gift has said yes to it.
  for (const row of taken) noteShare(peer, row, 'accepted', new Date().toISOString());
  return taken;
}

/** A card that was given away meanwhile has taken its money along. What comes back follows it: nobody sees the old one. */
function followed(peer: Peer, part: Part): Part {
  if (part.model !== 'card' || peer.records.find('card', part.id)?.row.state !== 'transferred') return part;
  const next = peer.records.all('card').find(({ row }) => {
    const { originId, mode } = partOf(row, 'sharer');
    return originId === part.id && mode === 'transfer' && partOf(row, 'when').accepted;
  });
  return next ? followed(peer, { ...part, id: next.row.id }) : part;
}

export const giveBackParts = (peer: Peer, parts: readonly Part[], personId: string): Row[] =>
  moveAll(
    peer,
    parts.map((part) => followed(peer, part)),
    personId,
    true,
  );
