import { startTestCards, type TestCards } from '@/cards/testing/cardServices';
import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { PartyServices } from '@/core/services';
import { until } from '@/core/testing/until';
import { getText, objectsIn } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { Offer } from '@/data/records/offers/offer';
import { createOfferRepositoryService } from '@/offers/offerRepository';
import { standIns } from '@/platform/standIns';
import { getSyncEngine } from '@/remote/sync/models/models';
import { cardId, mobileOf, type PersonKey, personId } from '../../tools/backend/world/people';
import { followAnswers } from './followAnswers';
import { SharingRepositoryService } from './records/sharingRepository';
import { type GivenThing, type Recipient, SharingService } from './sharingService';

let app: TestCards;
let sharing: SharingService;

async function start(person: PersonKey): Promise<void> {
  app = await startTestCards(personId(person));
  await getSyncEngine().sync('Offer');
  const giver = { id: personId(person), phoneList: [{ fullNumber: mobileOf(person), number: '' }] };
  const { database, cardRepository, service: remoteService } = app;
  sharing = new SharingService({
    cardRepository,
    cardMasterRepository: { findById: async (id: string) => database.objectForPrimaryKey('CardMaster', id) } as never,
    offerRepository: createOfferRepositoryService(bus, cardRepository),
    sharingRepository: new SharingRepositoryService(database, bus),
    personService: { getPerson: () => giver } as unknown as PartyServices['personService'],
    eventEmitter: bus,
    remoteService,
  });
}
afterEach(() => {
  standIns.reset();
  sharing.dispose();
});

const to = (person: PersonKey): Recipient => ({ name: person, mobile: `+${mobileOf(person).replace(/\D/g, '')}` });
const cardAt = (person: PersonKey, brand: Parameters<typeof cardId>[1]): GivenThing => ({
  type: 'card',
  id: cardId(person, brand),
});
const storedCard = ({ id }: GivenThing) => app.database.objectForPrimaryKey<Card>('Card', id);
const offerNamed = (title: string): Offer => {
  const [offer] = app.database.objects<Offer>('Offer').filtered('title == $0', title);
  if (!offer) throw new Error(`No offer ${title}`);
  return offer;
};

it('invites several people, says who could not be, and has one press counted once', async () => {
  await start('mira');
  const card = cardAt('mira', 'morrowbean');
  const brand = { short: 'Morrowbean', long: 'The Morrowbean Coffee Company' };
  const { masterId } = storedCard(card) ?? {};
  app.database.write(() => app.database.create('CardMaster', { id: masterId, brand }, 'modified'));
  expect(await sharing.findGift(card)).toMatchObject({ name: 'Morrowbean Circle', modes: ['invite'] });
  standIns.answerBiometrics({ success: false });
  // The work is done, and its answer lost: the app asks again.
  app.backend.faults.add({ call: 'Cards.shareToMany', times: 1, fault: { kind: 'drop', when: 'after' } });
  const recipients = [to('emil'), to('kenji'), to('mira'), { name: 'short', mobile: '+123' }];
  expect(await sharing.shareToMany(card, 'invite', recipients)).toMatchObject([
    { name: 'emil', refusal: undefined },
    { name: 'kenji', refusal: 'share_already_have' },
    { name: 'mira', refusal: 'share_to_self' },
    { name: 'short', refusal: 'account_mobile_invalid' },
  ]);
  expect(storedCard(card)).toMatchObject({ state: 'active', sharings: [{ recipient: { name: 'emil' } }] });
});

it('gives a ticket, which stays usable when nobody could be reached, and takes it back', async () => {
  await start('lina');
  const ticket: GivenThing = { type: 'ticket', id: offerNamed('The Long Tide').id };
  app.backend.faults.add({ call: 'Offer.shareToMany', times: 9, fault: { kind: 'status', status: 503 } });
  await expect(sharing.shareToMany(ticket, 'transfer', [to('mira')])).rejects.toMatchObject({ name: 'AppError' });
  expect(offerNamed('The Long Tide')).toMatchObject({ state: 'active', sharings: [] });
  app.backend.faults.clear();
  app.service.resetCircuitBreaker();

  expect(await sharing.shareToMany(ticket, 'transfer', [to('mira')])).toMatchObject([{ refusal: undefined }]);
  const { state, sharings } = offerNamed('The Long Tide');
  expect([state, sharings[0]?.recipient?.mobile]).toEqual(['transferring', to('mira').mobile]);
  const sharingId = String(sharings[0]?.id);
  expect(await sharing.cancelSharing(sharingId)).toMatchObject({ success: true, sharing: { id: sharingId } });
  expect(offerNamed('The Long Tide').state).toBe('active');

  await sharing.shareToMany(ticket, 'transfer', [to('mira')]);
  await fetch(`${app.backend.url}/control`, {
    method: 'POST',
    body: JSON.stringify({ till: 'look', person: 'mira', title: 'The Long Tide' }),
  });
  const asked = jest.fn();
  const stop = bus.on(Events.SYNC_MODEL_REQUESTED, asked);
  const latest = offerNamed('The Long Tide').sharings.find(({ when }) => !when?.cancelled);
  const latestId = String(latest?.id);
  expect(await sharing.cancelSharing(latestId)).toMatchObject({ success: false, code: 'request_conflict' });
  stop();
  const told = jest.fn();
  const stopTelling = bus.on(Events.OFFER_TRANSFERRED, told);
  await sharing.acceptSharing(latestId, personId('mira'));
  stopTelling();
  const { id: offerId } = ticket;
  expect(told.mock.calls).toMatchObject([[{ offerId, sharingId: latestId, toPersonId: personId('mira') }]]);
  // What the friend has by now is shown by the next synchronisation.
  await until(() => asked.mock.calls.length > 0);
});

it.each([
  { why: 'is somebody else’s', change: { personId: 'other' }, code: 'sharing_failed' },
  { why: 'has yet to be accepted', change: { state: 'pending' }, code: 'sharing_failed' },
  { why: 'was passed on too often', change: { sharer: { generation: 5 } }, code: 'share_generation_limit' },
])('refuses a card that $why without asking the server', async ({ change, code }) => {
  await start('mira');
  const card = cardAt('mira', 'morrowbean');
  app.database.write(() => {
    const stored = storedCard(card);
    if (stored) Object.assign(stored, change);
  });
  await expect(sharing.shareToMany(card, 'invite', [to('emil')])).rejects.toMatchObject({ code });
  expect(app.backend.received('Cards.shareToMany')).toEqual([]);
});

it('says what speaks against sharing, and with whom something is shared', async () => {
  await start('mira');
  const card = cardAt('mira', 'morrowbean');
  expect(await sharing.canShare(card)).toEqual({ canShare: true });
  expect(await sharing.canShare({ ...card, id: 'gone' })).toMatchObject({ canShare: false });
  const codes = async (verdict: Promise<{ errors: readonly { code: string }[] }>) =>
    (await verdict).errors.map(({ code }) => code);
  expect(await codes(sharing.validateSharePolicy(card))).toEqual([]);
  expect(await codes(sharing.validateSharePolicy(card, 'clone', to('mira')))).toEqual([
    'share_mode_invalid',
    'share_to_self',
  ]);

  const heard: unknown[] = [];
  const stops = [Events.CARD_SHARE, Events.SHARING_ACCEPTED].map((event) => bus.on(event, (news) => heard.push(news)));
  const { name, mobile } = to('emil');
  await sharing.shareToMany(card, 'invite', [to('emil')]);
  const [shared] = await sharing.getExistingSharesForRecipient(card.id, { mobile });
  expect(shared).toMatchObject({ sourceId: card.id, recipient: { name } });
  expect([await sharing.isShared(card.id), await sharing.getSharingsForPerson(personId('emil'))]).toEqual([
    true,
    [shared],
  ]);
  const { sharing: accepted } = await sharing.acceptSharing(String(shared?.id), personId('emil'));
  expect(accepted?.when?.accepted).toBeInstanceOf(Date);
  expect(await sharing.declineSharing('unknown', 'p')).toEqual({ success: false, code: 'sharing_not_found' });
  for (const stop of stops) stop();
  expect(heard).toMatchObject([
    { cardId: card.id, mode: 'invite', sharing: { id: shared?.id }, recipient: { name, mobile } },
    { sourceType: 'card', sharing: { id: shared?.id }, personId: personId('emil') },
  ]);
});

it('tells that a friend’s card was accepted, which was theirs', async () => {
  await start('mira');
  const card = storedCard(cardAt('mira', 'morrowbean'));
  app.database.write(() => {
    if (card) Object.assign(card, { sharer: { sharingId: 's1', personId: 'friend', mode: 'transfer' } });
  });
  const heard: unknown[] = [];
  const events = [Events.SHARING_ACCEPTED, Events.CARD_TRANSFERRED];
  const stops = [
    ...events.map((event) => bus.on(event, (news) => heard.push(news))),
    followAnswers({ eventEmitter: bus, sharingService: sharing } as unknown as PartyServices),
  ];
  bus.emit(Events.CARD_ACCEPT, { cardId: String(card?.id) }, 'test');
  await until(() => heard.length === 2);
  for (const stop of stops) stop();
  expect(heard).toMatchObject([
    { sourceType: 'card', sharingId: 's1', personId: personId('mira') },
    { sharingId: 's1', fromPersonId: 'friend', toPersonId: personId('mira') },
  ]);
});

it('asks for what became of a share that the answer has not brought, also when the friend had to give back another', async () => {
  await start('mira');
  const card = cardAt('mira', 'morrowbean');
  await sharing.shareToMany(card, 'invite', [to('emil')]);
  const [{ id } = { id: '' }] = await sharing.getSharingsForEntity(card.id);
  await sharing.cancelSharing(id);
  const heard: unknown[] = [];
  const stops = [Events.CARD_SHARE, Events.SYNC_MODEL_REQUESTED].map((event) =>
    bus.on<string>(event, (news: unknown) => heard.push(news)),
  );
  jest.spyOn(app.service, 'call').mockResolvedValueOnce({ recipients: [{ shared: true }] });
  await sharing.shareToMany(card, 'invite', [to('emil')]);
  for (const stop of stops) stop();
  expect(heard).toEqual([
    { cardId: card.id, mode: 'invite', sharing: undefined, recipient: to('emil') },
    { models: 'Card' },
  ]);
});

it('knows a gift again whose answer was lost when the person tries once more', async () => {
  await start('lina');
  const ticket: GivenThing = { type: 'ticket', id: offerNamed('The Long Tide').id };
  app.backend.faults.add({ call: 'Offer.shareToMany', times: 9, fault: { kind: 'drop', when: 'after' } });
  await expect(sharing.shareToMany(ticket, 'transfer', [to('mira')])).rejects.toThrow();
  app.backend.faults.clear();
  app.service.resetCircuitBreaker();
  await getSyncEngine().sync('Offer');
  expect(offerNamed('The Long Tide').state).toBe('transferring');
  expect(await sharing.shareToMany(ticket, 'transfer', [to('mira')])).toEqual([to('mira')]);
  await expect(sharing.shareToMany(ticket, 'transfer', [to('emil')])).rejects.toMatchObject({ code: 'sharing_failed' });
});

describe('when the answer to a gift was lost, and the phone has heard since that it was given', () => {
  const give = (mode: 'transfer' | 'subobject', title: string, seen?: string) =>
    sharing.shareToMany({ type: 'ticket', id: offerNamed(title).id }, mode, [to('mira')], {}, seen);
  /** At the server: an old answer would look the same here. */
  const countGiven = (title: string): number => {
    const offer = app.backend.records.find('offer', offerNamed(title).id);
    return objectsIn(offer?.row.sharings).filter(({ when }) => !getText(when, 'cancelled')).length;
  };

  async function lose(...gift: Parameters<typeof give>): Promise<void> {
    await start('lina');
    app.backend.faults.add({ call: 'Offer.shareToMany', times: 9, fault: { kind: 'drop', when: 'after' } });
    await expect(give(...gift)).rejects.toThrow();
    app.backend.faults.clear();
    app.service.resetCircuitBreaker();
    await getSyncEngine().sync('Offer', { force: true });
  }

  it('goes to the same person anew once it was taken back', async () => {
    await lose('transfer', 'The Long Tide');
    await sharing.cancelSharing(String(offerNamed('The Long Tide').sharings[0]?.id));
    expect(countGiven('The Long Tide')).toBe(0);
    await give('transfer', 'The Long Tide');
    expect(countGiven('The Long Tide')).toBe(1);
  });

  it.each([
    { what: 'the next press is for another use', seen: undefined, uses: 2 },
    { what: '“try again” is for the same', seen: 'nothing', uses: 1 },
  ])('$what', async ({ seen, uses }) => {
    await lose('subobject', 'Film club', seen);
    expect(await give('subobject', 'Film club', seen)).toEqual([to('mira')]);
    expect(countGiven('Film club')).toBe(uses);
  });
});
