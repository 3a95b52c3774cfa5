/** Stamp cards that the app asks for, and what their holders have been told of. */
import { generateId } from '@/core/util/ids';
import { getValue, objectsIn, type PlainObject } from '@/core/util/objects';
import type { Call, Handlers, Peer } from '../call';
import { ApiFailure } from '../http/failure';
import { partOf, type Row } from '../records';
import { DAY } from '../world/ids';
import { addStamp, type StampCard, stampCardRow } from '../world/stampCard';
import { ownCard } from './cards/ownCards';

const MOST_AT_ONCE = 10;

function issue(template: Row, card: Row, peer: Peer): Row {
  const now = Date.now();
  const {
    id: masterId,
    days,
    isForMembers: _isForMembers,
    cardMasterId: _program,
    _model,
    createdAt,
    modifiedAt,
    ...face
  } = template;
  const plan = face as unknown as Omit<StampCard, 'id' | 'masterId'>;
  const personId = String(card.personId);
  const [startsAt, endsAt] = [now, now + Number(days) * DAY];
  const row = stampCardRow({ ...plan, id: generateId(), masterId, personId, cardId: card.id, startsAt, endsAt });
  return peer.records.put(row, personId);
}

/** The stamp cards that every member of the card's programme collects on, once. */
export function issueStampCards(peer: Peer, card: Row): Row[] {
  const held = peer.records.live('reward', String(card.personId)).filter(({ cardId }) => cardId === card.id);
  const templates = peer.records.all('rewardmaster').map(({ row }) => row);
  return templates
    .filter(({ cardMasterId, isForMembers }) => isForMembers && cardMasterId === card.masterId)
    .map((template) => held.find(({ masterId }) => masterId === template.id) ?? issue(template, card, peer));
}

function request(call: Call, peer: Peer): object {
  const card = ownCard(call, peer, call.requiredText('cardId'));
  const template = peer.records.find('rewardmaster', call.requiredText('rewardId'))?.row;
  if (!template || template.cardMasterId !== call.text('id') || card.masterId !== call.text('id'))
    throw new ApiFailure(404, 'reward_not_found');
  const quantity = Number(call.fields.quantity ?? 1);
  if (!(quantity >= 1 && quantity <= MOST_AT_ONCE)) throw new ApiFailure(409, 'reward_exceeded_limit');
  const rewards = Array.from({ length: quantity }, () => issue(template, card, peer));
  return { rewardIds: rewards.map(({ id }) => id), sync: rewards };
}

/** Stamps a card so often; vouchers of levels that get full come with it. */
export function stamp(peer: Peer, reward: Row, count: number): Row[] {
  const owner = String(reward.personId);
  const vouchers: Row[] = [];
  let card = reward;
  for (let given = 0; given < count; given += 1) {
    const next = addStamp(card, Date.now());
    card = next.card;
    if (next.voucher) vouchers.push(next.voucher);
  }
  return [card, ...vouchers].map((row) => peer.records.put(row, owner));
}

/** What an order brings by the rules of the person's stamp cards. Their bag has told them of it. */
export function stampOrder(peer: Peer, { cardId, totalPrice }: PlainObject, personId: string): Row[] {
  const notifiedAt = new Date().toISOString();
  return peer.records
    .live('reward', personId)
    .filter((reward) => reward.cardId === cardId && Date.parse(String(reward.endTime)) > Date.now())
    .flatMap((reward) => {
      const spend = Number(getValue(reward, 'qualifiers.issuestamps.totalPrice.$gte'));
      const count = Math.floor(Number(totalPrice) / spend);
      return count > 0 ? stamp(peer, reward, count) : [];
    })
    .map((row) => {
      const transactions = objectsIn(row.transactions).map((one) => ({ notifiedAt, ...one }));
      const told =
        row._model === 'reward' ? { transactions } : { when: { notified: notifiedAt, ...partOf(row, 'when') } };
      return peer.records.put({ id: row.id, _model: row._model, ...told }, personId);
    });
}

function notifiedStamps(call: Call, peer: Peer): object {
  const { personId } = call.requirePerson();
  const stored = peer.records.find('reward', call.requiredText('id'));
  if (stored?.owner !== personId) throw new ApiFailure(404, 'reward_not_found');
  const { id, transactions } = stored.row;
  const told = call.requiredText('transactionId');
  const notifiedAt = new Date(call.text('at') || call.receivedAt).toISOString();
  const known = objectsIn(transactions).map((one) => (one.id === told ? { ...one, notifiedAt } : one));
  const when = { ...partOf(stored.row, 'when'), ...(call.fields.view === true && { viewed: notifiedAt }) };
  peer.records.put({ id, _model: 'reward', transactions: known, when }, personId);
  return {};
}

export const rewardCalls: Handlers = { 'Reward.request': request, 'Reward.notifiedStamps': notifiedStamps };
