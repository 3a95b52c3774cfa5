/** Links that people tap, over the records of somebody who has just signed in. */
import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { until } from '@/core/testing/until';
import { type Card, CardModel } from '@/data/records/cards/card';
import { type Offer, OfferModel } from '@/data/records/offers/offer';
import { OfferQuery } from '@/data/records/offers/offerQuery';
import { release as letGo, lock } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { isDeepLinkTransitionActive } from '@/links/deepLinkTransition';
import { LinkService } from '@/links/linkService';
import type { PaymentReturn } from '@/payments/events';
import { standIns } from '@/platform/standIns';
import { getSyncEngine } from '@/remote/sync/models/models';
import { showBrowser } from '@/shared/ui/browser/showBrowser';
import { OverlayManager } from '@/shared/ui/overlays/overlayManager';
import { masterId } from '../../../tools/backend/world/cardMasters';
import { codes } from '../../../tools/backend/world/codes';
import { cardId } from '../../../tools/backend/world/people';
import { startTestApp, type TestApp } from '../testing/testApp';
import { createTestNavigator, type Place } from '../testing/testNavigator';
import { links as areaOfLinks } from './areas/links';
import { routes } from './areas/list';
import { bootstrapParty, getPendingUpgradeUpload } from './bootstrap';
import { disposePartyServices } from './disposal';
import { triggerPartySyncPhases } from './syncPhases';

// Nobody looks at screens here.
jest.mock('@/shared/ui/browser/showBrowser', () => ({ showBrowser: jest.fn() }));

let app: TestApp;
let services: Awaited<ReturnType<typeof bootstrapParty>>;
let opened: Place[];

beforeEach(async () => {
  await globalI18nManager.init();
  app = await startTestApp();
  await app.signIn('mira');
  const isReady = new Promise((resolve) => bus.once(Events.APP_READY, resolve));
  services = await bootstrapParty();
  await isReady;
  await getPendingUpgradeUpload();
  opened = [];
  services.routerService.setNavigationRef(createTestNavigator(opened), routes);
});
afterEach(async () => {
  await disposePartyServices();
  OverlayManager.clear();
});

/** What the person reads over the screens. */
const told = () => OverlayManager.getItems().flatMap((item) => (item.kind === 'toast' ? [item.props.message] : []));
const NOT_FOUND = "We couldn't find this. It may no longer be available.";

const synchronise = () => triggerPartySyncPhases(services, getSyncEngine(), () => undefined);
const card = cardId('mira', 'umaroku');

const anyOf = (type: string, query = 'cardId != null') => {
  const found = app.database.objects<{ id: string; cardId: string }>(type).filtered(query)[0];
  if (!found) throw new Error(`The world has no such ${type}`);
  return { id: found.id, cardId: found.cardId };
};

it('leads to what a link names, however little that is', async () => {
  await synchronise();
  const follow = async (url: string) => {
    opened.length = 0;
    await services.linkService.open(url);
    const [{ name, params: { cardId, widgetKey, entityId } = {} } = {} as Place] = opened;
    return JSON.parse(JSON.stringify({ name, cardId, widgetKey, entityId }));
  };
  const offer = anyOf('Offer', 'kind != "ticket" && cardId != null');
  const ticket = anyOf('Offer', 'kind == "ticket" && cardId != null');
  const name = 'CardDetail';
  const cases: Record<string, object> = {
    [`orvik://card/to?id=${card}`]: { name, cardId: card },
    [`https://menu.orvik.example/card/to?id=${card}&widget=bag`]: { name, cardId: card, widgetKey: 'bag' },
    [`orvik://offer/to?id=${offer.id}`]: { name, cardId: offer.cardId, widgetKey: 'offer', entityId: offer.id },
    [`orvik://offer/to?id=${ticket.id}`]: { name, cardId: ticket.cardId, widgetKey: 'ticket', entityId: ticket.id },
    [`orvik://place/to?masterId=${masterId('umaroku')}`]: { name: 'PlaceMap', cardId: card },
    'orvik://place/to': { name: 'CardsList' },
    'orvik://place/to?id=gone&cardId=gone': { name: 'CardsList' },
    'orvik://wallet': { name: 'Wallet' },
    'orvik://brand/to?id=b1': { name: 'Commerce' },
    'https://elsewhere.example/card/to': {},
  };
  const seen: Record<string, object> = {};
  for (const url of Object.keys(cases)) seen[url] = await follow(url);
  expect(seen).toEqual(cases);
});

it('has a screen for a page that a link names only if somebody in the app stands for it', async () => {
  const stop = await areaOfLinks.begin.beforeScreens(services);
  const pages = ['https://menu.orvik.example/today', 'https://orvik.example.evil.test/sign-in'];
  for (const url of pages) services.routerService.handleNavigationRequest({ url, asker: { open: 'link' } });
  expect(opened.map(({ params }) => params?.url)).toEqual(pages.slice(0, 1));
  expect(jest.mocked(showBrowser).mock.calls).toEqual([[{ url: pages[1], namedBy: 'anybody' }]]);
  stop();
});

it('leads from a card that has left to the one of its program that the person has now', async () => {
  await synchronise();
  app.database.write(() =>
    CardModel.create(app.database, { id: 'left', masterId: masterId('umaroku'), personId: 'p', deletedAt: new Date() }),
  );
  await services.linkService.open(`orvik://card/to?id=left&masterId=${masterId('umaroku')}`);
  expect(opened).toMatchObject([{ name: 'CardDetail', params: { cardId: card } }]);
});

it('takes a card of the program for one that nobody knows', async () => {
  await synchronise();
  await services.linkService.open(`orvik://card/to?id=friends&masterId=${masterId('umaroku')}`);
  await until(() => opened.length > 0);
  expect([opened, told()]).toMatchObject([[{ name: 'CardDetail', params: { cardId: card } }], []]);
});

it('waits for the cards of somebody who has just signed in', async () => {
  await services.linkService.open(`orvik://card/to?masterId=${masterId('umaroku')}`);
  expect(opened).toEqual([]);
  await until(() => opened.length > 0);
  expect(opened).toMatchObject([{ name: 'CardDetail', params: { cardId: card } }]);
});

it('brings an article that a friend has shared, and says that it is coming', async () => {
  await synchronise();
  const [known] = app.backend.records.all('message').filter(({ row }) => row.kind === 'discover');
  const news = { ...known?.row, _model: 'message', id: 'a'.repeat(24), templateId: `${'0'.repeat(16)}12345678` };
  app.backend.records.put(news, null);
  app.backend.faults.add({ call: 'Sync.sync.discovermessage', fault: { kind: 'delay', ms: 600 } });
  await services.linkService.open(`${BASE_SETTINGS.App.installLink.baseUrl}/message/12345678`);
  await until(() => told().length > 0);
  expect(told()).toEqual(['Opening…']);
  await until(() => opened.length > 0);
  expect(opened).toMatchObject([{ name: 'MessageScreen', params: { messageId: news.id } }]);
  expect(told()).toEqual([]);
});

it.each([
  'orvik://offer/to?id=ffffffffffffffffffffffff',
  'https://app.orvik.example/message/ffffffff',
  `orvik://card/to?masterId=${masterId('kettlewren')}`,
])('says that it can not find %s, and opens the wallet', async (url) => {
  await synchronise();
  await services.linkService.open(url);
  await until(() => told().includes(NOT_FOUND) && opened.length > 0);
  expect(opened).toMatchObject([{ name: 'CardsList' }]);
});

it.each([
  ['orvik://place/to?id=gone&cardId=gone', 1],
  ['orvik://discover/card?id=gone', 1],
  ['orvik://wallets/old', 1],
  ['https://menu.orvik.example/', 0],
])('says once of %s that it can not be found, unless it names nothing', async (url, times) => {
  await synchronise();
  await services.linkService.open(url);
  expect(told()).toEqual(Array(times).fill(NOT_FOUND));
});

it('tells the brand through which campaign somebody joins', async () => {
  await synchronise();
  const invitations: unknown[] = [];
  const release = bus.on(Events.CARD_ZARBO_ACCEPT, ({ options }) => invitations.push(options?.through));
  await services.linkService.open(
    `orvik://card/request?masterId=${masterId('kettlewren')}&campaign=spring&type=poster`,
  );
  await until(() => invitations.length > 0);
  release();
  expect(invitations).toEqual([{ type: 'poster', format: 'url', touchedAt: expect.any(String), campaign: 'spring' }]);
});

it('lets somebody who pays finish first, and follows the last link then', async () => {
  await synchronise();
  store.dispatch(lock('payment'));
  await services.linkService.open('orvik://wallet');
  await services.linkService.open(`orvik://card/to?id=${card}`);
  expect(opened).toEqual([]);
  await until(() => told().length > 0);
  expect(told()).toEqual(["This opens as soon as you're done here."]);
  store.dispatch(letGo('payment'));
  expect(opened).toMatchObject([{ name: 'CardDetail' }]);
});

it('takes the splash off what a code opens that has started the app', async () => {
  let cover: (() => void) | undefined;
  const links = new LinkService(services, {
    // A sheet that waits for the person.
    followCode: () => new Promise(() => undefined),
    onCover: (tell) => {
      cover = tell;
      return () => undefined;
    },
    openScanner: async () => undefined,
    tellFailure: async () => undefined,
  });
  void links.open(codes().bill.value, { isLaunch: true });
  await until(() => cover !== undefined);
  expect(isDeepLinkTransitionActive()).toBe(true);
  cover?.();
  expect(isDeepLinkTransitionActive()).toBe(false);
});

it('tells of a payment that comes back, also while somebody pays', async () => {
  const returns: PaymentReturn[] = [];
  const stopListening = bus.on(Events.PAYMENT_REDIRECT_RECEIVED, (back) => returns.push(back));
  store.dispatch(lock('payment'));
  await services.linkService.open('orvik://safepay/success/stripe/P1');
  await services.linkService.open('orvik://grabpay/cancelled//P2');
  store.dispatch(letGo('payment'));
  stopListening();
  expect(returns).toEqual([
    expect.objectContaining({ method: 'alipay', provider: 'stripe', paymentId: 'P1', success: true }),
    expect.objectContaining({ method: 'grabpay', provider: 'stripe', paymentId: 'P2', success: false }),
  ]);
  expect(returns[0]?.correlationId).toBe('stripe-P1');
});

it('leads a notification to what the person knows, and to what is new by its card or the wallet', async () => {
  await synchronise();
  const untold = 'kind != "ticket" && when.redeemed == null && cardId != null';
  const [news, looked] = app.database
    .objects<Offer>('Offer')
    .filtered(`${OfferQuery.open} && ${untold}`, new Date())
    .map(({ id, cardId: on }) => ({ id, cardId: on }));
  if (!news || !looked) throw new Error('Too few offers');
  app.database.write(() => {
    const card = app.database.objectForPrimaryKey<Card>('Card', cardId('mira', 'fennmark'));
    if (card) CardModel.update(app.database, card, { when: { accepted: new Date(), notified: null } });
    for (const [{ id }, viewed] of [
      [news, null],
      [looked, new Date()],
    ] as const) {
      const offer = app.database.objectForPrimaryKey<Offer>('Offer', id);
      if (offer) OfferModel.update(app.database, offer, { when: { issued: new Date(), notified: null, viewed } });
    }
  });
  const known = anyOf('Offer', 'kind != "ticket" && when.notified != null && cardId != null');
  const accepted = cardId('mira', 'fennmark');
  const ticket = anyOf('Offer', 'kind == "ticket" && cardId != null');
  const receipt = anyOf('Message', `kind == "receipt" && cardId == "${cardId('mira', 'fennmark')}"`);
  const navOf = ({ id, cardId }: Pick<Offer, 'id' | 'cardId'>) => ({
    route: [{ card: { id: cardId } }, { offer: { id } }],
    engage: { object: 'offer', param: { id } },
  });
  const lead = (nav: object) => {
    opened.length = 0;
    const isLed = services.arrivals.leadToNotification(nav);
    const [{ name, params: { widgetKey, entityId } = {} } = {} as Place] = opened;
    return [isLed, name, widgetKey, entityId];
  };
  expect([
    lead(navOf(known)),
    lead(navOf(news)),
    // No pop-up tells of what people have found by themselves.
    lead(navOf(looked)),
    lead({ route: [{ card: { id: accepted } }], engage: { object: 'card', param: { id: accepted } } }),
    lead({ route: [{ card: { id: ticket.cardId } }, { offer: { id: ticket.id } }] }),
    lead({ route: [{ card: { id: receipt.cardId } }, { message: { id: receipt.id } }] }),
    lead({ route: [{ card: { id: 'new' } }], engage: { object: 'card', param: { id: 'new' } } }),
    lead({ route: [{ messageId: receipt.id }] }),
    lead({ route: ['Account', {}] }),
    lead({ route: ['OfferDetail', { id: known.id }] }),
    // As a press that any app could have made.
    lead({ route: ['OfferDetail', { id: known.id }], asker: { open: 'notification' } }),
    lead({ route: ['TicketDetail', { id: ticket.id }], asker: { open: 'notification' } }),
    lead({ route: ['MessageScreen', { id: receipt.id }], asker: { open: 'notification' } }),
    lead({}),
  ]).toEqual([
    [true, 'CardDetail', 'offer', known.id],
    [true, 'CardDetail', undefined, undefined],
    [true, 'CardDetail', 'offer', looked.id],
    [true, 'CardDetail', undefined, undefined],
    [true, 'CardDetail', 'ticket', ticket.id],
    [true, 'CardDetail', 'slips', receipt.id],
    [true, 'CardsList', undefined, undefined],
    [true, 'CardDetail', 'slips', receipt.id],
    [true, 'Account', undefined, undefined],
    [true, 'CardDetail', 'offer', known.id],
    [true, 'CardDetail', 'offer', known.id],
    [true, 'CardDetail', 'ticket', ticket.id],
    [true, 'CardDetail', 'slips', receipt.id],
    [false, undefined, undefined, undefined],
  ]);
});

describe('the search of the phone', () => {
  const titlesOf = (word: string) => standIns.searchPhone(word).map(({ title }) => title);

  it('finds cards and what lies on them, by the words of any language, and leads there', async () => {
    await synchronise();
    await services.searchIndexService.reconcile();
    expect(titlesOf('umaroku')).toEqual(expect.arrayContaining(['Umaroku', 'Umaroku S$5 off two bowls']));
    expect(titlesOf('会员卡')).toContain('Umaroku');
    expect(titlesOf('Free seasoned egg')).toEqual([]);
    const [found] = standIns.searchPhone('S$5 off two bowls');
    await services.linkService.open(found?.contentUrl ?? '');
    expect(opened).toMatchObject([{ params: { cardId: card, entityId: found?.id, widgetKey: 'offer' } }]);
  });

  it('finds nothing of somebody who has left, also when it was being written', async () => {
    await synchronise();
    const written = services.searchIndexService.reconcile();
    bus.emit(Events.AUTH_USER_LOGOUT, {});
    await written;
    expect(standIns.searchPhone('')).toEqual([]);
  });
});
