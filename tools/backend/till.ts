/**
 * What happens to people's offers and stamp cards without their phone, at tills and on other phones:
 * `curl localhost:4600/control -d '{"till":"issue","person":"mira","brand":"kettlewren"}'`.
 *
 * - `issue`: a new offer of the brand, of the one with `title` if there are several
 * - `redeem`, `withdraw`: the person's offer or ticket with `title` is used up, or taken back by its brand
 * - `look`: the person sees the offer or ticket with `title`, and with that takes it if a friend gave it
 * - `accept`, `decline`: the person answers the invitation to their card of the `brand`
 * - `stamp`: the stamp card of that `name`, or the first that isn't full, gets `count` stamps, one without it
 *
 * With `"push":true` the person's phones hear of it.
 */
import { objectsIn, type PlainObject } from '@/core/util/objects';
import { Call, type Handlers, type Peer } from './call';
import { invitationCalls } from './calls/cards/invitations';
import { issue, offerCalls, use } from './calls/offers';
import { stamp } from './calls/rewards';
import { ApiFailure } from './http/failure';
import type { Row } from './records';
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

const cardOf = (order: PlainObject, { records }: Peer): Row => {
  const masterId = worldId('cardmaster', String(order.brand));
  const card = records.live('card', holderOf(order)).find((held) => held.masterId === masterId);
  return found(card, 'card');
};

/** As the person's own phone would call, about a record of theirs. */
function callAs(order: PlainObject, peer: Peer, name: string, row: Row): Row {
  const calls: Handlers = { ...invitationCalls, ...offerCalls };
  const fields = { id: row.id, idList: [row.id], view: true };
  const identity = { personId: holderOf(order), accountId: '' };
  calls[name]?.(new Call(name, fields, [], 'till', Date.now(), identity), peer);
  return found(peer.records.find(row._model, row.id), 'record').row;
}

const TILLS: Readonly<Record<string, Till>> = {
  issue: (order, peer) => {
    const card = cardOf(order, peer);
    const templates = peer.records.all('offermaster').map(({ row }) => row);
    const template = templates.find(
      ({ cardMasterId, title }) => cardMasterId === card.masterId && (!order.title || title === order.title),
    );
    return issue(found(template, 'offer'), card, peer);
  },
  redeem: (order, peer) => use(peer, offerOf(order, peer), new Date().toISOString()),
  withdraw: (order, peer) => {
    const { id } = offerOf(order, peer);
    return peer.records.put({ id, _model: 'offer', state: 'cancelled' }, holderOf(order));
  },
  look: (order, peer) => callAs(order, peer, 'Offer.notified', offerOf(order, peer)),
  accept: (order, peer) => callAs(order, peer, 'Cards.accept', cardOf(order, peer)),
  decline: (order, peer) => callAs(order, peer, 'Cards.decline', cardOf(order, peer)),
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
