import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, screen } from '@testing-library/react-native';
import type { WalletRoutes } from '@/cards/list/routes';
import { givenCard, givenMaster } from '@/cards/testing/records';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import type { Row } from '@/data/records/base/rows';
import { OfferModel } from '@/data/records/offers/offer';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { isDeepLinkTransitionActive, setDeepLinkTransitionPending } from '@/links/deepLinkTransition';
import { RouterService } from '@/links/routerService';
import type { Database } from '@/platform/database/types';
import { Hold } from '@/platform/hold/types';
import { standIns } from '@/platform/standIns';
import { OverlayManager } from '@/shared/ui/overlays/overlayManager';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { CardDetailScreen } from './CardDetailScreen';

const Stack = createNativeStackNavigator<WalletRoutes>();
const container = createNavigationContainerRef<WalletRoutes>();
const Wallet = () => null;
const TOUCH = 'startShouldSetResponderCapture';
const setFocusedCard = jest.fn<void, [string?]>();
const getWidgetsForCard = jest.fn<Promise<readonly object[]>, []>();

let database: Database;

beforeEach(async () => {
  await globalI18nManager.init();
  database = await openTestDatabase();
  givenMaster(database, { brand: { short: 'Bean', long: 'Bean' } });
  const nothing = async () => null;
  const none = async () => [];
  const find = (type: string) => async (id: string) => database.objectForPrimaryKey(type, id);
  getWidgetsForCard.mockReset().mockResolvedValue([]);
  setPartyServices({
    engageService: { setFocusedCard },
    cardRepository: { findById: find('Card'), markUsed: nothing },
    cardMasterRepository: { findById: find('CardMaster') },
    widgetService: { getWidgetsForCard, destroyWidgetsForCard: () => undefined },
    placeListService: { getPlacesForCard: none },
    placeRepository: { findByCardId: none },
    cardService: { getShiftSession: nothing, getCardACL: none },
    personService: { getPerson: () => null },
    spotSessionManager: { getActiveSession: nothing, getShiftSession: () => null },
  } as unknown as PartyServices);
  resetGlobalThrottle();
  jest.useFakeTimers({ doNotFake: ['queueMicrotask'] });
});
afterEach(() => {
  standIns.reset();
  jest.useRealTimers();
  clearPartyServices();
});

const wait = (milliseconds: number) => act(async () => void (await jest.advanceTimersByTimeAsync(milliseconds)));
const route = () => container.getCurrentRoute()?.name;
const isShown = (name: string) => screen.queryByRole('button', { name }) !== null;
/** The side that is turned away is hidden from everybody. */
const side = () => (screen.queryByText('1234 5678') ? 'back' : 'front');

const CARD = { id: 'c1', number: '1234 5678', displayName: 'Mira Tan' };

async function open(card: Row | null = {}, params: Partial<WalletRoutes['CardDetail']> = {}): Promise<void> {
  if (card) givenCard(database, { ...CARD, ...card });
  draw(
    <NavigationContainer ref={container}>
      <Stack.Navigator>
        <Stack.Screen name="CardsList" component={Wallet} />
        <Stack.Screen name="CardDetail" component={CardDetailScreen} />
        <Stack.Screen name="CardEdit" component={Wallet} />
      </Stack.Navigator>
    </NavigationContainer>,
    { database },
  );
  act(() => container.navigate('CardDetail', { cardId: 'c1', ...params }));
  await wait(2000);
}

it('turns to its number by itself, and to its front again before the screen closes', async () => {
  await open();
  expect([side(), setFocusedCard.mock.lastCall]).toEqual(['back', ['c1', expect.any(Function)]]);
  act(() => void standIns.pressBack());
  await wait(100);
  expect([side(), route()]).toEqual(['front', 'CardDetail']);
  await wait(600);
  expect([route(), setFocusedCard.mock.lastCall]).toEqual(['CardsList', []]);
});

it('closes at once when the way back is asked for twice, and closes nothing else', async () => {
  await open();
  act(() => void standIns.pressBack());
  await wait(50);
  act(() => void standIns.pressBack());
  expect(route()).toBe('CardsList');
  await wait(3000);
  expect(container.getRootState()?.routes).toHaveLength(1);
});

it('closes only itself when another screen has opened on its way back', async () => {
  await open();
  act(() => void standIns.pressBack());
  await wait(50);
  act(() => container.navigate('CardEdit', { cardId: 'c1' }));
  await wait(3000);
  expect(container.getRootState()?.routes.map(({ name }) => name)).toEqual(['CardsList', 'CardEdit']);
});

it.each([
  { list: 'can not show the row', answer: (callback: (rect: null) => void) => callback(null), within: 700 },
  { list: 'never answers', answer: () => undefined, within: 1700 },
])('closes without a flight when the list $list', async ({ answer, within }) => {
  givenMaster(database, { tags: { category: [' Food'] } });
  const asked: unknown[] = [];
  const stop = globalEventEmitter.on(Events.UI_CARD_LIST_PREPARE_FOR_LANDING, ({ callback, cardCategories }) => {
    asked.push(cardCategories);
    answer(callback);
  });
  await open({}, { morphOnBack: true });
  act(() => void standIns.pressBack());
  await wait(within);
  stop();
  expect([route(), asked]).toEqual(['CardsList', [['food']]]);
});

it('gives the screen to a card that is held on its side', async () => {
  await open();
  expect(isShown('Back')).toBe(true);
  act(() => standIns.holdPhone(Hold.LANDSCAPE_LEFT));
  await wait(1500);
  expect(isShown('Back')).toBe(false);
  act(() => standIns.holdPhone(Hold.FACE_UP));
  await wait(1500);
  expect(isShown('Back')).toBe(false);
  act(() => standIns.holdPhone(Hold.PORTRAIT));
  await wait(1500);
  expect(isShown('Back')).toBe(true);
});

it('keeps a card as it lies for whoever locks it, and then follows the phone again', async () => {
  await open();
  const lock = () => screen.queryByRole('switch', { name: 'Keep the card this way round' });
  expect(lock()).toBeNull();
  act(() => standIns.holdPhone(Hold.LANDSCAPE_LEFT));
  await wait(1500);
  fireEvent.press(screen.getByRole('switch'));
  act(() => standIns.holdPhone(Hold.PORTRAIT));
  await wait(1500);
  expect([lock()?.props.accessibilityState.checked, isShown('Back')]).toEqual([true, false]);
  fireEvent.press(screen.getByRole('switch'));
  await wait(1500);
  expect([lock(), isShown('Back')]).toEqual([null, true]);
});

it('asks how the phone is held only while the card is in sight, and then follows it', async () => {
  const isWatched = () => standIns.isHoldWatched();
  await open();
  const seen = [isWatched()];
  act(() => standIns.sendToBackground());
  seen.push(isWatched());
  act(() => standIns.bringToForeground());
  act(() => container.navigate('CardEdit', { cardId: 'c1' }));
  seen.push(isWatched());
  act(() => standIns.holdPhone(Hold.LANDSCAPE_LEFT));
  act(() => container.goBack());
  await wait(1500);
  expect([...seen, isWatched(), isShown('Back')]).toEqual([true, false, false, true, false]);
});

it('keeps a card upright that still has to be registered', async () => {
  await open({ flow: { steps: ['register', 'done'], at: 0 } });
  act(() => standIns.holdPhone(Hold.LANDSCAPE_LEFT));
  await wait(1500);
  expect([side(), isShown('Back'), isShown('Accept')]).toEqual(['front', true, true]);
});

it('says whose card it is also before it can be used', async () => {
  await open({ flow: { steps: ['register', 'done'], at: 0 } });
  expect(screen.getByRole('image', { name: /^Bean, .*Mira Tan$/ })).toBeOnTheScreen();
});

it('shows what its opener knows of a card until its program is there', async () => {
  await open({ masterId: 'm2' }, { brandName: 'Fox', cardName: 'Fox Stamps' });
  expect([screen.queryByText('Fox Stamps'), screen.queryByRole('image', { name: 'Fox Stamps' })]).toEqual([
    expect.anything(),
    expect.anything(),
  ]);
});

it.each([
  ['declined as long as nobody has said yes to it', {}, ['Accept', 'No, thanks']],
  ['deleted once it is accepted, though it was never registered', { accepted: new Date() }, ['Register', 'Delete']],
])('can be %s', async (_how, when, buttons) => {
  await open({ flow: { steps: ['register', 'done'], at: 0 }, when });
  expect(['Accept', 'No, thanks', 'Register', 'Delete'].filter(isShown)).toEqual(buttons);
});

it('can be cleared away once a friend has taken it, and not before', async () => {
  await open({ state: 'transferring' });
  const seen = [isShown('Delete')];
  act(() =>
    database.write(() => Object.assign(database.objectForPrimaryKey('Card', 'c1') ?? {}, { state: 'transferred' })),
  );
  await wait(100);
  expect([...seen, isShown('Delete')]).toEqual([false, true]);
});

it('loads its widgets once more for a person who asks', async () => {
  getWidgetsForCard.mockRejectedValueOnce(new Error('No'));
  await open();
  fireEvent.press(screen.getByRole('button', { name: 'Try again' }));
  await wait(100);
  expect([getWidgetsForCard.mock.calls.length, isShown('Try again')]).toEqual([2, false]);
});

it('follows what its program changes while it is open', async () => {
  await open();
  act(() => void givenMaster(database, { widgets: [{ id: 'w1', key: 'bag', kind: 'bag', label: 'Bag' }] }));
  await wait(100);
  act(() => void givenMaster(database, { widgets: [{ id: 'w1', key: 'bag', kind: 'bag', label: 'Basket' }] }));
  await wait(100);
  expect(getWidgetsForCard).toHaveBeenCalledTimes(3);
  act(() => void givenMaster(database, { minAppVersion: '99.0.0' }));
  await wait(100);
  expect(isShown('Update')).toBe(true);
});

describe('a widget that a link wants', () => {
  const onPress = jest.fn();
  const offers = {
    id: 'w1',
    key: 'offers',
    kind: 'offer',
    label: 'Offers',
    order: 0,
    visible: true,
    onPress,
    setNavParam: jest.fn(),
  };
  const arrive = async () => {
    getWidgetsForCard.mockResolvedValue([offers]);
    act(() => globalEventEmitter.emit(Events.PLACELIST_UPDATED, {}));
    await wait(100);
  };
  beforeEach(() => onPress.mockReset());

  describe('for an offer', () => {
    const give = (more = {}) => {
      const offer = { id: 'o1', masterId: 'm1', cardId: 'c1', personId: 'p1', state: 'active', ...more };
      database.write(() => OfferModel.create(database, offer));
    };
    const hear = () =>
      globalEventEmitter.emit(Events.SYNC_FETCH_COMPLETED, { model: 'Offer', ids: ['o1'], success: true });
    const told = () => OverlayManager.getItems().flatMap(({ props }) => ('message' in props ? [props.message] : []));
    const GONE = "We couldn't find this. It may no longer be available.";
    const SLOW = 'This is taking longer than usual. Please try again.';
    let router: RouterService;
    beforeEach(() => {
      router = new RouterService(globalEventEmitter);
      givenMaster(database, { widgets: [{ id: 'w1', key: 'gifts', kind: 'offer' }] });
      getWidgetsForCard.mockResolvedValue([{ ...offers, key: 'gifts' }]);
    });
    afterEach(() => {
      router.destroy();
      OverlayManager.clear();
    });
    const lead = async () => {
      await open();
      router.setNavigationRef(container as never);
      const params = { cardId: 'c1', widgetKey: 'offer', entityId: 'o1' };
      act(() => globalEventEmitter.emit(Events.NAVIGATION_REQUESTED, { route: 'CardDetail', params, directNav: true }));
      await wait(1000);
    };

    it.each([
      { why: 'comes late', arrival: [give, hear], within: 100, opened: [['o1']], reads: [] },
      { why: 'never comes', arrival: [], within: 8000, opened: [[undefined]], reads: [SLOW] },
      { why: 'nobody knows', arrival: [hear], within: 100, opened: [[undefined]], reads: [GONE] },
    ])('waits with a sign, and opens what there is when it $why', async ({ arrival, within, opened, reads }) => {
      await lead();
      expect([told(), onPress.mock.calls]).toEqual([['Opening…'], []]);
      act(() => {
        for (const step of arrival) step();
      });
      await wait(within);
      expect([told(), onPress.mock.calls]).toEqual([reads, opened]);
    });

    it('says so when it was deleted', async () => {
      give({ deletedAt: new Date() });
      await lead();
      expect([told(), onPress.mock.calls]).toEqual([[GONE], [[undefined]]]);
    });

    it('lets go of it when the person touches the card', async () => {
      await lead();
      fireEvent(screen.getByTestId('card-stage'), TOUCH);
      await wait(100);
      act(() => {
        give();
        hear();
      });
      await wait(100);
      expect([told(), onPress.mock.calls]).toEqual([[], []]);
    });
  });

  it('uncovers the card when it is not there', async () => {
    getWidgetsForCard.mockResolvedValue([{ ...offers, key: 'bag', kind: 'bag' }]);
    setDeepLinkTransitionPending(true);
    await open({}, { widgetKey: 'offers' });
    expect(isDeepLinkTransitionActive()).toBe(false);
  });

  it.each([
    { case: 'the widgets did not load', first: () => Promise.reject(new Error('No')) },
    { case: 'it was not among the widgets', first: async () => [{ ...offers, id: 'w2', key: 'bag' }] },
  ])('opens as it appears, once, when $case at first', async ({ first }) => {
    getWidgetsForCard.mockImplementation(first);
    await open({}, { widgetKey: 'offers', entityId: 'o1' });
    expect(onPress).not.toHaveBeenCalled();
    await arrive();
    await arrive();
    expect(onPress.mock.calls).toEqual([['o1']]);
  });

  it.each([
    { doing: 'has touched the screen', turnAway: [() => fireEvent(screen.getByTestId('card-stage'), TOUCH)] },
    { doing: 'is on the way back', turnAway: [() => void standIns.pressBack()] },
    {
      doing: 'was on another screen',
      turnAway: [() => container.navigate('CardEdit', { cardId: 'c1' }), () => container.goBack()],
    },
  ])('stays closed for somebody who $doing meanwhile', async ({ turnAway }) => {
    await open({}, { widgetKey: 'offers' });
    for (const step of turnAway) act(step);
    await arrive();
    expect(onPress).not.toHaveBeenCalled();
  });
});

it.each([
  { end: 'is deleted', change: { deletedAt: new Date() } },
  { end: 'is taken back', change: { state: 'revoked' } },
])('closes when its card $end elsewhere', async ({ change }) => {
  await open();
  act(() => givenCard(database, { id: 'c1', ...change }));
  await wait(100);
  expect(route()).toBe('CardsList');
});
