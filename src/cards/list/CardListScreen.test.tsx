import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { FlatList } from 'react-native';
import { getAnimatedStyle } from 'react-native-reanimated';
import { CARD_GHOST } from '@/cards/presentation/CardGhost';
import { givenCard, givenMaster } from '@/cards/testing/records';
import { emitSystemEvent, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { ORVIK_ID } from '@/data/records/cards/cardMaster';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { standIns } from '@/platform/standIns';
import { scrollHeaderOffset } from '@/shared/ui/morph/chrome';
import type { MorphView } from '@/shared/ui/morph/context';
import { activateBackwardMorph } from '@/shared/ui/morph/orchestrator';
import { SharedElementOverlay } from '@/shared/ui/morph/SharedElementOverlay';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { followDeletionRequests } from './behaviour/deletionRequests';
import { CardListScreen } from './CardListScreen';
import type { WalletRoutes } from './routes';

const PLACE = { x: 24, y: 300, width: 342, height: 213 };
jest.mock('@/shared/ui/morph/measureView', () => ({ measureView: () => PLACE }));

const Stack = createNativeStackNavigator<WalletRoutes>();
const container = createNavigationContainerRef<WalletRoutes>();
const Opened = () => null;

let database: Database;
let stop: () => void;
let rests: boolean[];

beforeEach(async () => {
  await globalI18nManager.init();
  database = await openTestDatabase();
  const nothing = () => undefined;
  rests = [];
  setPartyServices({
    engageService: { triggerDeferredDiscovery: nothing, setResting: (isResting: boolean) => rests.push(isResting) },
    cardMasterRepository: { findByCategorySlugs: () => [] },
    settingsService: { getUser: () => false, getApp: nothing },
  } as unknown as PartyServices);
  stop = followDeletionRequests();
  resetGlobalThrottle();
  jest.useFakeTimers({ doNotFake: ['queueMicrotask'] });
});
afterEach(() => {
  stop();
  jest.useRealTimers();
  clearPartyServices();
});

const wait = async (milliseconds: number) => {
  for (let passed = 0; passed < milliseconds; passed += 50) {
    await act(async () => void (await jest.advanceTimersByTimeAsync(50)));
  }
};
const row = (name: string) => screen.queryByRole('button', { name: new RegExp(`^${name}`) });
const chosen = () => ['All', 'Food', 'Travel'].filter((name) => screen.queryByRole('radio', { name, checked: true }));

/** So many cards of one brand in one category. */
function givenCards(category: string, count: number): void {
  const name = category.replace(/^./, (letter) => letter.toUpperCase());
  givenMaster(database, { id: category, name, brand: { short: name, long: name }, tags: { category: [category] } });
  for (let index = 0; index < count; index += 1) {
    givenCard(database, { id: `${category}-${index}`, masterId: category, displayName: `Guest ${index}` });
  }
}

async function open(): Promise<void> {
  draw(
    <>
      <NavigationContainer ref={container}>
        <Stack.Navigator>
          <Stack.Screen name="CardsList" component={CardListScreen} />
          <Stack.Screen name="CardDetail" component={Opened} />
        </Stack.Navigator>
      </NavigationContainer>
      <SharedElementOverlay faces={CARD_GHOST} />
    </>,
    { database },
  );
  await wait(300);
}

const flyHome = (cardId: string) =>
  act(() =>
    activateBackwardMorph({
      id: cardId,
      element: { elementType: 'logo' },
      target: {} as MorphView,
      borderRadius: 18,
      destinationRect: { ...PLACE, borderRadius: 18 },
      navigate: () => container.goBack(),
      fallback: () => container.goBack(),
    }),
  );

it('is the place for quiet moments only while it is in front and has cards', async () => {
  await open();
  expect(rests).toEqual([]);
  act(() => givenCards('food', 1));
  await wait(300);
  expect(rests).toEqual([true]);
  act(() => container.navigate('CardDetail', { cardId: 'food-0' }));
  await wait(350);
  expect(rests).toEqual([true, false]);
});

it('comes back to the category that was chosen before a search has led elsewhere', async () => {
  givenCards('food', 12);
  givenCards('travel', 9);
  await open();
  fireEvent.press(screen.getByText('Travel'));
  expect([chosen(), row('Food'), row('Travel, Guest 0') !== null]).toEqual([['Travel'], null, true]);

  act(() => emitSystemEvent(Events.UI_TABBAR_OPEN_SEARCH, {}, undefined, 'test'));
  fireEvent.changeText(screen.getByPlaceholderText(/search/i), 'food guest 3');
  await wait(100);
  fireEvent.press(screen.getByRole('button', { name: /^Food, Guest 3/ }));
  await wait(1500);
  expect([container.getCurrentRoute()?.name, screen.queryByPlaceholderText(/search/i)]).toEqual(['CardDetail', null]);

  flyHome('food-3');
  await wait(1500);
  expect([container.getCurrentRoute()?.name, chosen(), row('Food')]).toEqual(['CardsList', ['Travel'], null]);
});

it('keeps all cards in sight when one comes home that was found among small cards before', async () => {
  givenCards('food', 12);
  givenCards('travel', 9);
  await open();
  fireEvent.press(screen.getByText('Travel'));
  fireEvent.press(screen.getByRole('button', { name: 'Show small cards' }));
  await wait(350);
  act(() => emitSystemEvent(Events.UI_TABBAR_OPEN_SEARCH, {}, undefined, 'test'));
  fireEvent.changeText(screen.getByPlaceholderText(/search/i), 'food guest 3');
  await wait(100);
  fireEvent.press(screen.getByRole('button', { name: /^Food, Guest 3/ }));
  await wait(1500);
  act(() => container.goBack());
  await wait(350);
  fireEvent.press(screen.getByRole('button', { name: 'Show big cards' }));
  act(() => container.navigate('CardDetail', { cardId: 'food-3' }));
  await wait(350);
  flyHome('food-3');
  await wait(1500);
  expect([container.getCurrentRoute()?.name, chosen()]).toEqual(['CardsList', ['All']]);
});

it('shows all cards again when the chosen category has lost its last', async () => {
  givenCards('food', 20);
  givenCards('travel', 9);
  await open();
  fireEvent.press(screen.getByText('Travel'));
  expect([chosen(), row('Food')]).toEqual([['Travel'], null]);
  act(() => database.write(() => database.delete(database.objects('Card').filtered('masterId == "travel"'))));
  await wait(300);
  expect([chosen(), row('Food, Guest 0') !== null]).toEqual([['All'], true]);
});

it('lists a card whose steps the server left empty', async () => {
  givenMaster(database, { id: 'm1', features: { managed: true }, flows: { signup: { steps: null } } });
  givenCard(database, { id: 'c1', displayName: 'Mira Tan', flow: { steps: null, at: null } });
  await open();
  expect(row('Rewards, Mira Tan')).not.toBeNull();
});

it.each([
  { view: 'large', open: open },
  {
    view: 'small',
    open: async () => {
      await open();
      fireEvent.press(screen.getByRole('button', { name: 'Show small cards' }));
      await wait(300);
    },
  },
])('shows and says among $view cards which one is on its way to somebody else', async (list) => {
  givenCards('food', 8);
  database.write(() => Object.assign(database.objectForPrimaryKey('Card', 'food-1') ?? {}, { state: 'transferring' }));
  await list.open();
  expect(screen.getAllByText('Being given away', { includeHiddenElements: true })).toHaveLength(1);
  expect(screen.getAllByRole('button', { name: /Being given away/ })).toEqual([row('Food, Guest 1')]);
});

it.each([
  { needs: 'a yes', card: { sharer: { name: 'Lina' }, flow: { steps: ['done'], at: -1 } }, said: 'Not accepted yet' },
  {
    needs: 'a form',
    card: { when: { paid: new Date() }, flow: { steps: ['register', 'done'], at: 0 } },
    said: 'Not registered yet',
  },
  { needs: 'a payment', card: { flow: { steps: ['payment', 'done'], at: 0 } }, said: 'Not paid yet' },
])('says of a card that it needs $needs before it is of use', async ({ card, said }) => {
  givenMaster(database, { id: 'm1' });
  givenCard(database, { id: 'c1', displayName: 'Mira Tan', ...card });
  await open();
  expect(row(`Rewards, Mira Tan, ${said}`)).not.toBeNull();
  expect(screen.getByText(said, { includeHiddenElements: true })).toBeTruthy();
});

it('invites whoever has only our own card to add others, and nobody else', async () => {
  const invitation = () => screen.queryByText(/^Your cards from shops/);
  givenMaster(database, { id: ORVIK_ID, name: 'Orvik' });
  givenCard(database, { id: 'ours', masterId: ORVIK_ID });
  await open();
  expect(invitation()).not.toBeNull();
  act(() => givenCards('food', 1));
  await wait(300);
  expect(invitation()).toBeNull();
});

it('leaves touches on a card to it where the header has faded away', async () => {
  givenCards('food', 2);
  await open();
  const canAdd = async (offset: number) => {
    act(() => scrollHeaderOffset.set(offset));
    await wait(100);
    return screen.queryByRole('button', { name: 'Add card' }) !== null;
  };
  expect([await canAdd(108), await canAdd(20)]).toEqual([false, true]);
});

it('has its title and a way to add cards again when somebody comes back to where they had scrolled', async () => {
  givenCards('food', 2);
  await open();
  act(() => scrollHeaderOffset.set(108));
  act(() => container.navigate('CardDetail', { cardId: 'food-1' }));
  await wait(500);
  act(() => container.goBack());
  await wait(1500);
  expect(screen.queryByRole('button', { name: 'Add card' })).not.toBeNull();
});

it('lets whoever has many cards see them small, and large again also when only few are left', async () => {
  givenCards('food', 8);
  await open();
  expect(screen.queryByTestId('cardlist-card-small')).toBeNull();
  fireEvent.press(screen.getByRole('button', { name: 'Show small cards' }));
  await wait(300);
  expect(screen.getAllByTestId('cardlist-card-small')).toHaveLength(8);

  act(() => database.write(() => database.delete(database.objects('Card').filtered('id == "food-1"'))));
  await wait(300);
  fireEvent.press(screen.getByRole('button', { name: 'Show big cards' }));
  await wait(300);
  expect([screen.queryByTestId('cardlist-card-small'), row('Food, Guest 0') !== null]).toEqual([null, true]);
  expect(screen.queryByRole('button', { name: /^Show/ })).toBeNull();
});

it('has no ground behind its title when the cards of the other size begin at their top', async () => {
  givenCards('food', 8);
  await open();
  const ground = () => getAnimatedStyle(screen.getByTestId('header-ground')).opacity;
  const size = { width: 390, height: 2000 };
  const scrolled = { contentOffset: { x: 0, y: 200 }, contentSize: size, layoutMeasurement: size };
  fireEvent.scroll(screen.getByRole('button', { name: /^Food, Guest 0/ }), { nativeEvent: scrolled });
  await wait(300);
  expect(ground()).toBe(1);
  fireEvent.press(screen.getByRole('button', { name: 'Show small cards' }));
  await wait(300);
  expect(ground()).toBe(0);
});

it('goes on with a search when a card that it has found is called back before it takes off', async () => {
  givenCards('food', 2);
  await open();
  act(() => emitSystemEvent(Events.UI_TABBAR_OPEN_SEARCH, {}, undefined, 'test'));
  fireEvent.changeText(screen.getByPlaceholderText(/search/i), 'guest 1');
  await wait(300);
  fireEvent.press(screen.getByRole('button', { name: /^Food, Guest 1/ }));
  act(() => void standIns.pressBack());
  await wait(1500);
  expect([container.getCurrentRoute()?.name, screen.queryByPlaceholderText(/search/i) !== null]).toEqual([
    'CardsList',
    true,
  ]);
});

it('ends a search by the way back, and stays', async () => {
  givenCards('food', 2);
  await open();
  act(() => emitSystemEvent(Events.UI_TABBAR_OPEN_SEARCH, {}, undefined, 'test'));
  fireEvent.changeText(screen.getByPlaceholderText(/search/i), 'guest 1');
  await wait(300);
  expect(row('Food, Guest 0')).toBeNull();
  act(() => void standIns.pressBack());
  await wait(300);
  expect([screen.queryByPlaceholderText(/search/i), row('Food, Guest 0') !== null]).toEqual([null, true]);
});

it.each([
  { outcome: 'takes a deleted card away', performDelete: async () => undefined, isLeft: false },
  { outcome: 'keeps a card that could not be deleted', performDelete: () => Promise.reject(new Error()), isLeft: true },
])('$outcome, once its list is in front', async ({ performDelete, isLeft }) => {
  givenCards('food', 2);
  await open();
  act(() => container.navigate('CardDetail', { cardId: 'food-1' }));
  await wait(500);
  const remove = jest.fn(async () => {
    await performDelete();
    database.write(() => database.delete(database.objects('Card').filtered('id == "food-1"')));
  });
  act(
    () =>
      void globalEventEmitter.emit(Events.CARD_DELETE_REQUESTED, { cardId: 'food-1', performDelete: remove }, 'test'),
  );
  expect(remove).not.toHaveBeenCalled();
  act(() => container.goBack());
  await wait(1500);
  expect([remove.mock.calls.length, row('Food, Guest 1') !== null, row('Food, Guest 0') !== null]).toEqual([
    1,
    isLeft,
    true,
  ]);
});

it('deletes a card at once while there is no list to show it', async () => {
  const performDelete = jest.fn(async () => undefined);
  await globalEventEmitter.emit(Events.CARD_DELETE_REQUESTED, { cardId: 'food-1', performDelete }, 'test');
  expect(performDelete).toHaveBeenCalledTimes(1);
});

it('scrolls to a card that somebody asks for, and only shows its bars for one that has just landed', async () => {
  givenCards('food', 20);
  await open();
  const scrollToIndex = jest.spyOn(FlatList.prototype, 'scrollToIndex').mockReturnValue();
  const ask = (cardId: string) =>
    act(
      () => void globalEventEmitter.emit(Events.UI_CARD_LIST_SCROLL_TO_CARD, { cardId, restoreChrome: true }, 'test'),
    );
  ask('gone');
  ask('food-3');
  expect(scrollToIndex.mock.calls).toEqual([[{ index: expect.any(Number), viewPosition: 0.5, animated: false }]]);

  act(() => container.navigate('CardDetail', { cardId: 'food-3' }));
  await wait(350);
  flyHome('food-3');
  await wait(1000);
  act(() => scrollHeaderOffset.set(108));
  ask('food-3');
  await wait(1000);
  expect([scrollToIndex.mock.calls.length, scrollHeaderOffset.value]).toEqual([1, 0]);
  scrollToIndex.mockRestore();
});
