import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import type { Row } from '@/data/records/base/rows';
import { CredentialKind } from '@/data/secure/appCredentials';
import { SecureStorageService } from '@/data/secure/secureStorage';
import { getSyncEngine } from '@/remote/sync/models/models';
import { progressCard } from '../flow/progressCard';
import { MIA, startTestCards, type TestCards } from '../testing/cardServices';
import { givenCard } from '../testing/records';

const past = new Date(Date.now() - 60_000);
const future = new Date(Date.now() + 60_000);

let app: TestCards;
beforeEach(async () => {
  app = await startTestCards();
});

const given = (data: Row) => givenCard(app.database, { personId: MIA, masterId: 'pair', ...data });
const idsOf = (type: string) => [...app.database.objects<{ id: string }>(type)].map(({ id }) => id);

describe('adding a card', () => {
  it('makes one that waits, also of two taps', async () => {
    const [card, again] = await Promise.all([app.cards.addCard('pair'), app.cards.addCard('pair')]);
    expect(card).toMatchObject({ displayName: 'New Card', state: 'pending', preIssued: false });
    expect(again.id).toBe(card.id);
  });

  it('brings a hidden one back instead, but none that was deleted', async () => {
    const hidden = given({ id: 'hidden', hiddenAt: past });
    given({ id: 'deleted', hiddenAt: past, deletedAt: past });
    const details = { cardId: 'hidden', restored: true };
    await expect(app.cards.addCard('pair')).rejects.toMatchObject({ code: 'card_maximum_limit', details });
    expect(hidden.hiddenAt).toBeNull();
    await app.cardRepository.delete('hidden');
    expect(await app.cards.addCard('pair')).toMatchObject({ masterId: 'pair' });
  });

  it('refuses a second one', async () => {
    given({ id: 'held' });
    await expect(app.cards.addCard('pair')).rejects.toMatchObject({ details: { cardIds: ['held'] } });
    const details = { cardId: 'held' };
    await expect(app.cards.requestCard('pair', MIA)).rejects.toMatchObject({ code: 'card_maximum_limit', details });
    await expect(app.cards.createCard({ masterId: 'pair' })).rejects.toMatchObject({ code: 'validation_required' });
  });
});

it('asks the server before it says that the person may have a card', async () => {
  expect(await app.cards.requestCard('pair', MIA)).toMatchObject({ qualified: true, join: { quantity: 1 } });
  expect(app.backend.received('Cards.request')).toHaveLength(1);
});

it('tells of a change without its credentials, and of a deletion', async () => {
  const told = jest.fn();
  const stop = [Events.CARD_UPDATE, Events.CARD_DELETE].map((event) => globalEventEmitter.on(event, told));
  await app.cards.updateCard('sent', { displayName: 'Mia', credentials: { remote: { a: 1 } } }, { skipSync: true });
  await app.cards.deleteCard('sent');
  expect(told.mock.calls).toEqual([
    [{ cardId: 'sent', changes: { displayName: 'Mia' } }],
    [{ cardId: 'sent', personId: MIA, masterId: 'club' }],
  ]);
  await expect(app.cards.updateCard('sent', {})).rejects.toMatchObject({ code: 'card_not_found' });
  for (const end of stop) end();
});

it('lets cards begin and go when their time has come', async () => {
  given({ id: 'begins', state: 'pending', activeTime: past, when: { accepted: past } });
  given({ id: 'waits', state: 'pending', activeTime: future });
  given({ id: 'ends soon', state: 'pending', activeTime: past, purgeTime: future });
  given({ id: 'ended', purgeTime: past });
  await app.cards.refreshState();
  const cards = await app.cards.getCards({ masterId: 'pair' });
  expect(Object.fromEntries(cards.map(({ id, state }) => [id, state]))).toEqual({
    begins: 'active',
    waits: 'pending',
    'ends soon': 'pending',
  });
  expect((await app.cards.getCard('begins'))?.when).toMatchObject({ issued: past, accepted: past });
});

it('waits for the end of a synchronisation that began too early, and runs another', async () => {
  app.backend.faults.add({ call: 'Sync.sync.card', times: 1, fault: { kind: 'delay', ms: 50, when: 'after' } });
  const early = getSyncEngine().sync('Card');
  await until(() => app.backend.received('Sync.sync.card').length >= 2);
  app.backend.records.put({ id: 'late', _model: 'card', masterId: 'pair', personId: MIA }, MIA);
  await app.cards.syncNow('Card');
  expect(idsOf('Card')).toContain('late');
  await early;
});

it('brings the program and the stores of a new card, once for all that is told of it', async () => {
  app.database.write(() => app.database.delete(app.database.objects('CardMaster').filtered('id == "club"')));
  const asked = () => app.backend.received('Sync.fetch.cardmaster').length;
  const before = asked();
  const news = { cardId: 'sent', personId: MIA, masterId: 'club' };
  // The same reply can name a deleted card of the program first.
  globalEventEmitter.emit(Events.CARD_CREATED, { ...news, cardId: 'deleted' });
  for (let time = 0; time < 3; time += 1) globalEventEmitter.emit(Events.CARD_CREATED, news);
  globalEventEmitter.emit(Events.CARD_CREATED, { ...news, cardId: 'gone', masterId: 'pair' });
  await until(() => idsOf('Place').length);
  expect(idsOf('CardMaster')).toContain('club');
  expect(asked() - before).toBe(1);
});

it('merges credentials from the program to the card, and reads what the token allows', async () => {
  const token = `x.${btoa(JSON.stringify({ user: { widgets: ['till', 7] } }))}.x`;
  await SecureStorageService.setMerchantCredential('club', 'remote', {
    orvik: { Authorization: 'brand', tenant: 'a' },
  });
  await SecureStorageService.setCardCredential('sent', 'remote', { orvik: { Authorization: `Bearer ${token}` } });
  const credentials = { Authorization: `Bearer ${token}`, tenant: 'a' };
  expect(await app.cards.getCredentials('sent', CredentialKind.REMOTE, 'orvik')).toEqual(credentials);
  expect(await app.cards.getCredentials('none', CredentialKind.REMOTE)).toEqual({});
  expect(await app.cards.getCardACL('sent')).toEqual(['till']);
  expect(await app.cards.getCardACL('none')).toEqual([]);
});

it('introduces a card that was sent', async () => {
  const candidate = await app.cardRepository.nextEngage('sent');
  if (!candidate) throw new Error('A card waits');
  expect(await app.cards.prepareEngage(candidate)).toMatchObject({ cardId: 'sent', avatarName: 'club' });
});

it('moves a card one step on, however often it is told so meanwhile', async () => {
  const progressed = jest.fn();
  const stop = globalEventEmitter.on(Events.CARD_FLOW_PROGRESSED, progressed);
  await Promise.all([progressCard('sent'), progressCard('sent')]);
  expect(progressed.mock.calls).toEqual([[{ cardId: 'sent', previousStep: undefined, currentStep: 'register' }]]);
  given({ id: 'plain' });
  await expect(progressCard('plain')).rejects.toThrow('Card has no flow to progress');
  stop();
});
