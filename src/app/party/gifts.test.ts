/** What the server leaves on the phone for a person, and what becomes of it when the way back is cut. */

import { errMessage } from '@/core/errors/userMessage';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { translate } from '@/core/i18n/translate';
import type { PartyServices } from '@/core/services';
import { delay } from '@/core/util/timing';
import type { EngagementRequest } from '@/engagement/service/engagement';
import { standIns } from '@/platform/standIns';
import { getSyncEngine } from '@/remote/sync/models/models';
import type { Fault } from '../../../tools/backend/http/faults';
import { masterId } from '../../../tools/backend/world/cardMasters';
import { offerTemplateId } from '../../../tools/backend/world/offers';
import { cardId, personId } from '../../../tools/backend/world/people';
import { startTestApp, type TestApp } from '../testing/testApp';
import { bootstrapParty } from './bootstrap';
import { disposePartyServices } from './disposal';

const GIFT = 'a'.repeat(24);
const ask = {
  object: 'offer',
  action: 'request',
  data: {
    masterId: masterId('ostrella'),
    cardId: cardId('mira', 'ostrella'),
    id: offerTemplateId('ostrella', 'Birthday slice'),
  },
};

let app: TestApp;
let services: PartyServices;
let stops: ReadonlyArray<() => void>;

beforeEach(async () => {
  app = await startTestApp();
  await app.signIn('mira');
  services = await bootstrapParty();
  for (const model of ['Person', 'CardMaster', 'Card'] as const) await getSyncEngine().sync(model);
  const nobodyLooks = ({ onOutcome }: EngagementRequest) => onOutcome?.('void');
  stops = [
    globalEventEmitter.on(Events.ENGAGEMENT_READY, nobodyLooks),
    services.engageService.signalPartyReady(() => false),
  ];
});
afterEach(async () => {
  for (const stop of stops) stop();
  await disposePartyServices();
});

/** Has the server leave an action for Mira, and the phone fetch it. */
async function leave(data: object): Promise<void> {
  const row = { id: GIFT, _model: 'action', object: 'engage', action: 'action', personId: personId('mira'), data };
  app.backend.records.put(row, personId('mira'));
  await getSyncEngine().sync('Action');
}

/** As often as it takes until the action has had its turn. */
async function take(): Promise<void> {
  globalEventEmitter.emit(Events.PARTY_CARD_RESTORATION_COMPLETED, { personId: personId('mira') });
  const about = { object: 'engage', id: GIFT };
  for (let tries = 0; tries < 100; tries += 1) {
    if ((await services.engageService.nextEngage('*', { about })).success) return;
    await delay(10);
  }
  throw new Error('It never had its turn');
}

const isWaiting = async () => (await services.actionRepository.findById(GIFT)) !== null;
const asked = () => app.backend.received('Offer.request').length;

const DOWN: Fault = { kind: 'status', status: 503, code: 'system_error', retryAfterSeconds: 0 };
const REFUSED: Fault = { kind: 'status', status: 409, code: 'offer_fully_issued' };
const fail = (fault: Fault) => app.backend.faults.add({ call: 'Offer.request', fault });

it.each([
  ['alone', ask],
  ['in another action', { object: 'engage', action: 'action', data: ask }],
  ['in a chain', { object: 'offer', action: 'request', data: {}, actions: [{ ...ask, key: 'gift' }] }],
])('keeps a gift while the server is down: %s', async (_where, action) => {
  await leave(action);
  fail(DOWN);
  await take();
  expect([await isWaiting(), asked() > 0]).toEqual([true, true]);
  app.backend.faults.clear();
  await take();
  expect(await isWaiting()).toBe(false);
  expect(await services.offerService.findByMasterIds([ask.data.id])).not.toEqual([]);
});

it('keeps a gift while there is no network', async () => {
  await leave(ask);
  standIns.goOffline();
  const told = jest.fn();
  const stop = globalEventEmitter.on(Events.UI_NETWORK_REQUIRED, told);
  await take();
  stop();
  expect([await isWaiting(), asked(), told.mock.calls]).toEqual([true, 0, []]);
  standIns.goOnline();
  await take();
  expect([await isWaiting(), asked()]).toEqual([false, 1]);
});

it('keeps a gift when the line breaks', async () => {
  await leave(ask);
  fail({ kind: 'drop', when: 'before' });
  // The client waits for seconds before it gives up.
  const later = globalThis.setTimeout;
  const hurry = (work: () => void, ms = 0) => later(work, Math.min(ms, 50));
  const clock = jest.spyOn(globalThis, 'setTimeout').mockImplementation(hurry as typeof setTimeout);
  await take();
  clock.mockRestore();
  expect([await isWaiting(), asked() > 0]).toEqual([true, true]);
});

it('is done with a gift that the server refuses', async () => {
  await leave(ask);
  fail(REFUSED);
  await take();
  expect([await isWaiting(), asked()]).toEqual([false, 1]);
});

it('has an action that asks for it tried again by one alone, until the server has decided', async () => {
  await leave({ ...ask, options: { deferOnFailure: true } });
  fail(DOWN);
  await take();
  const kept = async () => (await services.actionRepository.findStoredRuns()).length;
  expect([await isWaiting(), await kept()]).toEqual([false, 1]);
  expect([await services.actionService.processDeferredActions(), await kept()]).toEqual([0, 1]);
  app.backend.faults.clear();
  fail(REFUSED);
  expect([await services.actionService.processDeferredActions(), await kept()]).toEqual([1, 0]);
});

it('tells people the reason of the server, not that of the command', async () => {
  await globalI18nManager.init();
  fail(REFUSED);
  const { error } = await services.actionService.execute(ask);
  expect(errMessage(error)).toBe(translate('err.offer_fully_issued'));
});
