import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { MIA, startTestCards, type TestCards } from '../testing/cardServices';

const FORM = {};
let app: TestCards;
let failed: jest.Mock;
let stop: () => void;

beforeEach(async () => {
  app = await startTestCards();
  failed = jest.fn();
  stop = globalEventEmitter.on(Events.CARD_REGISTRATION_FAILED, failed);
});
afterEach(() => stop());

const register = (masterId = 'pair', sync = {}) => app.cards.registerCard(masterId, MIA, FORM, {}, sync);
const cardsOnServer = (masterId: string) =>
  app.backend.records.live('card', MIA).filter((row) => row.masterId === masterId);

it('answers with the new card, and synchronises when its flight has ended', async () => {
  const requested = jest.fn();
  const forget = globalEventEmitter.on(Events.SYNC_MODEL_REQUESTED, requested);
  const card = await register('pair', { deferSync: true, deferUntilEvent: Events.UI_MORPH_COMPLETED });
  expect(card).toMatchObject({ masterId: 'pair', personId: MIA, state: 'active' });
  expect(requested).not.toHaveBeenCalled();
  globalEventEmitter.emit(Events.UI_MORPH_COMPLETED, { cardId: card.id });
  expect(requested).toHaveBeenCalledWith({ models: 'Card' });
  forget();
});

it('makes one member of two presses, and another one of a third', async () => {
  const [first, second] = await Promise.all([register(), register()]);
  expect(second.id).toBe(first.id);
  expect((await register()).id).not.toBe(first.id);
  expect(cardsOnServer('pair')).toHaveLength(2);
});

it('succeeds when only the answer was lost', async () => {
  app.backend.faults.add({ call: 'Cards.register', times: 2, fault: { kind: 'drop', when: 'after' } });
  const card = await register();
  expect(cardsOnServer('pair')).toMatchObject([{ id: card.id }]);
  expect(await app.cards.registerIssuedCard('sent', FORM)).toMatchObject({
    id: 'sent',
    when: { registered: expect.any(Date) },
  });
  expect(failed).not.toHaveBeenCalled();
});

it('finds the card of a reply that did not bring it', async () => {
  const { call } = app.service;
  jest.spyOn(app.service, 'call').mockImplementationOnce(async (...request) => {
    const reply = await call.apply(app.service, request);
    app.database.write(() => app.database.delete(app.database.objects('Card').filtered('id != "sent"')));
    return reply;
  });
  expect(await register('pair', { deferSync: true })).toMatchObject({ masterId: 'pair' });
});

it('says why when there is no card', async () => {
  await register();
  await register();
  await expect(register()).rejects.toMatchObject({ code: 'card_maximum_limit' });
  app.backend.faults.add({ call: 'Cards.registerIssued', fault: { kind: 'drop', when: 'before' } });
  await expect(app.cards.registerIssuedCard('sent', FORM)).rejects.toMatchObject({ code: 'network_offline' });
  expect(failed.mock.calls).toEqual([
    [expect.objectContaining({ masterId: 'pair', personId: MIA, errorCode: 'card_maximum_limit' })],
    [expect.objectContaining({ cardId: 'sent', errorCode: 'network_offline' })],
  ]);
});
