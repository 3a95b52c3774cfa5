import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { createNavigationContainerRef, NavigationContainer, type ParamListBase } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, renderHook, screen, waitFor } from '@testing-library/react-native';
import { createCardMasterRepositoryService } from '@/cards/records/cardMasterRepository';
import { createCardRepositoryService } from '@/cards/records/cardRepository';
import { isCatalogueBehind } from '@/cards/search/catalogue';
import { type CardMasterService, createCardMasterService } from '@/cards/services/cardMasterService';
import { givenCard, givenMaster } from '@/cards/testing/records';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import type { Row } from '@/data/records/base/rows';
import { PersonModel } from '@/data/records/person/person';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { standIns } from '@/platform/standIns';
import { createPersonRepositoryService } from '@/settings/person/personRepository';
import { createSettingsService } from '@/settings/service/settingsService';
import { INITIAL_CONTEXT, MorphPhase, type MorphRect, morphContext } from '@/shared/ui/morph/context';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { Refusal, refusalText } from '../services/refusals';
import { CardLibraryScreen } from './CardLibraryScreen';
import { CategoryCardsScreen } from './CategoryCardsScreen';
import { useScrollEnabled } from './data/useIsMorphing';
import type { LibraryRoutes } from './routes';
import { checkCardQualification, showQualificationError } from './selection/refusal';
import { type CardSelection, useCardSelection } from './selection/useCardSelection';

const Stack = createNativeStackNavigator<LibraryRoutes>();
const Tab = createBottomTabNavigator();
const Nothing = () => null;
const Library = () => (
  <Stack.Navigator>
    <Stack.Screen name="CardLibrary" component={CardLibraryScreen} />
    <Stack.Screen name="CategoryCards" component={CategoryCardsScreen} />
    <Stack.Screen name="CardAddScreen" component={Nothing} />
    <Stack.Screen name="CardJoinScreen" component={Nothing} />
    <Stack.Screen name="GiftCardScreen" component={Nothing} />
  </Stack.Navigator>
);

const ME = 'me';
let selection: CardSelection | undefined;
const Probe = () => {
  selection = useCardSelection(ME);
  return null;
};
const container = createNavigationContainerRef<ParamListBase>();
let database: Database;
let service: CardMasterService;

beforeEach(async () => {
  await globalI18nManager.init();
  database = await openTestDatabase();
  database.write(() => PersonModel.create(database, { id: ME }));
  const bus = globalEventEmitter;
  service = createCardMasterService(createCardMasterRepositoryService(bus), createCardRepositoryService(bus), bus);
  const settingsService = createSettingsService(bus);
  settingsService.loadDiscover();
  const personRepository = createPersonRepositoryService(bus);
  const services: Partial<PartyServices> = { cardMasterService: service, settingsService, personRepository };
  setPartyServices(services as PartyServices);
});
afterEach(() => {
  service.dispose();
  clearPartyServices();
});

const given = (id: string, { discover, ...data }: Row & { readonly discover?: Row } = {}) =>
  givenMaster(database, {
    id,
    name: `${id} Club`,
    brand: { short: id, long: id },
    createdAt: new Date(0),
    discover: { enabled: true, regions: [], ...discover },
    ...data,
  });

function open(): void {
  draw(
    <NavigationContainer ref={container}>
      <Tab.Navigator initialRouteName="Library" screenOptions={{ headerShown: false }}>
        <Tab.Screen name="Wallet" component={Nothing} />
        <Tab.Screen name="Library" component={Library} />
      </Tab.Navigator>
    </NavigationContainer>,
    { database },
  );
}

/** In the search bar of the screen in front. */
async function search(text: string): Promise<void> {
  const bars = await screen.findAllByLabelText('Search brands and cards');
  fireEvent.changeText(bars[bars.length - 1] ?? screen.root, text);
}
async function press(name: string | RegExp): Promise<void> {
  const button = await screen.findByRole('button', { name });
  resetGlobalThrottle();
  fireEvent.press(button);
}

const managed = { managed: true };
const preview = { preview: { highlights: [{ benefit: 'Free tea' }] } };

it.each<{ what: string; data: Parameters<typeof given>[1]; screenName?: string; events?: string[] }>([
  {
    what: 'a gift card, whatever else it is',
    data: { features: { managed: true, pay2Join: true }, storedValue: { kind: 'giftcard' }, discover: preview },
    screenName: 'GiftCardScreen',
  },
  {
    what: 'a card whose brand presents it',
    data: { features: managed, discover: preview },
    screenName: 'CardJoinScreen',
    events: ['preview'],
  },
  { what: 'a paid card', data: { features: { pay2Join: true } }, screenName: 'CardJoinScreen' },
  { what: "a brand's card without a page", data: { features: managed }, events: ['registration'] },
  { what: 'a card that people type in', data: { discover: preview }, screenName: 'CardAddScreen' },
])('leads to the right place for $what', async ({ data, screenName = 'CardLibrary', events = [] }) => {
  const told: string[] = [];
  const stop = [
    globalEventEmitter.on(Events.CARDLIBRARY_PREVIEW_OPENED, () => told.push('preview')),
    globalEventEmitter.on(Events.CARD_REGISTRATION_REQUESTED, ({ mode, cardId, trigger }) => {
      expect([mode, cardId, trigger]).toEqual(['add', 'Tealeaf', 'card_library_search']);
      told.push('registration');
    }),
  ];
  given('Tealeaf', data);
  open();
  await search('tealeaf');
  await press(/Tealeaf Club/);
  await waitFor(() => expect([container.getCurrentRoute()?.name, told]).toEqual([screenName, events]));
  for (const release of stop) release();
});

it('loses no tap on a tile while a card that came home still swings there', async () => {
  given('Tealeaf', { features: { pay2Join: true } });
  open();
  await screen.findByRole('button', { name: /Tealeaf Club/ });
  await act(async () => morphContext.set({ ...INITIAL_CONTEXT, phase: MorphPhase.ANIMATING, transitionId: 1 }));
  await act(() => press(/Tealeaf Club/));
  await waitFor(() => expect(container.getCurrentRoute()?.name).toBe('CardJoinScreen'));
  expect(morphContext.value.phase).toBe(MorphPhase.IDLE);
});

it('says of which card it is being found out where it leads', async () => {
  given('Tealeaf', { features: managed });
  const probe = (
    <NavigationContainer>
      <Stack.Navigator>
        <Stack.Screen name="CardLibrary" component={Probe} />
      </Stack.Navigator>
    </NavigationContainer>
  );
  draw(probe, { database });
  const selected = selection?.select('Tealeaf', 'category');
  expect([selection?.isSelecting('Tealeaf'), selection?.isSelecting('Evening')]).toEqual([true, false]);
  await selected;
  expect([selection?.isSelecting('Tealeaf'), selection?.selectingId]).toEqual([false, null]);
});

it('shows the card that the person has instead of a second one', async () => {
  given('Tealeaf', { features: managed, policies: { perUser: 1 } });
  const { id: cardId } = givenCard(database, { personId: ME, masterId: 'Tealeaf', state: 'active' });
  const opened = jest.fn();
  const stop = globalEventEmitter.on(Events.NAVIGATION_REQUESTED, opened);
  open();
  await search('tealeaf');
  await press(/Tealeaf Club/);
  await waitFor(() => expect(standIns.shownAlerts.at(-1)?.title).toBe('Already in your wallet'));
  act(() => standIns.pressAlertButton('View'));
  stop();
  expect(JSON.stringify(opened.mock.calls[0])).toContain(cardId);
});

it('tells any screen whether somebody may get a card, and the person why not', async () => {
  const lastAlert = () => standIns.shownAlerts.at(-1)?.message;
  given('Tealeaf', { policies: { perUser: 1 } });
  givenCard(database, { personId: ME, masterId: 'Tealeaf', state: 'active' });
  const refused = await checkCardQualification('Tealeaf', ME);
  expect(refused).toMatchObject({ qualified: false, reasons: [Refusal.LIMIT_REACHED] });
  const count = standIns.shownAlerts.length;
  showQualificationError({ qualified: true, reasons: [] });
  expect(standIns.shownAlerts).toHaveLength(count);
  showQualificationError({ qualified: false, reasons: [Refusal.LIMIT_REACHED] });
  expect(lastAlert()).toBe(refusalText(Refusal.LIMIT_REACHED));
  showQualificationError({ qualified: false, reasons: [] });
  expect(lastAlert()).toBe("This card isn't available to you right now.");

  expect(await checkCardQualification('nobody knows it', ME)).toBeNull();
  expect(lastAlert()).toBe("We couldn't check if you can get this card. Please try again.");
  clearPartyServices();
  expect(await checkCardQualification('Tealeaf', ME)).toBeNull();
  expect(lastAlert()).toBe("This card's service isn't available right now. Please try again later.");
});

it('offers a card of their own to people who find nothing, unless they have hardly typed', async () => {
  open();
  await search('z');
  await screen.findByText('Type at least two letters.', {}, { timeout: 3000 });
  expect(screen.queryByTestId('empty-state-action-button')).toBeNull();
  await search('車');
  fireEvent.press(await screen.findByTestId('empty-state-action-button', {}, { timeout: 3000 }));
  await waitFor(() => expect(container.getCurrentRoute()?.name).toBe('CardAddScreen'));
});

it('shows all cards of a category, and searches only among them', async () => {
  const cafe = { tags: { category: ['cafe'] } };
  for (const name of ['Tealeaf', 'Morning', 'Evening']) given(name, cafe);
  given('Teashirt', { tags: { category: ['fashion'] } });
  // Featured, and so in no row.
  for (let place = 0; place < 12; place += 1) given(`Star ${place}`, { discover: { featured: true } });
  open();
  await press(/^Food & drink/);
  await waitFor(() => expect(container.getCurrentRoute()?.name).toBe('CategoryCards'));
  await screen.findByText('Evening Club');
  await search('tea');
  await screen.findByText('Cards found: 1');
});

it('keeps the row of a category whose cards all stand above it', async () => {
  given('Tealeaf', { discover: { featured: true }, tags: { category: ['cafe'] } });
  open();
  await screen.findByRole('button', { name: /^Food & drink/ });
});

it('counts all cards of the regions, also those that only a search finds', async () => {
  given('Tealeaf', { tags: { category: ['cafe'] } });
  givenMaster(database, { id: 'Unlisted' });
  given('Elsewhere', { discover: { regions: [{ country: 'JP' }] } });
  given('Switched off', { discover: { enabled: false } });
  given('Hidden', { visible: false });
  open();
  await screen.findByText('2');
});

it('says where a card lands whose tile is drawn, and where one whose tile is not', async () => {
  given('Tealeaf', { discover: { featured: true } });
  open();
  await screen.findByRole('button', { name: /Tealeaf Club/ });
  const placeOf = (masterId: string) =>
    new Promise<MorphRect | null>((callback) =>
      globalEventEmitter.emit(Events.UI_CARD_LIB_PREPARE_FOR_LANDING, { masterId, callback }),
    );
  // Nothing is laid out in a test.
  expect(await placeOf('featured:Tealeaf')).toBeNull();
  expect(await placeOf('Evening')).toMatchObject({ y: 47 + 120 });
});

it('loads the large picture of a line as soon as it is touched', async () => {
  const front = 'https://pictures.test/front.png';
  // Found by a search only: the tiles in sight have theirs already.
  const images = [{ front, thumbnail: 'https://pictures.test/small.png' }];
  givenMaster(database, { id: 'Tealeaf', name: 'Tealeaf Club', images });
  open();
  await search('tealeaf');
  const line = await screen.findByRole('button', { name: /Tealeaf Club/ });
  expect(standIns.prefetchedImages).not.toContain(front);
  fireEvent(line, 'pressIn');
  expect(standIns.prefetchedImages).toContain(front);
});

it('holds a list while a card flies, but not for good', () => {
  jest.useFakeTimers();
  morphContext.set({ ...INITIAL_CONTEXT, phase: MorphPhase.ANIMATING });
  const { result, unmount } = renderHook(useScrollEnabled);
  expect(result.current).toBe(false);
  act(() => jest.advanceTimersByTime(2000));
  expect(result.current).toBe(true);
  unmount();
  morphContext.set(INITIAL_CONTEXT);
  jest.useRealTimers();
});

it('is empty only for somebody to whom no brands have come', async () => {
  open();
  const isCalledEmpty = () => screen.queryByText('No cards here yet') !== null;
  await waitFor(() => expect(isCatalogueBehind(database)).toBe(false));
  expect(isCalledEmpty()).toBe(false);
  act(() => globalEventEmitter.emit(Events.SYNC_MODEL_COMPLETED, { models: ['CardMaster'], success: true }));
  await waitFor(() => expect(isCalledEmpty()).toBe(true));
});

it('forgets the search when the tab is left, and searches again for a word that it is asked for twice', async () => {
  given('Tealeaf');
  open();
  const ask = () => container.navigate('Library', { screen: 'CardLibrary', params: { searchTerm: 'tealeaf' } });
  act(ask);
  await screen.findByText('Cards found: 1');
  act(() => container.navigate('Wallet'));
  act(() => container.navigate('Library'));
  await waitFor(() => expect(screen.getByLabelText('Search brands and cards')).toHaveProp('value', ''));
  act(ask);
  await screen.findByText('Cards found: 1');
});
