/** Offers that the app asks for, and their use. */
import { generateId } from '@/core/util/ids';
import { getText, getValue, isObject } from '@/core/util/objects';
import type { Call, Handlers, Peer } from '../call';
import { ApiFailure } from '../http/failure';
import { partOf, type Row } from '../records';
import { DAY } from '../world/ids';
import { isDiscount, voucherRow } from '../world/voucher';
import { issueCard } from './cards/issue';
import { momentOf, ownCard } from './cards/ownCards';
import { heldCards, programme } from './cards/qualification';
import { cancelShare, noteShare, sharingsOf } from './cards/shares';
import { type Issue, shareWith } from './cards/sharing';
import { noteOfferCall } from './storedActions';

const MOST_AT_ONCE = 10;

export function issue(template: Row, card: Row, peer: Peer): Row {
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

/** An offer after so many uses. One that nobody counts can be used once. */
export function usedUp({ id, _model, ...offer }: Row, redeemed: string, count = 1): Row {
  const redemption = partOf(offer, 'redemption');
  // Only the phone knows what its person has looked at.
  const { viewed: _viewed, ...when } = partOf(offer, 'when');
  const isCounted = typeof redemption.remain === 'number';
  const remain = isCounted ? Number(redemption.remain) - count : undefined;
  return {
    id,
    _model,
    when: { ...when, redeemed },
    ...(isCounted && { redemption: { ...redemption, remain } }),
    ...(!isCounted && { state: 'fullyredeemed' }),
    ...(remain === 0 && { state: 'redeemed' }),
  };
}

/** Uses an offer. One that a friend gave is accepted by that, and can't be taken back any more. */
export function use(peer: Peer, offer: Row, redeemed: string, count?: number): Row {
  const used = peer.records.put(usedUp(offer, redeemed, count), String(offer.personId));
  noteShare(peer, used, 'accepted', redeemed);
  return used;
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

/** Why the server doesn't let an offer be used; nothing when it does. */
function refusalOf({ deletedAt, state, endTime, redemption }: Row, at: string, count: number): string | undefined {
  const remain = isObject(redemption) ? redemption.remain : undefined;
  if (deletedAt || state === 'cancelled') return 'offer_was_deleted';
  if (state !== 'active' || (typeof remain === 'number' && remain < count)) return 'offer_was_redeemed';
  return endTime && Date.parse(at) > Date.parse(String(endTime)) ? 'offer_has_end' : undefined;
}

function ownOffer(call: Call, peer: Peer): Row {
  const stored = peer.records.find('offer', call.requiredText('id'));
  if (stored?.owner !== call.requirePerson().personId) throw new ApiFailure(404, 'offer_not_found');
  const { row } = stored;
  // Nobody writes into an offer that waited for its time when that has come.
  const hasBegun = row.state === 'pending' && Date.parse(String(row.startTime)) <= Date.now();
  return hasBegun ? { ...row, state: 'active' } : row;
}

/** What a shop has to allow, it allows by a code or a tag of its own, and these begin with its name. */
function isAtOwnTill({ brand, redemption }: Row, { fields }: Call): boolean {
  const till = getText(fields, 'options.through.id') ?? '';
  const isConfirmed = till.toLowerCase().startsWith(`${String(brand).toLowerCase()}-`);
  return isConfirmed || !['scan', 'nfc'].includes(String(getValue(redemption, 'authorize')));
}

function redeem(call: Call, peer: Peer): { sync: Row[] } {
  const { personId } = call.requirePerson();
  const row = ownOffer(call, peer);
  noteOfferCall(peer, personId, 'redeem', row.id);
  const redeemed = momentOf(call);
  const count = Number(call.fields.count ?? 1);
  // The same use, told once more.
  if (partOf(row, 'when').redeemed === redeemed) return { sync: [row] };
  const refusal = refusalOf(row, redeemed, count);
  // With the offer as it is: the phone doesn't know what another one has done with it.
  if (refusal) throw new ApiFailure(409, refusal, refusal, {}, [row]);
  if (!isAtOwnTill(row, call)) throw new ApiFailure(409, 'offer_qualify_failed');
  return { sync: [use(peer, row, redeemed, count)] };
}

const remainOf = (offer: Row): number => Number(partOf(offer, 'redemption').remain) || 0;

/** One use more or less for whoever shares the others. */
const withUses = (offer: Row, change: number) => ({
  redemption: { ...partOf(offer, 'redemption'), remain: remainOf(offer) + change },
});

/** The receiver's, on their card of the brand. Who has none gets an invitation to it. */
const issueCopy =
  (peer: Peer, source: Row): Issue =>
  (personId, sharer, mode) => {
    const { modifiedAt: _changed, sharings: _given, ...copy } = source;
    const masterId = String(peer.records.find('card', String(source.cardId))?.row.masterId);
    const { sharingId: _ofTheOffer, ...friend } = sharer;
    const [held] = heldCards(peer, personId, masterId);
    const card = held ?? issueCard(peer, personId, programme(peer, masterId), { preIssued: true, sharer: friend });
    const when = { issued: new Date().toISOString() };
    const redemption = { ...partOf(source, 'redemption'), limit: 1, remain: 1 };
    const part = mode === 'subobject' ? { redemption, fields: [], shareModes: ['transfer'] } : {};
    const offer = peer.records.put(
      { ...copy, ...part, id: generateId(), personId, cardId: card.id, sharer, when },
      personId,
    );
    return held ? [offer] : [card, offer];
  };

function share(call: Call, peer: Peer): object {
  const source = ownOffer(call, peer);
  if (source.state !== 'active')
    throw new ApiFailure(409, source.state === 'transferring' ? 'share_already_have' : 'offer_was_redeemed');
  const mode = call.text('mode');
  const isPart = mode === 'subobject';
  if (isPart && remainOf(source) < 2) throw new ApiFailure(409, 'share_maximum_limit');
  const when = { ...partOf(source, 'when'), transferred: new Date().toISOString() };
  const change = isPart ? withUses(source, -1) : mode === 'transfer' ? { when } : {};
  return shareWith(call, peer, source, issueCopy(peer, source), change);
}

function takeBack(call: Call, peer: Peer): { sync: Row[] } {
  const before = ownOffer(call, peer);
  const sharingId = call.requiredText('sharingId');
  const row = cancelShare(peer, before, sharingId);
  const isPart = sharingsOf(row).some(({ id, mode }) => id === sharingId && mode === 'subobject');
  if (!isPart || row === before) return { sync: [row] };
  return { sync: [peer.records.put({ id: row.id, _model: row._model, ...withUses(row, 1) }, String(row.personId))] };
}

export const offerCalls: Handlers = {
  'Offer.shareToMany': share,
  'Offer.shareCancel': takeBack,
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
      const offer = peer.records.put({ id, _model: 'offer', when }, personId);
      // The first look is the yes to a friend's gift.
      if (call.fields.view === true) noteShare(peer, offer, 'accepted', notified);
    }
    return {};
  },
};
