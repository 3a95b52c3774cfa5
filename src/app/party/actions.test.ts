/** The way of an action through the real services, from the tap to the server and back. */

import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { PartyServices } from '@/core/services';
import { until } from '@/core/testing/until';
import { getSyncEngine } from '@/remote/sync/models/models';
import { masterId } from '../../../tools/backend/world/cardMasters';
import { intentId } from '../../../tools/backend/world/commands';
import { personId } from '../../../tools/backend/world/people';
import { startTestApp } from '../testing/testApp';
import { bootstrapParty } from './bootstrap';
import { disposePartyServices } from './disposal';

const FORM = {
  ...{ givenName: 'Noor', familyName: 'Haddad', gender: 'female', email: 'noor@mail.test', mobile: '6581234567' },
  ...{ birth: { year: 1990, month: 4, day: 2 }, policy: true },
};

let services: PartyServices;

beforeEach(async () => {
  const app = await startTestApp();
  await app.signIn('noor');
  services = await bootstrapParty();
  for (const model of ['Person', 'CardMaster', 'Card'] as const) await getSyncEngine().sync(model);
});
afterEach(disposePartyServices);

it('runs what a code is for when the person has joined the brand', async () => {
  const heard = jest.fn();
  const stops = [
    globalEventEmitter.on(Events.CARD_ZARBO_ACCEPT, heard),
    globalEventEmitter.on(Events.UI_DIALOG_SHOW, ({ title }) => heard(title)),
  ];
  const { actionService, cardService } = services;
  const intent = await actionService.fetchIntent(intentId('chain'));
  expect(await actionService.execute(intent)).toMatchObject({ success: true, data: { deferred: true } });
  const kettlewren = masterId('kettlewren');
  expect(heard.mock.calls).toMatchObject([[{ masterId: kettlewren, personId: personId('noor'), mode: 'add' }]]);

  await cardService.registerCard(kettlewren, personId('noor'), FORM);
  await until(() => heard.mock.calls.length > 1);
  expect(heard.mock.lastCall).toEqual(['Kettlewren']);
  for (const stop of stops) stop();
});
