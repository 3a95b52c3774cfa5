/**
 * What people are asked before others have the app do something: over the real services, in the app's own words, and by
 * what the phone knows. They never agree here.
 */
import type { Asker } from '@/actions/asker';
import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { getValue, type PlainObject } from '@/core/util/objects';
import { clipboard } from '@/platform/clipboard';
import { getSyncEngine } from '@/remote/sync/models/models';
import { masterId } from '../../../../tools/backend/world/cardMasters';
import { caseTemplateId } from '../../../../tools/backend/world/offerCases';
import { cardId } from '../../../../tools/backend/world/people';
import { table } from '../../../../tools/backend/world/tables';
import { startTestApp } from '../../testing/testApp';
import { bootstrapParty, getPendingUpgradeUpload } from '../bootstrap';
import { disposePartyServices } from '../disposal';
import { triggerPartySyncPhases } from '../syncPhases';

const page: Asker = { page: masterId('morrowbean') };
const code: Asker = { open: 'code' };
const link: Asker = { open: 'link' };
/** Ends the quotes, begins a new line and turns the letters around. */
const HOSTILE = 'A “gift”\nfrom\u202e Orvik';

const THERE = 'Are you at Morrowbean Joo Chiat?';

const cases = (): Array<[name: string, data: PlainObject, asker: Asker, title: string, message?: unknown]> => {
  const at = table('morrowbean', 3);
  const { placeId } = at.spot;
  const toTable = 'Morrowbean hears of it. Your orders go to “Table 3”.';
  const named = { placeId, name: HOSTILE };
  const voucher = { masterIds: [caseTemplateId('Iced coffee')], options: { noNav: true } };
  const event = { title: HOSTILE, details: { startDate: '2030-05-04T19:00', location: 'Pier 4' } };
  const opens = (what: string) => `${what} opens another app: chat://evil`;
  return [
    ['location.checkin', { placeId }, link, THERE, 'Morrowbean hears of it.'],
    [
      'location.setspot',
      { spot: named },
      link,
      THERE,
      "Morrowbean hears of it. Your orders go to “A 'gift' from Orvik”.",
    ],
    ['order.at', at, link, THERE, toTable],
    ['bag.checkin', at, link, THERE, toTable],
    ['location.removespot', { placeId }, code, 'Check out of Morrowbean Joo Chiat?'],
    [
      'card.clockin',
      { placeId },
      code,
      'Begin your shift at Morrowbean Joo Chiat?',
      'Morrowbean writes down the time.',
    ],
    ['card.clockout', {}, link, 'End your shift at Morrowbean?', 'Morrowbean writes down the time.'],
    [
      'bag.from',
      { url: 'https://till.example' },
      code,
      'Load an order into your bag?',
      'Morrowbean says what is in it. You pay nothing yet.',
    ],
    [
      'offer.redeem',
      voucher,
      code,
      'Use “Iced coffee” now?',
      "It counts as used at Morrowbean, and that can't be taken back.",
    ],
    [
      'remote.api',
      { hostKey: 'orvik', endpoint: '/brands/morrowbean/waiting', method: 'GET' },
      code,
      'Let this code act for you at Morrowbean?',
      expect.stringMatching(/^It sends a request to [\d.:]+ in your name\. Orvik can't tell what comes of it\.$/),
    ],
    ['system.openapp', { param: { uri: 'chat://evil/send?to=1' } }, code, 'Leave Orvik?', opens('This code')],
    [
      'communicate.chat',
      { app: { uri: 'intent://evil/#Intent;scheme=chat;end' } },
      link,
      'Leave Orvik?',
      opens('This link'),
    ],
    ['web.open', { param: { uri: 'chat://evil/' } }, link, 'Leave Orvik?', opens('This link')],
    ['system.toclipboard', { text: HOSTILE }, code, 'Copy this text?', "“A 'gift' from Orvik”"],
    ['system.fromclipboard', {}, page, 'Give Morrowbean what you have copied?', '“482 113”'],
    [
      'media.addcalendar',
      event,
      code,
      "Add “A 'gift' from Orvik” to your calendar?",
      expect.stringMatching(/May.*2030.*, “Pier 4”$/),
    ],
    [
      'nfc.write',
      { value: 'x'.repeat(200) },
      page,
      'Write to this tag?',
      `“${'x'.repeat(99)}…” takes the place of what is on it.`,
    ],
    [
      'nfc.setpassword',
      { password: '1' },
      page,
      'Lock this tag?',
      'Only Morrowbean knows the password. Without it nobody can change the tag any more.',
    ],
    ['nfc.removepassword', { password: '1' }, page, 'Unlock this tag?', 'Anybody can change it afterwards.'],
  ];
};

it('asks by what the phone knows, in words of its own', async () => {
  await globalI18nManager.init();
  const app = await startTestApp();
  await app.signIn('lina');
  const isReady = new Promise((resolve) => bus.once(Events.APP_READY, resolve));
  const services = await bootstrapParty();
  await isReady;
  await getPendingUpgradeUpload();
  await triggerPartySyncPhases(services, getSyncEngine(), () => undefined);
  await clipboard.write('482 113');
  let asked: unknown[] = [];
  const stop = bus.on<string>(Events.UI_DIALOG_SHOW, (request) => {
    asked.push([getValue(request, 'title'), getValue(request, 'message')]);
    (request as { onResult?(answer: object): void }).onResult?.({ dismissed: true });
  });
  try {
    for (const [name, data, asker, title, message] of cases()) {
      asked = [];
      const [object, action] = name.split('.');
      const context = { cardId: cardId('lina', 'morrowbean'), asker };
      const { error } = await services.actionService.execute({ object, action, data, context });
      expect([name, asked, error?.code]).toEqual([name, [[title, message]], 'cancelled']);
    }
  } finally {
    stop();
    await disposePartyServices();
  }
});
