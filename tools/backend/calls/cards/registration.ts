/**
 * Joining a programme: asking whether one may, registering, and registering a card that the
 * brand or a friend has sent.
 *
 * A registration whose answer was lost is sent again by the person, not by the app, so nothing
 * marks the repetition as one. Where a programme gives one card a person, that card is the answer.
 */
import type { PlainObject } from '@/core/util/objects';
import { getDisplayName } from '@/settings/person/names';
import type { Call, Handlers, Peer } from '../../call';
import { ApiFailure } from '../../http/failure';
import { partOf, type Row } from '../../records';
import { issueStampCards } from '../rewards';
import { issueCard, issueWelcomeOffer } from './issue';
import { flowOf, flowPast, ownCard } from './ownCards';
import { heldCards, programme, requireRoom } from './qualification';
import { checkForm } from './registrationForm';
import { noteShare } from './shares';

/** The caller, who asks for nobody else. */
export function applicant(call: Call): string {
  const { personId } = call.requirePerson();
  if (call.text('personId') !== personId) throw new ApiFailure(403, 'request_forbidden');
  return personId;
}

const isRegistered = (card: Row): boolean => Boolean(partOf(card, 'when').registered);

function nameOf(values: PlainObject, personId: string, peer: Peer): string {
  const person = peer.records.find('person', personId)?.row;
  const part = (name: string) => values[name] ?? person?.[name];
  const text = (name: string) => String(part(name) ?? '');
  return String(values.displayName || getDisplayName({ givenName: text('givenName'), familyName: text('familyName') }));
}

interface Application {
  personId: string;
  master: Row;
  values: PlainObject;
}

/** The answer begins with the card. */
const answer = (peer: Peer, master: Row, card: Row): { sync: Row[] } => ({
  sync: [card, ...issueWelcomeOffer(peer, master, card), ...issueStampCards(peer, card)],
});

function complete(peer: Peer, { personId, master, values }: Application, card: Row): { sync: Row[] } {
  const now = new Date().toISOString();
  const { id, _model } = card;
  const changes = {
    state: 'active',
    preIssued: false,
    startTime: now,
    hiddenAt: null,
    displayName: nameOf(values, personId, peer),
    formData: { ...partOf(card, 'formData'), ...values },
    flow: flowPast('register', flowOf(card)),
    when: { accepted: now, ...partOf(card, 'when'), registered: now },
  };
  const registered = peer.records.put({ id, _model, ...changes }, personId);
  noteShare(peer, registered, 'registered', now);
  return answer(peer, master, registered);
}

function register(peer: Peer, application: Application, card: Row): { sync: Row[] } {
  const { personId, master, values } = application;
  if (!isRegistered(card)) {
    const { steps, at } = flowOf(card);
    if (steps[at] === 'payment') throw new ApiFailure(409, 'request_conflict', 'The card is not paid for');
    checkForm(master, values);
    return complete(peer, application, card);
  }
  // Joining again brings a card back that the person had put out of sight.
  return answer(
    peer,
    master,
    card.hiddenAt ? peer.records.put({ id: card.id, _model: 'card', hiddenAt: null }, personId) : card,
  );
}

function join(call: Call, peer: Peer): { sync: Row[] } {
  const personId = applicant(call);
  const master = programme(peer, call.requiredText('masterId'));
  const { managed, pay2Join, storedValue } = partOf(master, 'features');
  if (!managed || pay2Join || storedValue)
    throw new ApiFailure(409, 'card_not_qualify', 'Nobody registers for this programme');
  const application = { personId, master, values: call.record('formData') };
  const held = heldCards(peer, personId, master.id);
  const isOnePerPerson = Number(partOf(master, 'policies').perUser ?? 1) === 1;
  const known = held.find((card) => !isRegistered(card)) ?? (isOnePerPerson ? held[0] : undefined);
  if (known) return register(peer, application, known);
  requireRoom(peer, personId, master);
  checkForm(master, application.values);
  return complete(peer, application, issueCard(peer, personId, master, {}));
}

export const registrationCalls: Handlers = {
  'Cards.request': (call, peer) => {
    requireRoom(peer, applicant(call), programme(peer, call.requiredText('masterId')));
    return {};
  },

  'Cards.register': join,

  'Cards.registerIssued': (call, peer) => {
    const { personId } = call.requirePerson();
    const card = ownCard(call, peer);
    if (card.deletedAt) throw new ApiFailure(404, 'card_not_found');
    const master = programme(peer, String(card.masterId));
    return register(peer, { personId, master, values: call.record('profile') }, card);
  },
};
