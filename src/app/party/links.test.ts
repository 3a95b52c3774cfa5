/** Links that people tap, over the records of somebody who has just signed in. */
import type { NavigationContainerRefWithCurrent, ParamListBase } from '@react-navigation/native';
import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import { type Offer, OfferModel } from '@/data/records/offers/offer';
import { lock, release } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { extractCardDetailParams } from '@/links/cardTarget';
import { isDeepLinkTransitionActive } from '@/links/deepLinkTransition';
import { LinkService } from '@/links/linkService';
import type { NavigationRequest } from '@/links/navigationRequest';
import type { PaymentReturn } from '@/payments/events';
import { standIns } from '@/platform/standIns';
import { getSyncEngine } from '@/remote/sync/models/models';
import { masterId } from '../../../tools/backend/world/cardMasters';
import { codes } from '../../../tools/backend/world/codes';
import { cardId } from '../../../tools/backend/world/people';
import { startTestApp, type TestApp } from '../testing/testApp';
import { bootstrapParty, getPendingUpgradeUpload } from './bootstrap';
import { disposePartyServices } from './disposal';
import { triggerPartySyncPhases } from './syncPhases';

let app: TestApp;
let services: Awaited<ReturnType<typeof bootstrapParty>>;
let requests: NavigationRequest[];
let stop: () => void;

/** A navigator that stands on the wallet and is led nowhere. */
const navigator = {
  isReady: () => true,
  getRootState: () => ({ routes: [{ name: 'MainApp' }] }),
  dispatch: () => undefined,
} as unknown as NavigationContainerRefWithCurrent<ParamListBase>;

beforeEach(async () => {
  app = await startTestApp();
  await app.signIn('mira');
  const isReady = new Promise((resolve) => bus.once(Events.APP_READY, resolve));
  services = await bootstrapParty();
  await isReady;
  await getPendingUpgradeUpload();
  services.routerService.setNavigationRef(navigator);
  requests = [];
  stop = bus.on(Events.NAVIGATION_REQUESTED, (request) => requests.push(request));
});
afterEach(async () => {
  stop();
  await disposePartyServices();
});

const synchronise = () => triggerPartySyncPhases(services, getSyncEngine(), () => undefined);
const card = cardId('mira', 'umaroku');

const anyOf = (type: string, query = 'cardId != null') => {
  const found = app.database.objects<{ id: string; cardId: string }>(type).filtered(query)[0];
  if (!found) throw new Error(`The world has no such ${type}`);
  return { id: found.id, cardId: found.cardId };
};

it('leads to what a link names, however little that is', async () => {
  await synchronise();
  const { linkService } = services;
  const follow = async (url: string) => {
    requests = [];
    await linkService.open(url);
    const [request] = requests;
    const { cardId, masterId, widgetKey, entityId } = extractCardDetailParams(request) ?? {};
    return { route: request?.route, ...JSON.parse(JSON.stringify({ cardId, masterId, widgetKey, entityId })) };
  };
  const offer = anyOf('Offer', 'kind != "ticket" && cardId != null');
  const ticket = anyOf('Offer', 'kind == "ticket" && cardId != null');
  const route = 'CardDetail';
  const cases: Record<string, object> = {
    [`orvik://card/to?id=${card}`]: { route, cardId: card },
    [`https://menu.orvik.example/card/to?id=${card}&widget=bag`]: { route, cardId: card, widgetKey: 'bag' },
    [`orvik://offer/to?id=${offer.id}`]: { route, cardId: offer.cardId, widgetKey: 'offer', entityId: offer.id },
    [`orvik://offer/to?id=${ticket.id}`]: { route, cardId: ticket.cardId, widgetKey: 'ticket', entityId: ticket.id },
    [`orvik://place/to?masterId=${masterId('umaroku')}`]: { route: 'PlaceMap', cardId: card },
    'orvik://place/to': { route: 'MainApp' },
    'orvik://place/to?id=gone&cardId=gone': { route: 'MainApp' },
    'orvik://wallet': { route: 'MainApp' },
    'https://elsewhere.example/card/to': {},
  };
  const seen: Record<string, object> = {};
  for (const url of Object.keys(cases)) seen[url] = await follow(url);
  expect(seen).toEqual(cases);
});

it('waits for the cards of somebody who has just signed in', async () => {
  const opened = services.linkService.open(`orvik://card/to?masterId=${masterId('umaroku')}`);
  await services.routerService.ready;
  expect(requests).toEqual([]);
  await synchronise();
  await opened;
  expect(requests).toEqual([expect.objectContaining({ route: 'CardDetail', flowType: 'deeplink' })]);
});

it('fetches an offer that the phone has not heard of', async () => {
  await synchronise();
  const offer = anyOf('Offer');
  app.database.write(() => app.database.delete(app.database.objects('Offer').filtered('id == $0', offer.id)));
  await services.linkService.open(`orvik://offer/to?id=${offer.id}`);
  expect(requests.map(extractCardDetailParams)).toEqual([
    expect.objectContaining({ cardId: offer.cardId, entityId: offer.id }),
  ]);
});

it('lets somebody who pays finish first, and follows the last link then', async () => {
  await synchronise();
  store.dispatch(lock('payment'));
  await services.linkService.open('orvik://wallet');
  await services.linkService.open(`orvik://card/to?id=${card}`);
  expect(requests).toEqual([]);
  store.dispatch(release('payment'));
  expect(requests.map(({ route }) => route)).toEqual(['CardDetail']);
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
  store.dispatch(release('payment'));
  stopListening();
  expect(returns).toEqual([
    expect.objectContaining({ method: 'alipay', provider: 'stripe', paymentId: 'P1', success: true }),
    expect.objectContaining({ method: 'grabpay', provider: 'stripe', paymentId: 'P2', success: false }),
  ]);
  expect(returns[0]?.correlationId).toBe('stripe-P1');
});

it('leads a notification to what the person knows, and to what is new by its card or the wallet', async () => {
  await synchronise();
  const news = anyOf('Offer');
  app.database.write(() => {
    const offer = app.database.objectForPrimaryKey<Offer>('Offer', news.id);
    if (offer) OfferModel.update(app.database, offer, { when: { notified: null } });
  });
  const known = anyOf('Offer', 'when.notified != null && cardId != null');
  const navOf = ({ id, cardId }: typeof known) => ({
    route: [{ card: { id: cardId } }, { offer: { id } }],
    engage: { object: 'offer', param: { id } },
  });
  const lead = (nav: object) => {
    requests = [];
    const isLed = services.arrivals.leadToNotification(nav);
    const [request] = requests;
    return [isLed, request?.route, extractCardDetailParams(request)?.entityId];
  };
  expect([
    lead(navOf(known)),
    lead(navOf(news)),
    lead({ route: [{ card: { id: 'new' } }], engage: { object: 'card', param: { id: 'new' } } }),
    lead({ route: [{ messageId: 'm1' }] }),
    lead({ route: ['Account', {}] }),
    lead({ route: ['OfferDetail', { id: known.id }] }),
    lead({}),
  ]).toEqual([
    [true, 'CardDetail', known.id],
    [true, 'CardDetail', undefined],
    [true, 'MainApp', undefined],
    [true, 'MessageScreen', undefined],
    [true, 'Account', undefined],
    [true, 'CardDetail', known.id],
    [false, undefined, undefined],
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
    expect(requests.map(extractCardDetailParams)).toEqual([
      expect.objectContaining({ cardId: card, entityId: found?.id, widgetKey: 'offer' }),
    ]);
  });

  it('finds nothing of somebody who has left, also when it was being written', async () => {
    await synchronise();
    const written = services.searchIndexService.reconcile();
    bus.emit(Events.AUTH_USER_LOGOUT, {});
    await written;
    expect(standIns.searchPhone('')).toEqual([]);
  });
});
