import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getText, type PlainObject } from '@/core/util/objects';
import { decodeJWT } from '@/data/auth/jwt';
import { CardMasterModel } from '@/data/records/cards/cardMaster';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { webData } from '@/platform/webData';
import { cookiesFor } from '@/platform/webData/played';
import type { WidgetContext } from '@/widgets/types';
import { type Backend, startBackend } from '../../../tools/backend/server';
import { cardId } from '../../../tools/backend/world/people';
import { forgetSignOn, isSignedOn, signOnAtSite } from './signOn';

const context = {
  ...{ cardId: 'c1', personId: 'p1', acl: [] },
  card: { id: 'c1', masterId: 'm1' },
  cardMaster: { id: 'm1' },
} as unknown as WidgetContext;

let backend: Backend;
let database: Database;
let answers: unknown[];
beforeAll(async () => {
  backend = await startBackend();
});
afterAll(() => backend.close());
beforeEach(async () => {
  database = await openTestDatabase();
});

const prepare = (sso: PlainObject) => {
  const address = `${backend.url}/sites/aerolune/trips`;
  const bus = new OrvikEventEmitter();
  answers = [];
  bus.on(Events.WIDGET_SSO_SUCCESS, (answer) => answers.push(answer));
  return { widgetId: 'w1', bus, context, address, sso: { endpoint: `${backend.url}/sites/aerolune/session`, ...sso } };
};
/** As her card has it. */
const keyOf = (person: 'mira') =>
  getText(backend.records.find('card', cardId(person, 'aerolune'))?.row, 'widgets.0.param.sso.credentials.secret');
const visit = async (address: string) =>
  (await fetch(address, { headers: { Cookie: cookiesFor(address) }, redirect: 'manual' })).status;

afterEach(async () => {
  forgetSignOn(prepare({}));
  await webData.clear();
});

it.each([
  ['as the app describes people', undefined],
  ['as the brand wants them described', [{ personId: 'profile.personId' }, { card: 'card.id' }]],
])('makes a person known at a site, %s', async (_, payload) => {
  const signOn = prepare({ credentials: { secret: keyOf('mira') }, payload });
  expect(await visit(signOn.address)).toBe(303);
  await signOnAtSite(signOn);
  expect(await visit(signOn.address)).toBe(200);
  expect([isSignedOn(signOn), answers]).toEqual([true, [{ widgetId: 'w1' }]]);
});

it.each([true, false])('signs an e-mail that the person has typed only if it is verified: %s', async (valid) => {
  const payload = [{ email: 'profile.email' }, { form: 'card.formData' }];
  const signOn = prepare({ credentials: { secret: 'any' }, payload });
  const [address, other] = ['mira@mail.example', 'kenji@mail.example'];
  const person = { emailList: [{ address, valid }] };
  const card = { ...context.card, formData: { email: other, size: 'M' } };
  const sent = jest.spyOn(globalThis, 'fetch');
  await signOnAtSite({ ...signOn, context: { ...context, card, person } as unknown as WidgetContext }).catch(
    () => undefined,
  );
  const token = new Headers(sent.mock.lastCall?.[1]?.headers).get('Authorization')?.slice('Bearer '.length);
  sent.mockRestore();
  expect(decodeJWT(String(token))).toMatchObject({ form: { size: 'M' } });
  expect(JSON.stringify(decodeJWT(String(token))).match(/\w+@/g)).toEqual(valid ? ['mira@'] : null);
});

it('counts nobody as signed in whom the site refuses', async () => {
  const signOn = prepare({ credentials: { secret: 'outdated' } });
  await expect(signOnAtSite(signOn)).rejects.toThrow('401');
  expect([isSignedOn(signOn), answers]).toEqual([false, []]);
});

it.each([
  ['https://login.bank.test/', 'https://tea.test/', false],
  ['https://login.bank.test/', 'https://bank.test/tea', true],
  ['https://login.tea.test/', 'https://tea.test/', true],
])('signs on at %s, which another brand names, for a widget with the page %s: %s', async (uri, address, isOpened) => {
  const named = ['https://bank.test/', 'https://login.tea.test/'];
  const widgets = named.map((site) => ({ key: site, kind: 'web', param: { uri: site } }));
  database.write(() => CardMasterModel.create(database, { id: 'bank', name: 'Bank', widgets }));
  for (const sso of [{ uri }, { uri: address, successUri: uri }]) {
    const signOn = { ...prepare({ ...sso, script: { login: 'go()' } }), address };
    const cardMaster = { id: 'm1', widgets: [{ param: { uri: address, sso } }] };
    const opened = jest.fn(({ widgetId }) => signOn.bus.emit(Events.WIDGET_SSO_SUCCESS, { widgetId }));
    signOn.bus.on(Events.WIDGET_SSO_WEBVIEW_OPEN, opened);
    const signingOn = signOnAtSite({ ...signOn, context: { ...context, cardMaster } as unknown as WidgetContext });
    await (isOpened ? signingOn : expect(signingOn).rejects.toThrow('another brand'));
    expect(opened).toHaveBeenCalledTimes(isOpened ? 1 : 0);
  }
});

it("fills a login script with the brand's own values, and with who the person is", async () => {
  const script = { login: 'go("{email}", "{givenName}", "{shop}", "{userId}", "{secret}")' };
  const credentials = { shop: 'north', userId: 'partner', email: 'guest@a.example', secret: 's3cret' };
  const signOn = prepare({ script, credentials });
  const requests: unknown[] = [];
  signOn.bus.on(Events.WIDGET_SSO_WEBVIEW_OPEN, ({ widgetId, injectJS }) => {
    requests.push(injectJS);
    signOn.bus.emit(Events.WIDGET_SSO_SUCCESS, { widgetId });
  });
  const formData = { shop: 'south', userId: 'me', givenName: 'Mira', email: 'other@a.example' };
  await signOnAtSite({ ...signOn, context: { ...context, card: { ...context.card, formData } } });
  expect(requests).toEqual(['go("guest@a.example", "Mira", "north", "partner", "{secret}")']);
});
