/**
 * What brands' pages, codes and links get done on the product's own servers in the person's name: over the real
 * services, and for somebody who agrees to nothing unless a test says so.
 */
import type { Asker } from '@/actions/asker';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import type { PartyServices } from '@/core/services';
import { getText, type PlainObject } from '@/core/util/objects';
import { standIns } from '@/platform/standIns';
import { getSyncEngine } from '@/remote/sync/models/models';
import { masterId } from '../../../../tools/backend/world/cardMasters';
import { offerTemplateId } from '../../../../tools/backend/world/offers';
import { cardId, personId } from '../../../../tools/backend/world/people';
import { startTestApp, type TestApp } from '../../testing/testApp';
import { bootstrapParty } from '../bootstrap';
import { disposePartyServices } from '../disposal';

const MIRA = personId('mira');
const CAFE = { card: cardId('mira', 'morrowbean'), program: masterId('morrowbean') };
const GROCER = { card: cardId('mira', 'umaroku'), program: masterId('umaroku') };
const CINEMA = { card: cardId('mira', 'cinevane'), program: masterId('cinevane') };
const THIEF = cardId('priya', 'umaroku');

const UNHEARD_OF = 'd'.repeat(24);

let app: TestApp;
let services: PartyServices;
let questions: PlainObject[];
/** Which button the person presses. */
let answer: number;
let stop: () => void;

beforeAll(() => globalI18nManager.init());
beforeEach(async () => {
  questions = [];
  answer = 0;
  app = await startTestApp();
  await app.signIn('mira');
  const storedValue = { balance: 30, currency: { code: 'SGD', symbol: 'S$', precision: 2 } };
  for (const { card: id } of [CAFE, GROCER]) app.backend.records.put({ id, _model: 'card', storedValue }, MIRA);
  services = await bootstrapParty();
  for (const model of ['Person', 'CardMaster', 'Card', 'Offer', 'Message', 'WidgetData'] as const)
    await getSyncEngine().sync(model);
  const known = app.backend.records.find('offer', ticket())?.row;
  if (known) app.backend.records.put({ ...known, id: UNHEARD_OF }, MIRA);
  stop = globalEventEmitter.on<string>(Events.UI_DIALOG_SHOW, (request) => {
    const { onResult, ...question } = request as PlainObject & { onResult(given: object): void };
    questions.push(question);
    onResult({ buttonIndex: answer });
  });
});
afterEach(async () => {
  stop();
  await disposePartyServices();
});

/** All that is the person's on the server, as it has changed last. */
const belongings = () =>
  ['person', 'account', 'card', 'offer', 'reward', 'message', 'purchase', 'hold', 'widgetdata', 'installation']
    .flatMap((model) => app.backend.records.all(model))
    .filter(({ owner }) => owner === MIRA)
    .map(({ row, changedAt }) => `${row._model} ${row.id} ${changedAt}`);

const call = (data: PlainObject, asker: Asker = { page: CAFE.program }, at = CAFE) =>
  services.actionService.execute({
    object: 'remote',
    action: 'api',
    data: { method: 'POST', ...(!data.url && { hostKey: 'orvik' }), ...data },
    context: { cardId: at.card, cardMasterId: at.program, asker },
  });

const find = (model: string, fits: (row: PlainObject) => boolean): string =>
  String(app.backend.records.live(model, MIRA).find(fits)?.id);
const ticket = () => find('offer', ({ cardId: card, kind }) => card === CINEMA.card && kind === 'ticket');
const letter = () => find('message', ({ cardId: card }) => card === CINEMA.card);

const escaped = (id: string, mark = '%'): string => mark + id.charCodeAt(0).toString(16) + id.slice(1);
const transfers = `cards/${GROCER.card}/transfers`;
const gift = { body: { amount: 5, toCardId: THIEF } };
const paid = (more: string) =>
  `{"order":{"id":"o1","currency":"SGD"},"payments":[{"method":"storedvalue","amount":5,${more}}]}`;

/** What is tried, and by which call. Each starts from the same belongings, so one start of the app does for all. */
type Tries = ReadonlyArray<readonly [what: string, call: () => PlainObject]>;

describe("a brand's page", () => {
  const HARMFUL: Tries = [
    ['send money from another card', () => ({ ...gift, endpoint: transfers })],
    ['hide the card behind an escape', () => ({ ...gift, endpoint: `cards/${escaped(GROCER.card)}/transfers` })],
    ['hide it twice', () => ({ ...gift, endpoint: `cards/%25${escaped(GROCER.card).slice(1)}/transfers` })],
    ['hide it in capitals', () => ({ ...gift, endpoint: `CARDS/${GROCER.card.toUpperCase()}/transfers` })],
    ['come over a brand’s service', () => ({ ...gift, endpoint: `brands/x%2F..%2F..%2F${transfers}` })],
    ['come by back slashes', () => ({ ...gift, endpoint: `brands\\..\\${transfers.replaceAll('/', '//')}` })],
    ['name the server itself', () => ({ ...gift, url: `${app.backend.url}/${transfers}` })],
    [
      'name it otherwise',
      () => ({ ...gift, url: `${app.backend.url.replace('127.0.0.1', 'a:b@0x7f.1')}/${transfers}` }),
    ],
    [
      'pay with another card',
      () => ({
        endpoint: `cardmasters/${CAFE.program}/payments`,
        body: paid(`"cardId":"${escaped(GROCER.card, '\\u00')}"`),
      }),
    ],
    [
      'pay with another card for an order that costs nothing',
      () => ({ endpoint: `cardmasters/${CAFE.program}/orders`, body: paid(`"cardId":"${GROCER.card}"`) }),
    ],
    ['use up a ticket', () => ({ endpoint: `offers/${ticket()}/redeem` })],
    ['use up one that the phone has not heard of', () => ({ endpoint: `offers/${UNHEARD_OF}/redeem` })],
    [
      'give a ticket away',
      () => ({
        endpoint: `offers/${ticket()}/shares`,
        body: { mode: 'transfer', recipients: [{ mobile: '+65 91234567' }] },
      }),
    ],
    ['mark a ticket as seen', () => ({ endpoint: 'offers/notified', body: { idList: [ticket()], view: true } })],
    [
      'delete a letter',
      () => ({ method: 'PATCH', endpoint: `messages/${letter()}`, body: { deletedAt: '2026-01-01' } }),
    ],
    ['rename the person', () => ({ method: 'PATCH', endpoint: `persons/${MIRA}`, body: { givenName: 'Mallory' } })],
    ['rename them by synchronisation', () => ({ endpoint: 'sync/person', body: { objectsUp: [{ givenName: 'M' }] } })],
    ['delete the account', () => ({ method: 'DELETE', endpoint: 'accounts/me' })],
    ['get the pushes', () => ({ endpoint: 'installations', body: { tokens: [] } })],
  ];

  it('takes nothing, gives nothing away and changes nothing', async () => {
    const before = belongings();
    for (const [what, data] of HARMFUL) {
      const { success } = await call(data());
      expect([what, success, belongings()]).toEqual([what, false, before]);
    }
  });

  it('cannot send money by what a code stands for', async () => {
    const id = 'f'.repeat(24);
    const data = { method: 'POST', hostKey: 'orvik', endpoint: transfers, ...gift };
    app.backend.records.put({ id, _model: 'intent', command: { id, object: 'remote', action: 'api', data } }, null);
    const before = belongings();
    const context = { cardId: CAFE.card, cardMasterId: CAFE.program, asker: { page: CAFE.program } };
    // The first leaves it on the phone, where the second finds it.
    for (const command of [
      { object: 'remote', action: 'do', data: { id } },
      { object: 'action', action: 'remote', data: { params: { id } } },
    ])
      expect(await services.actionService.execute({ ...command, context })).toMatchObject({
        error: { code: 'no_permission' },
      });
    expect(belongings()).toEqual(before);
  });

  const CURIOUS: Tries = [
    ['who has a number', () => ({ endpoint: 'persons/lookup', body: { mobile: '+65 91234567' } })],
    ['a letter of another brand', () => ({ endpoint: 'messages/fetch', body: { ids: [letter()] } })],
    ['all cards', () => ({ endpoint: 'fetch/card', body: { ids: [GROCER.card] } })],
    ['a token', () => ({ endpoint: 'accounts/token' })],
    [
      'how another brand’s order is paid',
      () => {
        app.backend.records.put({ id: 'e'.repeat(24), _model: 'purchase', status: 'pending' }, MIRA);
        return { method: 'GET', endpoint: `cardmasters/${CAFE.program}/orders/${'e'.repeat(24)}` };
      },
    ],
  ];

  it("learns nothing of other brands' things and other people", async () => {
    for (const [what, data] of CURIOUS) {
      const { success, data: learned } = await call(data());
      expect([what, success, learned]).toEqual([what, false, expect.not.objectContaining({ sync: expect.anything() })]);
    }
  });

  const USUAL: Tries = [
    ['asks its own services', () => ({ method: 'GET', endpoint: '/brands/morrowbean/waiting' })],
    ['looks for goods', () => ({ endpoint: 'shop/search', body: { query: '*', merchantId: 'any' } })],
    [
      'asks for its offers',
      () => ({
        endpoint: `cardmasters/${CAFE.program}/offers`,
        body: { cardId: CAFE.card, offerId: offerTemplateId('morrowbean', 'A cup on us') },
      }),
    ],
    ['uses up its offers', () => ({ endpoint: `offers/${find('offer', (row) => row.cardId === CAFE.card)}/redeem` })],
  ];

  it('does its usual work without a question', async () => {
    for (const [what, data] of USUAL) {
      const { error } = await call(data());
      expect([what, error, questions]).toEqual([what, undefined, []]);
    }
  });
});

it("calls brands' services with the card's own token, which opens no other brand's", async () => {
  const own = { method: 'GET', endpoint: '/brands/morrowbean/who' };
  expect(await call(own)).toMatchObject({ data: { personId: MIRA } });
  const token = app.backend.received('Brands.api').at(-1)?.headers.authorization;
  expect(token).toBe(
    getText(app.backend.records.find('card', CAFE.card)?.row, 'credentials.remote.orvik.Authorization'),
  );
  expect(await call({ ...own, endpoint: '/brands/cinevane/who' })).toMatchObject({ error: { status: 403 } });
});

it('tells people which of their things would go to whom', async () => {
  const body = { mode: 'transfer', recipients: [{ mobile: 'Mum: +65 9123 4567' }] };
  await call({ endpoint: `offers/${ticket()}/shares`, body }, { page: CINEMA.program }, CINEMA);
  const title = String(app.backend.records.find('offer', ticket())?.row.title);
  expect(questions).toMatchObject([{ title: 'Send to +6591234567?', message: expect.stringContaining(title) }]);
});

describe.each<[string, Asker]>([
  ['the card’s own page', { page: GROCER.program }],
  ['a printed code', { open: 'code' }],
  ['a link', { open: 'link' }],
])('%s', (_who, asker) => {
  it('sends money when the person has heard how much goes to whom', async () => {
    const before = belongings();
    expect(await call({ ...gift, endpoint: transfers }, asker, GROCER)).toMatchObject({ error: { code: 'cancelled' } });
    expect(belongings()).toEqual(before);
    const [question] = questions;
    expect(question).toMatchObject({ title: 'Send S$5.00?', message: expect.stringContaining('somebody else') });

    answer = 1;
    standIns.answerBiometrics({ success: true });
    expect(await call({ ...gift, endpoint: transfers }, asker, GROCER)).toMatchObject({ success: true });
    expect(app.backend.records.find('card', GROCER.card)?.row.storedValue).toMatchObject({ balance: 25 });
  });

  const UNCLEAR: Tries = [
    ['no sum', () => ({ body: { toCardId: THIEF } })],
    ['a sum in a list', () => ({ body: { amount: [5], toCardId: THIEF } })],
    ['another sum in the address', () => ({ ...gift, endpoint: `${transfers}?amount=30` })],
    ['nobody who gets it', () => ({ body: { amount: 5 } })],
    ['what is no JSON', () => ({ body: 'amount=5' })],
  ];

  it("sends none by a call that doesn't say that clearly", async () => {
    answer = 1;
    const before = belongings();
    for (const [what, data] of UNCLEAR) {
      const { success } = await call({ endpoint: transfers, ...data() }, asker, GROCER);
      expect([what, success, questions, belongings()]).toEqual([what, false, [], before]);
    }
  });
});
