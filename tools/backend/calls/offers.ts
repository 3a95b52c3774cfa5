/** Offers that the app asks for, and their use. */
import { generateId } from '@/core/util/ids';
import type { Call, Handlers, Peer } from '../call';
import { ApiFailure } from '../http/failure';
import { partOf, type Row } from '../records';
import { DAY } from '../world/ids';
import { isDiscount, voucherRow } from '../world/voucher';
import { momentOf, ownCard } from './cards/ownCards';
import { noteOfferCall } from './storedActions';

const MOST_AT_ONCE = 10;

function issue(template: Row, card: Row, peer: Peer): Row {
  const now = Date.now();
  const text = (name: string) => String(template[name] ?? '');
  const row = voucherRow({
    id: generateId(),
    masterId: template.id,
    merchantId: text('merchantId'),
    brand: text('brand'),
    personId: String(card.personId),
    cardId: card.id,
    image: text('image'),
    kind: text('kind'),
    title: text('title'),
    description: text('description'),
    issuedAt: now,
    startsAt: now,
    endsAt: now + Number(template.days) * DAY,
    ...(isDiscount(template.discount) && { discount: template.discount }),
  });
  return peer.records.put(row, String(card.personId));
}

/** Who still has unused ones gets these first, and with them the answer to a request that is sent again. */
function request(call: Call, peer: Peer): object {
  const { personId } = call.requirePerson();
  const card = ownCard(call, peer, call.requiredText('cardId'));
  const template = peer.records.find('offermaster', call.requiredText('offerId'))?.row;
  if (!template || template.cardMasterId !== call.text('id') || card.masterId !== call.text('id'))
    throw new ApiFailure(404, 'offer_not_found');
  const quantity = Number(call.fields.quantity ?? 1);
  if (!(quantity >= 1 && quantity <= MOST_AT_ONCE)) throw new ApiFailure(409, 'offer_exceeded_limit');
  const unused = peer.records
    .live('offer', personId)
    .filter(({ masterId, cardId, state }) => masterId === template.id && cardId === card.id && state === 'active');
  const missing = Math.max(quantity - unused.length, 0);
  const offers = [...unused, ...Array.from({ length: missing }, () => issue(template, card, peer))].slice(0, quantity);
  noteOfferCall(peer, personId, 'request', template.id);
  return { offerIds: offers.map(({ id }) => id), sync: offers };
}

function redeem(call: Call, peer: Peer): { sync: Row[] } {
  const { personId } = call.requirePerson();
  const stored = peer.records.find('offer', call.requiredText('id'));
  if (stored?.owner !== personId) throw new ApiFailure(404, 'offer_not_found');
  const { id, _model, deletedAt, endTime, ...offer } = stored.row;
  noteOfferCall(peer, personId, 'redeem', id);
  const when = partOf(offer, 'when');
  const redeemed = momentOf(call);
  if (when.redeemed === redeemed) return { sync: [stored.row] };
  if (deletedAt) throw new ApiFailure(409, 'offer_was_deleted');
  const redemption = partOf(offer, 'redemption');
  const remain = Number(redemption.remain) - Number(call.fields.count ?? 1);
  if (!(remain >= 0)) throw new ApiFailure(409, 'offer_was_redeemed');
  if (Date.parse(redeemed) > Date.parse(String(endTime))) throw new ApiFailure(409, 'offer_has_end');
  const changes = { redemption: { ...redemption, remain }, when: { ...when, redeemed } };
  const row = { id, _model, ...changes, ...(remain === 0 && { state: 'redeemed' }) };
  return { sync: [peer.records.put(row, personId)] };
}

export const offerCalls: Handlers = {
  'Offer.request': request,
  'Offer.redeem': redeem,
  'Offer.notified': (call, peer) => {
    const { personId } = call.requirePerson();
    const ids = Array.isArray(call.fields.idList) ? call.fields.idList.map(String) : [];
    const notified = momentOf(call);
    for (const id of ids) {
      const stored = peer.records.find('offer', id);
      if (stored?.owner !== personId) continue;
      const when = { ...partOf(stored.row, 'when'), notified, ...(call.fields.view === true && { viewed: notified }) };
      peer.records.put({ id, _model: 'offer', when }, personId);
    }
    return {};
  },
};
