import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import type { Row } from '@/data/records/base/rows';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { CredentialKind } from '@/data/secure/appCredentials';
import { SecureStorageService } from '@/data/secure/secureStorage';
import { getSyncEngine } from '@/remote/sync/models/models';
import { progressCard } from '../flow/progressCard';
import { MIA, startTestCards, type TestCards } from '../testing/cardServices';
import { givenCard, givenMaster } from '../testing/records';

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

it('begins a card with the code that its holder got, one step on', async () => {
  const activated = jest.fn();
  const stop = globalEventEmitter.on(Events.CARD_ACTIVATED, activated);
  const mobile = '6581234567';
  await app.cards.requestActivation('sent', mobile, 'en');
  const code = () => app.backend.codes.latestFor(mobile) ?? '';
  await expect(app.cards.activateCardWithCode('sent', `x${code()}`, mobile, 'Mia')).rejects.toMatchObject({
    code: 'account_vcode_invalid',
  });
  expect(activated).not.toHaveBeenCalled();
  await app.cards.activateCardWithCode('sent', code(), mobile, 'Mia');
  expect(await app.cards.getCard('sent')).toMatchObject({ state: 'active', flow: { at: 0 } });
  expect(activated.mock.calls).toEqual([[expect.objectContaining({ cardId: 'sent', source: 'user' })]]);
  stop();
});

it('tells the server that cards have arrived, and brings them up to date', async () => {
  await app.cards.fetchCards(['sent', 'none']);
  expect((await app.cards.getCard('sent'))?.when?.received).toBeTruthy();
});

it('finds the card of a program that can be used, and who is a member', async () => {
  given({ id: 'ended', endTime: past, createdAt: future });
  expect(await app.cards.getCardByMasterId('pair')).toMatchObject({ id: 'ended' });
  expect(await app.cards.hasMembership(['pair'], MIA)).toBe(false);
  given({ id: 'good' });
  expect(await app.cards.getCardByMasterId('pair')).toMatchObject({ id: 'good' });
  expect(await app.cards.getCardByMasterId('none')).toBeNull();
  const memberships = [['pair'], ['none'], []].map((ids) => app.cards.hasMembership(ids, MIA));
  expect(await Promise.all(memberships)).toEqual([true, false, true]);
  expect(await app.cards.getActiveCards(MIA, 1)).toHaveLength(1);
});

it('organises a wallet by its size', async () => {
  expect([19, 20, 29, 30].map(app.cards.getCardUIMode)).toEqual(['simple', 'categories', 'categories', 'advanced']);
  const tags = { category: ['food'] };
  givenMaster(app.database, { id: 'cafe', tags });
  // The one that was sent to her is not in the wallet yet.
  for (let card = 0; card < 19; card += 1) given({ masterId: 'cafe' });
  given({ masterId: 'cafe', deletedAt: past });
  const small = await app.cards.getCardOrganization(MIA);
  expect(small).toMatchObject({ mode: 'simple', cardCount: 19 });
  expect(small).not.toHaveProperty('categories');
  given({ masterId: 'cafe' });
  const { categories } = await app.cards.getCardOrganization(MIA);
  expect(categories?.map(({ category }) => category)).toEqual(['food']);
});

describe('card programs', () => {
  const told = jest.fn();
  const { CARDMASTER_DISCOVERY_COMPLETED, CARDMASTER_HIDDEN_CARDS_SEARCHED, CARD_RESTORED } = Events;

  it('offers those that are for everybody, by merchant and stores', async () => {
    const offered = { discover: { enabled: true }, features: { managed: true } };
    givenMaster(app.database, { id: 'tea', ...offered, merchantId: 'shop', placeListIds: ['north'] });
    givenMaster(app.database, { id: 'rice', ...offered, placeListIds: ['north'] });
    const stop = globalEventEmitter.on(CARDMASTER_DISCOVERY_COMPLETED, told);
    const find = async (context: object) =>
      (await app.cardMasterService.discoverCardMasters(context)).map(({ id }) => id);
    expect(await find({ masterIds: ['rice', 'tea', 'club'] })).toEqual(['rice', 'tea']);
    expect(await find({ merchantIds: ['shop'], placeListIds: ['north'] })).toEqual(['tea']);
    expect(told).toHaveBeenLastCalledWith(expect.objectContaining({ discoverableCount: 1, totalCount: 2 }));
    stop();
  });

  it('brings back a card that was put away, if it can still be used', async () => {
    given({ id: 'away', hiddenAt: past });
    given({ id: 'ended', hiddenAt: past, endTime: past });
    given({ id: 'deleted', hiddenAt: past, deletedAt: past });
    given({ id: 'pending', hiddenAt: past, state: 'pending' });
    const stops = [CARDMASTER_HIDDEN_CARDS_SEARCHED, CARD_RESTORED].map((event) => globalEventEmitter.on(event, told));
    told.mockClear();
    const [hidden, ...others] = await app.cardMasterService.findHiddenCards(['pair']);
    expect([hidden?.id, others]).toEqual(['away', []]);
    expect(await hidden?.restore()).toMatchObject({ hiddenAt: null });
    expect(told.mock.calls).toMatchObject([[{ hiddenCardsFound: 1 }], [{ cardId: 'away', masterId: 'pair' }]]);
    for (const stop of stops) stop();
  });

  it('knows the step of a card, and moves it to another', async () => {
    const { cardMasterService: programs } = app;
    expect(await programs.getCurrentStep('sent')).toBe('register');
    await programs.setStep('sent', 'done');
    expect(await programs.getCurrentStep('sent')).toBe('done');
    await expect(programs.setStep('sent', 'payment')).rejects.toMatchObject({
      code: 'CARDMASTER_QUERY_FAILED',
      message: 'Failed to transition step: Step payment not found in flow',
    });
    expect(await programs.getCurrentStep('none')).toBe('done');
    const features = { pay2Join: true } as CardMaster['features'];
    const steps = ['payment', 'register', 'shareoruse', 'done'];
    expect(programs.getStepFlow({ features, sharePolicies: [{}] as CardMaster['sharePolicies'] })).toEqual(steps);
    expect(await programs.findByCardId('sent')).toMatchObject({ id: 'club' });
    await expect(programs.findByCardId('')).rejects.toMatchObject({ code: 'CARDMASTER_NOT_FOUND' });
  });

  it('fetches a program once for all who want it fresh', async () => {
    const asked = () => app.backend.received('Sync.fetch.cardmaster').length;
    const before = asked();
    await Promise.all([
      app.cardMasterService.refreshCardMaster('club'),
      app.cardMasterService.refreshCardMaster('club'),
    ]);
    expect(asked() - before).toBe(1);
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

it.each<{ what: string; since: Row; isKept: boolean }>([
  { what: 'nothing', since: {}, isKept: false },
  { what: 'less money', since: { storedValue: { balance: 1 } }, isKept: false },
  { what: 'more money', since: { storedValue: { balance: 50 } }, isKept: true },
  { what: 'another year', since: { endTime: future.toISOString() }, isKept: true },
])('has a card deleted at once, unless another phone has brought it $what', async ({ since, isKept }) => {
  const put = (row: Row) => app.backend.records.put({ id: 'own', _model: 'card', ...row }, MIA);
  const when = { issued: past.toISOString(), accepted: past.toISOString() };
  put({ masterId: 'club', personId: MIA, state: 'active', when, storedValue: { balance: 5 } });
  await getSyncEngine().sync('Card');
  put(since);
  const refused = jest.fn();
  const stop = globalEventEmitter.on(Events.CARD_DELETE_REFUSED, refused);
  const uploads = () => app.backend.received('Sync.sync.card').length;
  const before = uploads();
  await app.cards.deleteCard('own');
  await until(() => uploads() > before);
  await getSyncEngine().sync('Card', { force: true });
  stop();
  expect(Boolean(app.backend.records.find('card', 'own')?.row.deletedAt)).toBe(!isKept);
  expect((await app.cardRepository.findById('own')) !== null).toBe(isKept);
  expect(refused.mock.calls).toEqual(isKept ? [[{ cardId: 'own' }]] : []);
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
