import type { NavigationContainerRefWithCurrent, ParamListBase } from '@react-navigation/native';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { PartyProviders } from '@/app/party/PartyProviders';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { createRouterService } from '@/links/routerService';
import type { Database } from '@/platform/database/types';
import { standIns } from '@/platform/standIns';
import { tabBarRegistry } from '@/shared/ui/tabBar/tabBarRegistry';
import { PartyNavigator } from './PartyNavigator';

const METRICS = { frame: { x: 0, y: 0, width: 390, height: 844 }, insets: { top: 0, left: 0, right: 0, bottom: 0 } };
const MEMBER = { isAuthenticated: true, onboarded: true, personId: 'p' };
const DAY = new Date(0);

let database: Database;
let releases: Array<() => void> = [];

const follow = (event: string) => {
  const heard: unknown[] = [];
  releases.push(globalEventEmitter.on(event, (data: unknown) => heard.push(data)));
  return heard;
};

/** Draws the navigator over one message for the Discover tab, and answers the handle that the router gets. */
async function draw(): Promise<NavigationContainerRefWithCurrent<ParamListBase>> {
  database = await openTestDatabase();
  const message = { id: 'm1', kind: 'discover', templateId: 't', personId: 'p', createdAt: DAY, modifiedAt: DAY };
  database.write(() => database.create('Message', message));
  const setNavigationRef = jest.spyOn(createRouterService(globalEventEmitter), 'setNavigationRef');
  render(
    <SafeAreaProvider initialMetrics={METRICS}>
      <PartyProviders realm={database} authState={MEMBER}>
        <PartyNavigator />
      </PartyProviders>
    </SafeAreaProvider>,
  );
  await waitFor(() => expect(setNavigationRef).toHaveBeenCalled());
  return setNavigationRef.mock.calls[0]?.[0] as NavigationContainerRefWithCurrent<ParamListBase>;
}

const TABS = ['Wallet', 'Discover', 'Card library', 'Profile'];
const tabs = () => TABS.filter((name) => screen.queryByRole('button', { name }));

beforeAll(() => globalI18nManager.init());
afterEach(() => {
  for (const release of releases) release();
  releases = [];
  jest.restoreAllMocks();
});

it('has Discover in the bar while there are messages, else the library, and changes for nobody who is in it', async () => {
  const container = await draw();
  expect(tabs()).toEqual(['Wallet', 'Discover', 'Profile']);
  const ticks = follow(Events.UI_HAPTIC_FEEDBACK);
  fireEvent.press(screen.getByRole('button', { name: 'Discover' }));
  expect(container.getCurrentRoute()?.name).toBe('Discover');
  expect(ticks).toEqual([{ type: 'impactLight', reason: 'tab_bar_icon_press' }]);

  act(() => database.write(() => database.delete(database.objects('Message'))));
  expect(container.getCurrentRoute()?.name).toBe('Discover');
  expect(tabs()).toEqual(['Wallet', 'Discover', 'Profile']);
  fireEvent.press(screen.getByRole('button', { name: 'Wallet' }));
  expect(tabs()).toEqual(['Wallet', 'Card library', 'Profile']);
});

it('leads back by the back key, screen by screen', async () => {
  const container = await draw();
  act(() => container.navigate('MainApp', { screen: 'Me' }));
  act(() => container.navigate('OfferDetail'));
  const passed = [1, 2, 3].map(() => {
    act(() => void standIns.pressBack());
    return container.getCurrentRoute()?.name;
  });
  expect(passed).toEqual(['Me', 'CardsList', 'CardsList']);
});

it('tells once that a navigation has ended, and where', async () => {
  const container = await draw();
  const ended = follow(Events.ENGAGE_NAVIGATION_COMPLETED);
  act(() => container.navigate('OfferDetail'));
  await waitFor(() => expect(ended).toEqual([{ route: 'OfferDetail' }]));
  act(() => container.goBack());
  await waitFor(() => expect(ended).toEqual([{ route: 'OfferDetail' }, { route: 'CardsList' }]));
});

it('draws no bar without a screen that it belongs to, and offers the search only when asked', async () => {
  await draw();
  const searches = follow(Events.UI_TABBAR_OPEN_SEARCH);
  act(() => tabBarRegistry.setSearchPillActive(true));
  fireEvent.press(screen.getByRole('button', { name: 'Search cards' }));
  expect(searches).toHaveLength(1);
  act(() => tabBarRegistry.suppress('morph'));
  expect(tabs()).toEqual([]);
  act(() => tabBarRegistry.__reset());
});
