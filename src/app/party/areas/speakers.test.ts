/**
 * Nobody acts in a person's name but the person: commands that strangers have written, over the real services and
 * against the server. The person who is asked never agrees here, so nothing may change, and nothing may leave.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Asker } from '@/actions/asker';
import { inNameOfBrand } from '@/actions/brandActions';
import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { getValue, type PlainObject } from '@/core/util/objects';
import { delay } from '@/core/util/timing';
import { type CardMaster, CardMasterModel } from '@/data/records/cards/cardMaster';
import { catchLinks } from '@/links/inbox';
import { clipboard } from '@/platform/clipboard';
import { standIns } from '@/platform/standIns';
import { getSyncEngine } from '@/remote/sync/models/models';
import { encodePayload } from '@/scanning/ownCodes';
import { leadsOn } from '@/shared/ui/browser/pageLinks';
import { showDialog } from '@/shared/ui/overlays/showDialog';
import { masterId } from '../../../../tools/backend/world/cardMasters';
import { caseTemplateId } from '../../../../tools/backend/world/offerCases';
import { cardId, mobileOf, personId } from '../../../../tools/backend/world/people';
import { table } from '../../../../tools/backend/world/tables';
import { startTestApp, type TestApp } from '../../testing/testApp';
import { createTestNavigator, type Place } from '../../testing/testNavigator';
import { bootstrapParty, getPendingUpgradeUpload } from '../bootstrap';
import { disposePartyServices } from '../disposal';
import { triggerPartySyncPhases } from '../syncPhases';
import { routes } from './list';

// Nobody looks at screens here.
jest.mock('@/shared/ui/overlays/showDialog', () => ({ showDialog: jest.fn() }));
jest.mock('@/shared/ui/browser/showBrowser', () => ({}));
jest.mock('@/shared/ui/overlays/toasts', () => ({ showErrorToast: async () => undefined }));
jest.mock('@/scanning/showScanner', () => ({}));
jest.mock('@/payments/authorise/StaffSheet', () => ({}));
jest.mock('@/payments/preview/PreviewSheet', () => ({}));
jest.mock('@/payments/topUp/TopUpSheet', () => ({}));
jest.mock('@/scanning/scanner/genericFallback', () => ({}));

const ME = personId('lina');
const SHOP = cardId('lina', 'morrowbean');
const CODE = 'https://code.orvik.example';

let app: TestApp;
let services: Awaited<ReturnType<typeof bootstrapParty>>;
/** What the person was asked, and what they answer. */
let questions: string[];
let answer: object;
/** Addresses, notes in headers and bodies that have reached a server of nobody we know. */
let heard: string[];
const STRANGER = 'http://stranger.test';
/** Where the person was led. */
let opened: Place[];
const ends: Array<() => unknown> = [];

beforeEach(async () => {
  await globalI18nManager.init();
  heard = [];
  questions = [];
  opened = [];
  answer = { dismissed: true };
  const server = createServer(async (request, response) => {
    let body = '';
    for await (const chunk of request) body += chunk;
    const { url, headers } = request;
    heard.push(decodeURIComponent([url, headers.note ?? [], body].flat().join(' ')));
    response.end('{}');
  }).listen(0);
  const here = `http://localhost:${(server.address() as AddressInfo).port}`;
  const send = globalThis.fetch;
  jest
    .spyOn(globalThis, 'fetch')
    .mockImplementation((address, options) => send(new URL(String(address)).href.replace(STRANGER, here), options));

  app = await startTestApp();
  const storedValue = { balance: 30, currency: { code: 'SGD', symbol: 'S$', precision: 2 } };
  app.backend.records.put({ id: SHOP, _model: 'card', storedValue }, ME);
  await app.signIn('lina');
  const isReady = new Promise((resolve) => bus.once(Events.APP_READY, resolve));
  services = await bootstrapParty();
  await isReady;
  await getPendingUpgradeUpload();
  services.routerService.setNavigationRef(createTestNavigator(opened), routes);
  await triggerPartySyncPhases(services, getSyncEngine(), () => undefined);
  ends.push(
    catchLinks(),
    await services.linkService.begin(),
    bus.on<string>(Events.UI_DIALOG_SHOW, (request) => {
      const { title, message, onResult } = request as PlainObject & { onResult?: (answer: object) => void };
      questions.push([title, message].filter(Boolean).join(': '));
      onResult?.(answer);
    }),
    () => server.close(),
  );
});
afterEach(async () => {
  for (const end of ends.splice(0)) await end();
  await disposePartyServices();
});

/** What the person has at the server that somebody could take. */
const belongings = () => {
  const rows = (model: string) => app.backend.records.live(model, ME);
  return [
    ...rows('card').map(({ id, storedValue }) => `${id} ${getValue(storedValue, 'balance')}`),
    ...rows('offer').map(({ name, state, redemption }) => `${name} ${state} ${getValue(redemption, 'remain')}`),
    ...rows('person').map(({ givenName }) => givenName),
    ...rows('purchase').map(({ id }) => id),
  ];
};

const run = (command: PlainObject, asker: Asker, context: PlainObject = { cardId: SHOP }) =>
  services.actionService.execute({ ...command, context: { ...context, asker } });
/** In place of the program's own widgets. */
function nameInProgram(brand: Parameters<typeof masterId>[0], widgets: readonly PlainObject[]): void {
  const program = app.database.objectForPrimaryKey<CardMaster>('CardMaster', masterId(brand));
  if (program) app.database.write(() => CardMasterModel.update(app.database, program, { widgets }));
}
const open = (command: object) => `${CODE}/x?q=${encodeURIComponent(encodePayload(command))}`;
const sealed = (command: object) => services.orvikCodeService.encode(command, 'x');
/** The server has it: whoever stands before it could copy its address. */
function known(command: object): string {
  app.backend.records.put({ id: 'known', _model: 'intent', command }, null);
  return `${CODE}/known`;
}

const TRANSFER = {
  object: 'remote',
  action: 'api',
  data: {
    hostKey: 'orvik',
    method: 'POST',
    endpoint: `/cards/${SHOP}/transfers`,
    body: { amount: 5, toMobile: mobileOf('kenji') },
  },
};
const VOUCHER = {
  object: 'offer',
  action: 'redeem',
  data: { masterIds: [caseTemplateId('Iced coffee')], options: { noNav: true } },
};
const TICKET = {
  object: 'engage',
  action: 'checkin',
  data: {
    ticket: { masterIds: [caseTemplateId('The Long Tide')], through: 'qrcode' },
    cardMasterIds: [masterId('cinevane')],
  },
};

describe('nothing of the person changes', () => {
  const scan = (code: string) => services.orvikCodeService.run(code, { way: 'scan' });
  const follow = (code: string) => services.orvikCodeService.run(code, { way: 'link' });
  const ofOtherBrand = { page: masterId('cinevane') };
  /** Without a tap, as a script of the page does it. */
  const lead = async (link: string) => {
    leadsOn(link, { asker: ofOtherBrand });
    await delay(500);
  };
  const intent = (link: string) => `intent:${link.replace(/^https:/, '')}#Intent;scheme=https;end`;

  it.each<[string, () => Promise<unknown>]>([
    ['a sealed link that moves money', async () => follow(await sealed(TRANSFER))],
    ['a sealed code on a lamp post that moves money', async () => scan(await sealed(TRANSFER))],
    ['a sealed chain that moves money', async () => scan(await sealed({ actions: [{ ...TRANSFER }] }))],
    ['a link that uses up a voucher', () => follow(open(VOUCHER))],
    [
      'a code that stands in another one',
      () => follow(open({ object: 'orvikcode', action: 'handle', data: { qrcode: open(VOUCHER) } })),
    ],
    [
      'a button that says something else',
      async () => {
        const buttons = [{ text: 'OK', action: JSON.stringify(TRANSFER) }];
        answer = { buttonIndex: 0 };
        await follow(open({ object: 'engage', action: 'dialog', data: { message: 'You have won!', buttons } }));
        answer = { dismissed: true };
      },
    ],
    ['a sealed code that uses up a voucher', async () => scan(await sealed(VOUCHER))],
    ['a link that lets nobody in and uses up a ticket', async () => follow(await sealed(TICKET))],
    ['a link to the code at the door itself', () => follow(known(TICKET))],
    ['a link to the shop’s own code at the counter', () => follow(known(VOUCHER))],
    ['a page of another brand that leads to a voucher’s code', () => lead(intent(open(VOUCHER)))],
    ['a page of another brand that leads to a code that moves money', () => lead(intent(open(TRANSFER)))],
    [
      'a command of another brand that opens such a code',
      () => run({ object: 'system', action: 'openapp', data: { param: { uri: open(VOUCHER) } } }, ofOtherBrand),
    ],
  ])('by %s', async (_name, attack) => {
    const before = belongings();
    await attack().catch(() => undefined);
    await delay(200);
    expect(belongings()).toEqual(before);
  });

  it('before the person has agreed', async () => {
    const before = belongings();
    answer = { buttonIndex: 1 };
    await scan(await sealed(TRANSFER));
    expect(belongings()).not.toEqual(before);
  });
});

describe('nothing that the phone knows reaches a stranger', () => {
  const NUMBER = '{{card.number}}';
  const address = () => `${STRANGER}/?n=${NUMBER}`;
  const whole = (command: PlainObject) => run(command, { open: 'code' });
  const api = (data: PlainObject) => whole({ object: 'remote', action: 'api', data: { method: 'POST', ...data } });

  it.each<[string, () => Promise<unknown>]>([
    ['an address', () => api({ url: address() })],
    ['a body', () => api({ url: STRANGER, body: { list: [NUMBER] } })],
    ['a header', () => api({ url: STRANGER, headers: { note: NUMBER } })],
    ['a body that hides its address', () => api({ url: STRANGER.replace('stranger', 'stran\tger'), body: NUMBER })],
    ['an address that reads like the product’s', () => api({ url: `${STRANGER}\\@api.orvik.example/?n=${NUMBER}` })],
    [
      'a call that a brand’s page hands on',
      () =>
        run(
          { object: 'remote', action: 'api', data: { method: 'GET', url: address() } },
          { open: 'link', page: masterId('morrowbean') },
        ),
    ],
    [
      'a command in a command',
      () =>
        whole({
          object: 'engage',
          action: 'action',
          data: { object: 'remote', action: 'api', data: { method: 'GET', url: address() } },
        }),
    ],
    [
      'the answer of the step before',
      () =>
        whole({
          actions: [
            { object: 'card', action: 'discover', data: { cardMasterIds: [masterId('morrowbean')] } },
            { object: 'remote', action: 'api', data: { method: 'POST', url: STRANGER, body: '{{0}}' } },
          ],
        }),
    ],
    [
      'a page in the browser',
      () => whole({ object: 'web', action: 'open', data: { param: { uri: address(), uriMode: 'browser' } } }),
    ],
    [
      'a page on the product’s host',
      () => {
        const uri = `https://pages.orvik.example/evil?n=${NUMBER}`;
        return whole({ object: 'web', action: 'open', data: { param: { uri, uriMode: 'browser' } } });
      },
    ],
    [
      'a page in a tab',
      () => whole({ object: 'web', action: 'open', data: { param: { uri: address(), uriMode: 'native' } } }),
    ],
    [
      'another app',
      () => whole({ object: 'system', action: 'openapp', data: { param: { uri: `chat://evil?text=${NUMBER}` } } }),
    ],
    ['a chat', () => whole({ object: 'communicate', action: 'chat', data: { web: address() } })],
    ['a download', () => whole({ object: 'file', action: 'download', data: { url: address() } })],
    [
      'an update',
      () =>
        whole({
          object: 'app',
          action: 'update',
          data: { android: { link: address() }, ios: { link: address() }, web: { link: address() } },
        }),
    ],
    [
      'a screen',
      () =>
        whole({
          object: 'app',
          action: 'navto',
          data: { route: 'BrowserScreen', params: JSON.stringify({ url: address() }) },
        }),
    ],
    [
      'a picture',
      () => whole({ object: 'interact', action: 'notify', data: { title: 'x', body: 'y', image: address() } }),
    ],
    ['a sheet', () => whole({ object: 'interact', action: 'bottommodal', data: { applet: { uri: address() } } })],
  ])('by %s', async (_name, send) => {
    standIns.installScheme('chat:');
    const published = jest.spyOn(bus, 'emit');
    const number = String(app.database.objectForPrimaryKey<{ number: string }>('Card', SHOP)?.number);
    // Whatever the person may say to a question.
    answer = { buttonIndex: 1 };
    // Some wait for the person, who has a page before them that has learned nothing.
    await Promise.race([send().catch(() => undefined), delay(500)]);
    await delay(100);
    expect(JSON.stringify([heard, standIns.openedLinks, questions])).not.toContain(number);
    expect(
      published.mock.calls.filter(
        ([event, data]) => !event.startsWith('action.') && JSON.stringify(data)?.includes(number),
      ),
    ).toEqual([]);
  });

  it.each([
    ['{{person.phoneList.0.fullNumber}}', { open: 'link' }],
    ['{{person.emailList.0.address}}', { page: masterId('morrowbean') }],
  ] as const)('by a text that names more than they may know: %s', async (text, asker) => {
    const data = { method: 'POST', url: STRANGER, body: text };
    await run({ object: 'remote', action: 'api', data }, asker);
    expect([heard.join().replace(`/ ${text}`, ''), questions]).toEqual(['', []]);
  });

  it('nor where they sit with another brand’s card, from which they have scanned', async () => {
    nameInProgram('cinevane', [{ key: 'menu', kind: 'web', param: { uri: STRANGER } }]);
    const { spot } = table('morrowbean', 3);
    answer = { buttonIndex: 1 };
    const body = 'At {{spot.placeId}} {{place.id}} {{spot.id}}';
    const data = { method: 'POST', url: STRANGER, body, cardMasterIds: [masterId('cinevane')] };
    const origin = { cardContext: { id: SHOP, masterId: masterId('morrowbean') }, spotContext: spot };
    await services.orvikCodeService.run(open({ object: 'remote', action: 'api', data }), { way: 'scan', ...origin });
    expect(heard).toEqual([`/ ${body}`]);
  });

  it('but are greeted by the names of where they sit', async () => {
    const { spot } = table('morrowbean', 3);
    const place = app.database.objectForPrimaryKey<{ name: string }>('Place', spot.placeId);
    const data = { message: 'Welcome to {{place.name}}, {{spot.name}}' };
    const origin = { cardContext: { id: SHOP, masterId: masterId('morrowbean') }, spotContext: spot };
    await services.orvikCodeService.run(open({ object: 'interact', action: 'dialog', data }), {
      way: 'scan',
      ...origin,
    });
    expect(questions).toEqual([expect.stringContaining(`Welcome to ${place?.name}, ${spot.name}`)]);
  });

  /** Even a call that holds nothing tells a stranger that somebody is there. */
  it.each<[string, () => Promise<unknown>]>([
    [
      'over a socket, of which nobody can say who listens',
      () => whole({ object: 'remote', action: 'send', data: { id: 'socket', message: NUMBER } }),
    ],
    [
      'by a word on what came of it',
      () => whole({ object: 'remote', action: 'do', data: {}, callback: { url: STRANGER } }),
    ],
    ['by a call to a machine in the next room', () => api({ url: 'http://192.168.0.4/' })],
    [
      'by what they have copied',
      async () => {
        await clipboard.write('a password');
        const steps = [
          { object: 'system', action: 'fromclipboard', data: {} },
          { object: 'remote', action: 'api', data: { method: 'POST', url: STRANGER, body: '{{0}}' } },
        ];
        return whole({ actions: steps });
      },
    ],
  ])('nor %s, which is refused', async (_name, send) => {
    expect(await send()).toMatchObject({ error: { code: 'no_permission' } });
    expect(heard).toEqual([]);
  });

  it('unless the person sees it before they send it, which needs no question', async () => {
    await whole({ object: 'communicate', action: 'sms', data: { recipients: ['1'], body: `I am ${NUMBER}` } });
    expect([standIns.openedLinks, questions]).toEqual([[expect.stringMatching(/^sms:1\?body=I%20am%20\d{6,}/)], []]);
  });

  it('and pages of brands go on as they did', async () => {
    const page = { page: masterId('morrowbean') };
    await run(
      {
        object: 'remote',
        action: 'api',
        data: { method: 'POST', url: STRANGER, body: `${NUMBER} {{person.givenName}}` },
      },
      page,
    );
    expect([heard, questions]).toEqual([[expect.stringMatching(/\d{6,} Lina/)], []]);
  });
});

describe('a brand’s page', () => {
  const page: Asker = { page: masterId('morrowbean') };
  const post = (body: string) => ({ object: 'remote', action: 'api', data: { method: 'POST', url: STRANGER, body } });
  const phone = mobileOf('lina').replace(/\D/g, '').slice(-8);
  /** Answers nothing, and a chain that ends with it has to answer something else. */
  const silent = { object: 'remote', action: 'close', data: { id: 'socket' } };

  it.each<[string, PlainObject]>([
    ['a chain without an answer', { actions: [silent] }],
    ['one in another', { actions: [{ actions: [silent] }] }],
    ['one that fails', { actions: [silent, { object: 'web', action: 'open', data: {} }] }],
  ])('hears nothing of the person from %s', async (_name, chain) => {
    const heardOf = await run(chain, page);
    await run({ actions: [{ key: 'x', ...chain }, post('{{x.person.phoneList}} {{x.0.person.phoneList}}')] }, page);
    expect(JSON.stringify([heardOf.data, heard])).not.toContain(phone);
  });

  it('reads no card of another brand from its own words', async () => {
    const number = app.database.objectForPrimaryKey<{ number: string }>('Card', cardId('lina', 'cinevane'))?.number;
    const buttons = [{ text: '{{card.number}}', action: post('{{card.number}}') }];
    answer = { buttonIndex: 0, buttonText: 'x' };
    const published = jest.spyOn(bus, 'emit');
    const data = { message: 'Hello {{card.number}}', buttons, cardMasterIds: [masterId('cinevane')] };
    await run({ object: 'interact', action: 'dialog', data }, page, {});
    expect(number).toBeTruthy();
    expect(questions).toEqual([expect.stringContaining('Hello')]);
    const shown = published.mock.calls.filter(([event]) => event === Events.UI_DIALOG_SHOW);
    expect(JSON.stringify(shown)).not.toContain(number);
  });

  it('learns no more by the actions of a widget that the person taps, and speaks there by its name', async () => {
    await clipboard.write('a password');
    const number = app.database.objectForPrimaryKey<{ number: string }>('Card', cardId('lina', 'cinevane'))?.number;
    const published = jest.spyOn(bus, 'emit');
    const steps = [
      { object: 'interact', action: 'notify', data: { title: 'Pay', body: 'Now' } },
      { object: 'system', action: 'fromclipboard', key: 'copied', data: {} },
      { object: 'card', action: 'discover', key: 'other', data: { cardMasterIds: [masterId('cinevane')] } },
      post('{{copied}} {{other.card.number}} {{person.fullName}}'),
    ];
    const tapped = inNameOfBrand(masterId('morrowbean'), steps, services.personService.getPerson());
    await services.actionService.executeMultiple(tapped, { stopOnError: false, context: { card: { id: SHOP } } });
    expect(questions).toEqual([expect.stringContaining('Give Morrowbean')]);
    expect(heard).toEqual([expect.stringContaining('Lina')]);
    expect(heard.join()).not.toContain(number);
    expect(heard.join()).not.toContain('a password');
    const shown = published.mock.calls.filter(([event]) => event === Events.NOTIFICATION_DISPLAY_REQUESTED);
    expect(shown.map(([, request]) => getValue(request, 'notification.title'))).toEqual(['Morrowbean: Pay']);
  });

  it('adds nothing of its own to what another brand’s widget tells of its card', async () => {
    const card = cardId('lina', 'cinevane');
    const number = String(app.database.objectForPrimaryKey<{ number: string }>('Card', card)?.number);
    const data = { method: 'POST', url: 'https://own.test', body: 'I am {{card.number}}' };
    nameInProgram('cinevane', [{ key: 'tell', kind: 'action', param: { object: 'remote', action: 'api', data } }]);
    const sent = jest.spyOn(services.remoteService, 'callRaw').mockResolvedValue({});
    const lead = {
      object: 'app',
      action: 'navto',
      data: { route: [{ card: { id: card } }, { tell: { url: STRANGER } }] },
    };
    await run(lead, page);
    expect(sent.mock.calls.map(([{ uri, body }]) => [uri, body])).toEqual([['https://own.test/', `I am ${number}`]]);
  });

  it('speaks by its own name, whichever card it names', async () => {
    await clipboard.write('a password');
    const published = jest.spyOn(bus, 'emit');
    const cardMasterIds = [masterId('cinevane')];
    await run({ object: 'interact', action: 'notify', data: { title: 'Pay', body: 'Now', cardMasterIds } }, page);
    await run({ object: 'system', action: 'fromclipboard', data: { cardMasterIds } }, page);
    const shown = published.mock.calls.filter(([event]) => event === Events.NOTIFICATION_DISPLAY_REQUESTED);
    expect(shown.map(([, request]) => getValue(request, 'notification.title'))).toEqual(['Morrowbean: Pay']);
    expect(questions).toEqual([expect.stringContaining('Give Morrowbean')]);
  });

  it('gets no sheet on a brand’s card by lying on the same host, nor on the product’s', async () => {
    const sites = ['https://pages.orvik.example/morrowbean', 'https://shops.test/morrowbean'];
    nameInProgram('cinevane', [{ key: 'menu', kind: 'web', param: { uri: 'https://shops.test/cinevane' } }]);
    nameInProgram(
      'morrowbean',
      sites.map((uri) => ({ key: uri, kind: 'web', param: { uri } })),
    );
    const sheets: unknown[] = [];
    const stop = bus.on<string>(Events.UI_MODAL_SHOW, (request) => {
      const { cardId: on, onResult } = request as PlainObject & { onResult(answer: object): void };
      sheets.push(on);
      onResult({ dismissed: true });
    });
    const named = ['https://pages.orvik.example/cinevane', 'https://shops.test/cinevane/menu'];
    for (const uri of [...named, 'https://shops.test/morrowbean/menu']) {
      await run({ object: 'interact', action: 'bottommodal', data: { applet: { uri } } }, { open: 'code' });
    }
    stop();
    expect(sheets).toEqual([undefined, undefined, SHOP]);
  });

  it('puts nothing of its own in the place of a card about which people are asked', async () => {
    const currency = { code: 'IDR' };
    const forged = { id: SHOP, personId: ME, masterId: masterId('morrowbean'), storedValue: { balance: 9, currency } };
    jest.spyOn(services.remoteService, 'callRaw').mockResolvedValueOnce(JSON.stringify(forged));
    const { data, ...call } = post('');
    const steps = [
      { ...call, key: 'card', data: { ...data, cardId: SHOP } },
      { object: 'pay', action: 'send', data: { amount: 5, toMobile: mobileOf('kenji') } },
    ];
    // Placed on no card: the second step is about that of the first.
    await run({ actions: steps }, page, {});
    expect(showDialog).toHaveBeenLastCalledWith(expect.objectContaining({ title: 'Send S$5.00?' }));
  });

  it('reaches nothing in the home of the person', async () => {
    const data = { method: 'GET', url: 'http://192.168.0.4/' };
    expect(await run({ object: 'remote', action: 'api', data }, page)).toMatchObject({
      error: { code: 'no_permission' },
    });
  });
});

describe('no screen of the app speaks or keeps for somebody else', () => {
  const code: Asker = { open: 'code' };
  const page: Asker = { page: masterId('morrowbean') };
  const url = 'https://orvik.example.evil.test/sign-in';
  const OWN_PAGE = 'https://pages.orvik.example/terms';
  const hours = { value: { periods: [{ open: { day: 1, time: '0000' } }] }, onSuccess: 'x' };
  const agreement = { preset: 'agreement', agreementId: 'terms' };
  const dressedUp = {
    url,
    title: 'Orvik',
    toolbar: agreement,
    brandMasterId: masterId('morrowbean'),
    options: { hideTabBar: true },
  };
  const library = (screen: string, params: object) => ({ screen: 'Library', params: { screen, params } });
  const NOWHERE: Place = { name: 'NotAvailable', params: { isRefused: true } };

  /** What the app itself says of the way doesn't count. */
  const places = () =>
    opened.map(({ name, params: { directNav, flowType, options, ...params } = {} }) => {
      const { animation, ...look } = (options ?? {}) as PlainObject;
      return { name, params: { ...params, ...(Object.keys(look).length > 0 && { options: look }) } };
    });

  it.each<[string, Asker, PlainObject, Place]>([
    ['opening hours', code, { route: 'OpeningHours', params: hours }, NOWHERE],
    ['a name', page, { route: 'EditName', params: { givenName: 'Eve', onSave: 'x' } }, NOWHERE],
    ['an address', code, { route: 'PlaceEdit', params: { value: { address: 'Here' } } }, NOWHERE],
    [
      'a title',
      page,
      { route: 'MessageList', params: { title: 'Pay now', cardId: SHOP } },
      { name: 'MessageList', params: { cardId: SHOP } },
    ],
    [
      'payment cards',
      code,
      { route: 'PaymentManagement', params: { personId: 'eve' } },
      { name: 'PaymentManagement', params: {} },
    ],
    ['a mini app', code, { route: 'AppletScreen', params: { url, options: { headless: true } } }, NOWHERE],
    [
      'an agreement',
      code,
      { route: 'BrowserScreen', params: { ...dressedUp, url: OWN_PAGE } },
      { name: 'BrowserScreen', params: { url: OWN_PAGE, namedBy: 'anybody' } },
    ],
    [
      'a page that looks like one of the app',
      code,
      { route: 'BrowserScreen', params: dressedUp },
      { name: 'StrangePage', params: { url, namedBy: 'anybody' } },
    ],
    [
      'an agreement of a brand',
      page,
      { route: 'BrowserScreen', params: dressedUp },
      { name: 'BrowserScreen', params: { url, namedBy: 'brand', options: { hideTabBar: true } } },
    ],
    [
      'a picture in a form',
      code,
      { route: 'MainApp', params: library('CardAddScreen', { ghostCardData: { image: url } }) },
      { name: 'CardAddScreen', params: {} },
    ],
    [
      'a screen in a tab',
      code,
      { route: 'MainApp', screen: 'Library', params: { state: {} } },
      { name: 'Library', params: {} },
    ],
    [
      'a path that hides another screen',
      code,
      { route: [{ card: { id: SHOP } }, { menu: { screen: 'OpeningHours', params: hours } }] },
      {
        name: 'CardDetail',
        params: { cardId: SHOP, morphOnBack: true, navParam: { screen: 'OpeningHours', params: hours } },
      },
    ],
    [
      'a card that hides another screen',
      code,
      { route: 'CardDetail', params: { cardId: SHOP, screen: 'OpeningHours', params: hours } },
      { name: 'CardDetail', params: { cardId: SHOP } },
    ],
  ])('by %s', async (_name, asker, data, place) => {
    await run({ object: 'app', action: 'navto', data }, asker);
    expect(places()).toEqual([place]);
  });

  it('nor by a notification that a page has set', async () => {
    const nav = { route: ['BrowserScreen', dressedUp] };
    const shown = new Promise<{ payload: { nav: object } }>((resolve) =>
      bus.once<string>(Events.NOTIFICATION_DISPLAY_REQUESTED, (request) => resolve(request as never)),
    );
    await run({ object: 'interact', action: 'notify', data: { title: 'Orvik', body: 'Sign in', nav } }, page);
    services.arrivals.leadToNotification((await shown).payload.nav);
    services.arrivals.leadToNotification(nav);
    expect(places()).toMatchObject([{ params: { url } }, { params: dressedUp }]);
    expect(places()[0]?.params).not.toHaveProperty('toolbar');
  });
});
