import { act, fireEvent, screen } from '@testing-library/react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { CardModel } from '@/data/records/cards/card';
import { OfferModel } from '@/data/records/offers/offer';
import { DND_ALL, lock, release } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { createOfferRepositoryService } from '@/offers/offerRepository';
import { standIns } from '@/platform/standIns';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { EngagementHost } from './engagementHost';
import { PermissionPrimerModal } from './PermissionPrimerModal';
import type { PopUp } from './popup/popUp';
import { primerStates } from './primerState';
import type { Engage, EngagementRequest, Outcome } from './service/engagement';
import { findObstacle } from './service/obstacle';

const told: unknown[] = [];
const queued: Engage[] = [];
const pressed: string[] = [];
const marked: unknown[] = [];
let status: string;
let willAllow: boolean;
let host: EngagementHost;
let stops: ReadonlyArray<() => void>;

beforeAll(() => globalI18nManager.init());
beforeEach(async () => {
  for (const list of [told, queued, pressed, marked]) list.length = 0;
  status = 'unknown';
  openStore(MMKV_INSTANCE_IDS.ENGAGEMENT).clearAll();
  const database = await openTestDatabase();
  setPartyServices({
    permissionRepository: { checkPermission: async () => ({ status }), requestPermission: async () => willAllow },
    offerRepository: createOfferRepositoryService(globalEventEmitter, {} as PartyServices['cardRepository']),
    locationService: { getLocationContext: () => null },
    offerService: {
      markOffersAsNotified: async (ids: unknown, _at: unknown, view: unknown) => marked.push([ids, view]),
    },
  } as unknown as PartyServices);
  const ticket = { masterId: 'm', personId: 'p', kind: 'ticket', state: 'active', visible: true };
  database.write(() => {
    CardModel.create(database, { id: 'c', masterId: 'm', personId: 'p', state: 'active' });
    OfferModel.create(database, { ...ticket, id: 't1', cardId: 'c' });
    OfferModel.create(database, { ...ticket, id: 'old', when: { notified: new Date() } });
  });
  jest.useFakeTimers({ doNotFake: ['queueMicrotask'] });
  const { ENGAGEMENT_ACCEPTED, ENGAGEMENT_DECLINED, ENGAGEMENT_CLOSED, NAVIGATION_REQUESTED } = Events;
  const followed = [ENGAGEMENT_ACCEPTED, ENGAGEMENT_DECLINED, ENGAGEMENT_CLOSED, NAVIGATION_REQUESTED] as const;
  stops = [...followed, Events.RATING_RATED, Events.RATING_REVIEWED, Events.LINK_OPENED].map((event) =>
    globalEventEmitter.on(event, (data: unknown) => void told.push([event, data])),
  );
  host = new EngagementHost({
    queueEngage: (engage) => void queued.push(engage),
    nextEngage: async () => ({ success: true }),
    findObstacle: () => findObstacle(ModalManager.isCovering()),
  });
  draw(null, { database });
});
afterEach(() => {
  host.dispose();
  for (const stop of stops) stop();
  jest.useRealTimers();
  standIns.reset();
  clearPartyServices();
});

const wait = (milliseconds = 2000) => act(async () => void (await jest.advanceTimersByTimeAsync(milliseconds)));
const pressNow = (name: string): void => {
  resetGlobalThrottle();
  fireEvent.press(screen.getByRole('button', { name }));
};
const press = (name: string) => act(async () => pressNow(name));

async function show(request: Partial<EngagementRequest>): Promise<Outcome[]> {
  const outcomes: Outcome[] = [];
  await act(async () =>
    globalEventEmitter.emit(Events.ENGAGEMENT_READY, {
      ...{ engageId: 'e', action: 'zarbo', onOutcome: (outcome) => void outcomes.push(outcome) },
      ...request,
    }),
  );
  await wait();
  return outcomes;
}

const leadsTo = { route: 'OfferDetail', params: { offerId: 'o' } };
const POP_UP: PopUp = {
  ...{ kind: 'offer', brand: { name: 'Tea' }, title: 'A cup on us', amount: 1 },
  buttons: [
    { text: 'View', onPress: async () => void pressed.push('View'), leadsTo },
    { text: 'Later', onPress: async () => void pressed.push('Later') },
  ],
};

it.each([
  {
    what: 'the main button',
    answer: () => pressNow('View'),
    button: 'View',
    led: [[Events.NAVIGATION_REQUESTED, leadsTo]],
  },
  { what: 'the way back', answer: () => standIns.pressBack(), button: 'Later', led: [] },
])('answers a pop-up once by $what', async ({ answer, button, led }) => {
  expect(await show({ props: POP_UP })).toEqual(['shown']);
  expect(screen.getByRole('header', { name: 'A cup on us' })).toBeTruthy();
  await act(async () => {
    answer();
    answer();
  });
  await wait();
  expect([pressed, told, screen.queryByText('A cup on us')]).toEqual([[button], led, null]);
});

it('says who shares an offer in place of a title', async () => {
  await show({ props: { ...POP_UP, sharer: { name: 'Kenji' } } });
  expect(screen.getByRole('header', { name: 'Kenji shared an offer with you' })).toBeTruthy();
  expect(screen.queryByText('A cup on us')).toBeNull();
});

it('shows nothing to whoever has begun something meanwhile', async () => {
  store.dispatch(lock(DND_ALL));
  expect(await show({ props: POP_UP })).toEqual(['busy']);
  store.dispatch(release(DND_ALL));
  expect(await show({ props: POP_UP })).toEqual(['shown']);
});

it.each([
  { action: 'zarbo', props: POP_UP },
  { action: 'ticket', props: { ids: ['t1'] } },
  { action: 'rateapp', props: {} },
  { action: 'primer', permission: 'location' },
  { action: 'update.recommended', props: { type: 'recommended', current: '1', latest: '2' } },
])('takes "$action" away for a link without taking that for an answer', async (request) => {
  expect(await show(request)).toEqual(['shown']);
  await act(async () => {
    ModalManager.hideAllBottomSheets();
    host.withdraw();
  });
  await wait();
  expect(told).toEqual([[Events.ENGAGEMENT_CLOSED, { engageId: 'e', isInterrupted: true }]]);
  expect(await show(request)).toEqual(['shown']);
});

it.each([
  { what: 'allows it', allows: true, answer: 'Turn on notifications', event: Events.ENGAGEMENT_ACCEPTED },
  { what: 'refuses it', allows: false, answer: 'Turn on notifications', event: Events.ENGAGEMENT_DECLINED },
  {
    what: 'changes nothing in the settings',
    now: 'blocked',
    answer: 'Open Settings',
    event: Events.ENGAGEMENT_DECLINED,
  },
  { what: 'wants to be asked later', answer: 'Not now', event: Events.ENGAGEMENT_DECLINED },
  { what: 'goes back', event: Events.ENGAGEMENT_DECLINED },
])('asks for notifications once when the person $what', async ({ allows = false, now = 'unknown', answer, event }) => {
  status = now;
  willAllow = allows;
  const primer = { action: 'primer', type: 'primer', permission: 'notifications' };
  expect(await show(primer)).toEqual(['shown']);
  if (answer) await press(answer);
  else await act(async () => void standIns.pressBack());
  await wait();
  expect(told).toEqual([[event, { engageId: 'e' }]]);
  expect(primerStates.notifications.isInCooldown()).toBe(true);
  expect(await show(primer)).toEqual(['void']);
});

it.each([
  { stars: '5 stars', told: [Events.RATING_RATED, { rating: 5 }] },
  {
    stars: '2 stars',
    text: ' Bigger letters ',
    told: [Events.RATING_REVIEWED, { rating: 2, feedback: 'Bigger letters' }],
  },
])('takes $stars, and asks why when they are few', async ({ stars, text, told: heard }) => {
  await show({ action: 'rateapp', props: { redirectToStore: false } });
  await act(async () => {
    pressNow(stars);
    pressNow('1 star');
  });
  await wait();
  if (text) {
    await act(async () => fireEvent.changeText(screen.getByLabelText(/^Tell us/), text));
    await press('Submit');
  }
  await wait();
  expect(told).toEqual([
    heard,
    [Events.ENGAGEMENT_ACCEPTED, { engageId: 'e' }],
    [Events.ENGAGEMENT_CLOSED, { engageId: 'e' }],
  ]);
});

it('marks each new ticket that the person looks at, and waits for those that have yet to come down', async () => {
  const shown = jest.fn();
  const stop = globalEventEmitter.on(Events.ENGAGE_TICKET_SHOW, shown);
  expect(await show({ action: 'ticket', props: { ids: ['gone'] } })).toEqual(['void']);
  for (const [ids, initialIndex] of [[['t1', 'old', 'gone'], 0] as const, [['t1', 'old'], 1] as const]) {
    expect(await show({ action: 'ticket', props: { ids, initialIndex } })).toEqual(['shown']);
    await wait();
    await act(async () => void standIns.pressBack());
    await wait();
  }
  expect(marked).toEqual([[['t1'], true]]);
  expect(shown.mock.calls).toMatchObject([[{ ticketIds: ['t1', 'old', 'gone'], cardId: 'c' }], [{ cardId: null }]]);
  stop();
});

it.each([
  { now: 'blocked', goesOn: false },
  { now: 'unknown', goesOn: true },
  { now: 'allowed', goesOn: true },
])('asks for a camera that is $now at once, and leads on where it may be used', async ({ now, goesOn }) => {
  status = now;
  willAllow = true;
  const payload = { route: 'Scanner', params: { kind: 'card' }, title: 'Your old card', push: true };
  const outcomes = await show({ action: 'primer', permission: 'camera', resumeAction: { payload } });
  if (!goesOn) await act(async () => void standIns.pressAlertButton('Cancel'));
  await wait();
  expect(outcomes).toEqual(['void']);
  expect(told).toEqual(goesOn ? [[Events.NAVIGATION_REQUESTED, payload]] : []);
});

it('leads on from a camera to a link as whoever has written that', async () => {
  status = 'allowed';
  const asker = { page: 'cafe' };
  const [page, link] = ['https://elsewhere.test', 'orvik://offer/request?id=o'];
  for (const url of [page, link]) {
    await show({ action: 'primer', permission: 'camera', resumeAction: { payload: { url } }, asker });
  }
  expect(told).toEqual([
    [Events.NAVIGATION_REQUESTED, { url: page, asker }],
    [Events.LINK_OPENED, { url: link, opener: { asker } }],
  ]);
});

it('explains any other permission, and hears of each end once', async () => {
  const [onGrant, onDismiss] = [jest.fn(), jest.fn()];
  const explain = () => act(async () => PermissionPrimerModal.show({ permission: 'contacts', onGrant, onDismiss }));
  await explain();
  await wait();
  expect(screen.getByRole('header', { name: 'Orvik needs access to your contacts' })).toBeTruthy();
  await press('Continue');
  await wait();
  const id = await explain();
  await wait();
  await act(async () => PermissionPrimerModal.hide(id));
  await wait();
  expect([onGrant, onDismiss].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
});

it('lets prompts that nobody waits for have their turn', async () => {
  await show({ action: 'primer', permission: 'notifications', variant: 'checkout', onOutcome: undefined });
  await show({ action: 'rateapp', props: { minRating: 3 }, onOutcome: undefined });
  expect(queued).toMatchObject([
    { engageId: 'primer_notifications', data: { options: { variant: 'checkout' } } },
    { engageId: 'e', data: { options: { minRating: 3 } } },
  ]);
  expect(screen.queryByRole('header')).toBeNull();
});
