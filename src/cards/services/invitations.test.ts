import { AppError } from '@/core/errors/appError';
import { NETWORK } from '@/core/errors/codes';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { getField } from '@/core/util/objects';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { getSyncEngine } from '@/remote/sync/models/models';
import { type DeferredOperations, setDeferredOperations } from '@/settings/deferredOperations';
import { MIA, startTestCards, type TestCards } from '../testing/cardServices';

const at = new Date('2026-02-03T04:05:06Z');
const offline = new AppError({ code: NETWORK.NETWORK_OFFLINE });

let app: TestCards;
const deferred = jest.fn((..._operation: Parameters<DeferredOperations['add']>) => 'operation');
let published: Array<[event: string, data: unknown]>;
let stop: Array<() => void>;

beforeAll(() => globalI18nManager.init());
beforeEach(async () => {
  app = await startTestCards();
  deferred.mockClear();
  setDeferredOperations({ add: deferred });
  published = [];
  const events = [Events.CARD_ACCEPT, Events.CARD_DECLINE, Events.UI_DIALOG_SHOW, Events.SYSTEM_ERROR];
  stop = events.map((event) => globalEventEmitter.on(event, (data) => published.push([event, data])));
});
afterEach(() => {
  for (const end of stop) end();
  setDeferredOperations(null);
});

it('accepts a card, which then stands at its first step', async () => {
  expect(await app.cards.acceptCard('sent', at)).toEqual({ cardId: 'sent', outcome: 'accepted', acceptedAt: at });
  expect((await app.cardRepository.findById('sent'))?.flow).toEqual({ steps: ['register', 'done'], at: 0 });
  expect(published).toEqual([[Events.CARD_ACCEPT, { cardId: 'sent' }]]);
});

it('keeps when a card was used last here, and that the person knows of it, whatever the server has', async () => {
  const local = async () => {
    const card = await app.cardRepository.findById('sent');
    return [card?._lastUsed, card?.when?.notified];
  };
  const put = (row: object) => app.backend.records.put({ id: 'sent', _model: 'card', ...row }, MIA);
  put({ _lastUsed: '2025-01-01T00:00:00Z' });
  app.cardRepository.markUsed('sent', at);
  await app.cards.markCardsAsNotified(['sent'], at);
  await app.cards.acceptCard('sent');
  expect(await local()).toEqual([at, at]);
  put({ displayName: 'From the till' });
  await getSyncEngine().sync('Card');
  expect(await local()).toEqual([at, at]);
});

it('declines a card, which is gone then', async () => {
  expect(await app.cards.declineCard('sent')).toEqual({ cardId: 'sent', outcome: 'declined' });
  expect(await app.cardRepository.findById('sent')).toBeNull();
});

it('keeps an answer for the network, once, and nothing for the next person', async () => {
  jest.spyOn(app.service, 'call').mockRejectedValue(offline);
  await expect(app.cards.acceptCard('sent', at, { deferOnFailure: false })).rejects.toBe(offline);
  await expect(app.cards.declineCard('sent', at)).rejects.toBe(offline);
  const late = app.cards.acceptCard('sent', at);
  app.cards.dispose();
  await expect(late).rejects.toBe(offline);
  expect(deferred.mock.calls).toMatchObject([['cards_decline', { id: 'sent', at: at.getTime() }, {}]]);
});

it('asks once and keeps the answer while the phone has no network', async () => {
  const network = jest.spyOn(NetworkMonitor, 'isNetworkAvailable').mockReturnValue(false);
  app.backend.faults.add({ call: 'Cards.accept', times: 9, fault: { kind: 'drop', when: 'before' } });
  await expect(app.cards.acceptCard('sent', at)).rejects.toMatchObject({ code: 'network_offline' });
  network.mockRestore();
  expect([app.backend.received('Cards.accept').length, deferred.mock.calls.length]).toEqual([1, 1]);
});

it('tells the person of a card that was taken back, and leads away from it', async () => {
  const sync = [{ id: 'sent', _model: 'card', deletedAt: at.toISOString() }];
  const refusal = { kind: 'status', status: 409, code: 'share_recalled', details: { sync } } as const;
  app.backend.faults.add({ call: 'Cards.accept', fault: refusal });
  expect(await app.cards.acceptCard('sent')).toEqual({ cardId: 'sent', outcome: 'recalled' });
  expect(await app.cardRepository.findById('sent')).toBeNull();
  expect(published).toEqual([
    [Events.UI_DIALOG_SHOW, expect.objectContaining({ title: 'Card cancelled', cancelable: false })],
  ]);

  const led = jest.fn();
  stop.push(globalEventEmitter.on(Events.NAVIGATION_REQUESTED, led));
  const press = getField(published[0]?.[1], 'buttons.0', 'object')?.onPress;
  if (typeof press === 'function') press();
  expect(led).toHaveBeenCalledWith(expect.objectContaining({ route: 'MainApp', directNav: true }));
});

it('fails for a card that is not there, and says so', async () => {
  await expect(app.cards.acceptCard('none')).rejects.toMatchObject({ code: 'card_not_found' });
  expect(published).toEqual([[Events.SYSTEM_ERROR, expect.objectContaining({ feature: 'card' })]]);
});

describe('a card that the person was told of', () => {
  const isNotified = async () => (await app.cardRepository.findById('sent'))?.when;

  it('is known on the phone and by the server, without an upload', async () => {
    await app.cards.markNotified(['sent', 'none'], at);
    expect(await isNotified()).toMatchObject({ notified: at, issued: expect.any(Date) });
    expect(app.backend.records.find('card', 'sent')?.row.when).toMatchObject({ notified: at.toISOString() });
    expect(await app.cardRepository.findPendingSync()).toEqual([]);
  });

  it.each([
    ['without a network', offline],
    ['while the server is down', new AppError({ code: 'request_server_error', statusCode: 503 })],
  ])('is known %s, and reported later', async (_when, cause) => {
    jest.spyOn(app.service, 'call').mockRejectedValue(cause);
    await app.cards.markNotified(['sent'], at);
    expect(await isNotified()).toMatchObject({ notified: at });
    expect(deferred.mock.lastCall?.slice(0, 2)).toEqual(['cards_notified', { idList: ['sent'], at: at.getTime() }]);
  });
});
