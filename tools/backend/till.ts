/**
 * What happens to people's offers and stamp cards without their phone, at tills and on other phones:
 * `curl localhost:4600/control -d '{"till":"issue","person":"mira","brand":"kettlewren"}'`.
 *
 * - `issue`: a new offer of the brand, of the one with `title` if there are several
 * - `redeem`, `withdraw`, `accept`: the person's offer or ticket with `title` is used up, taken back by its
 *   brand, or taken by those whom the person gives it to
 * - `stamp`: the stamp card of that `name`, or the first that isn't full, gets `count` stamps, one without it
 *
 * With `"push":true` the person's phones hear of it.
 */
import { objectsIn, type PlainObject } from '@/core/util/objects';
import type { Peer } from './call';
import { noteShare, sharingsOf } from './calls/cards/shares';
import { issue, usedUp } from './calls/offers';
import { stamp } from './calls/rewards';
import { ApiFailure } from './http/failure';
import { partOf, type Row } from './records';
import { worldId } from './world/ids';

/** Answers what has changed for the person. */
type Till = (order: PlainObject, peer: Peer) => Row;

function found<Found>(wanted: Found | undefined, what: string): Found {
  if (!wanted) throw new ApiFailure(422, 'request_validation_error', `No such ${what}`);
  return wanted;
}

const holderOf = ({ person }: PlainObject): string => worldId('person', String(person));

function offerOf(order: PlainObject, { records }: Peer): Row {
  const offers = records.live('offer', holderOf(order)).filter(({ title }) => title === order.title);
  return found(offers.find(({ state }) => state === 'active') ?? offers[0], 'offer');
}

/** Those who were to get it have it from now on. */
function accept(order: PlainObject, peer: Peer): Row {
  const at = new Date().toISOString();
  const gift = offerOf(order, peer);
  const given = new Set(sharingsOf(gift).map(({ id }) => id));
  for (const { row, owner } of peer.records.all('offer')) {
    if (!given.has(partOf(row, 'sharer').sharingId)) continue;
    noteShare(peer, row, 'accepted', at);
    peer.records.put({ id: row.id, _model: 'offer', state: 'active' }, owner);
  }
  return gift;
}

const TILLS: Readonly<Record<string, Till>> = {
  issue: (order, peer) => {
    const masterId = worldId('cardmaster', String(order.brand));
    const card = peer.records.live('card', holderOf(order)).find((held) => held.masterId === masterId);
    const templates = peer.records.all('offermaster').map(({ row }) => row);
    const template = templates.find(
      ({ cardMasterId, title }) => cardMasterId === masterId && (!order.title || title === order.title),
    );
    return issue(found(template, 'offer'), found(card, 'card'), peer);
  },
  redeem: (order, peer) => peer.records.put(usedUp(offerOf(order, peer), new Date().toISOString()), holderOf(order)),
  withdraw: (order, peer) => {
    const { id } = offerOf(order, peer);
    return peer.records.put({ id, _model: 'offer', state: 'cancelled' }, holderOf(order));
  },
  accept,
  stamp: (order, peer) => {
    const cards = peer.records.live('reward', holderOf(order));
    const open = cards.find(({ name, levels }) =>
      order.name ? name === order.name : objectsIn(levels).some(({ completedAt }) => !completedAt),
    );
    const card = found(open, 'stamp card');
    stamp(peer, card, Number(order.count ?? 1));
    return card;
  },
};

/** What the brand then sends to the person's phones. */
export function newsOf({ id, _model, cardId, personId, brand, title, name, kind }: Row): PlainObject {
  const place = kind === 'ticket' ? 'ticket' : _model;
  return {
    to: personId,
    title: brand ?? name,
    body: title ?? name,
    payload: {
      fetch: [{ model: _model === 'reward' ? 'Reward' : 'Offer', ids: [id] }],
      nav: { route: [{ card: { id: cardId } }, { [place]: { id } }] },
    },
  };
}

export const obeyTill: Till = (order, peer) => found(TILLS[String(order.till)], 'order')(order, peer);
