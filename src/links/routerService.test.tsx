import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import {
  createNavigationContainerRef,
  NavigationContainer,
  type NavigationState,
  type ParamListBase,
  type PartialState,
  useFocusEffect,
  useRoute,
} from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, render } from '@testing-library/react-native';
import { type ComponentType, useCallback, useEffect } from 'react';
import { givenCard, givenMaster } from '@/cards/testing/records';
import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { NavigationRequest, ScreenFacts } from './navigationRequest';
import { RouterService } from './routerService';

const drawn = jest.fn();
/** Screens that take themselves for the one in front. */
const attentive = new Set<string>();
/** Runs once, when a screen has got new parameters. */
let whenChanged: (() => void) | undefined;
const Nothing = () => {
  const { name, params } = useRoute();
  useEffect(() => drawn(), []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is about the change
  useEffect(() => {
    const work = whenChanged;
    whenChanged = undefined;
    work?.();
  }, [params]);
  useFocusEffect(
    useCallback(() => {
      attentive.add(name);
      return () => void attentive.delete(name);
    }, [name]),
  );
  return null;
};

function stackOf(...names: string[]): ComponentType {
  const Stack = createNativeStackNavigator();
  return () => (
    <Stack.Navigator>
      {names.map((name) => (
        <Stack.Screen key={name} name={name} component={Nothing} />
      ))}
    </Stack.Navigator>
  );
}

const Wallet = stackOf('CardsList', 'CardDetail', 'CardEdit');
const Library = stackOf('CardLibrary', 'CardJoinScreen', 'GiftCardScreen');
const Tab = createBottomTabNavigator();
const Tabs = () => (
  <Tab.Navigator>
    <Tab.Screen name="Wallet" component={Wallet} />
    <Tab.Screen name="Library" component={Library} />
  </Tab.Navigator>
);
const Root = createNativeStackNavigator();
const OVER_THE_TABS = [
  ...['OfferDetail', 'TicketDetail', 'RewardsList', 'RewardDetail', 'MessageList', 'MessageScreen'],
  ...['BrowserScreen', 'AppletScreen'],
];

const screens: Readonly<Record<string, ScreenFacts>> = {
  OfferDetail: { overCard: true, entity: { kinds: ['offer'], param: 'offerId', turnsBy: Events.OFFER_NAVIGATE } },
  TicketDetail: { overCard: true, entity: { kinds: ['ticket'], param: 'ticketId', turnsBy: Events.TICKET_NAVIGATE } },
  RewardDetail: { overCard: true, entity: { kinds: ['reward'], param: 'rewardSetId' } },
  MessageScreen: { entity: { kinds: ['message', 'receipt'], param: 'messageId' } },
};

const container = createNavigationContainerRef<ParamListBase>();
let bus: OrvikEventEmitter;
let router: RouterService;

beforeEach(async () => {
  const database = await openTestDatabase();
  const names = { offer: 'gifts', reward: 'stamps' };
  const widgets = Object.entries(names).map(([kind, key]) => ({ id: key, kind, key }));
  givenMaster(database, { widgets });
  for (const id of ['c1', 'c2']) givenCard(database, { id });
  givenCard(database, { id: 'gone', masterId: 'm2', deletedAt: new Date() });
  const owned = { masterId: 'm1', cardId: 'c1', personId: 'p1', createdAt: new Date() };
  database.write(() => {
    database.create('Offer', { id: 'o1', state: 'active', ...owned });
    database.create('Offer', { id: 't1', kind: 'ticket', state: 'active', ...owned });
    database.create('Reward', { id: 'r1', levels: [{}], ...owned });
    database.create('Message', { id: 'x1', templateId: 't', createdAt: new Date() });
  });
  bus = new OrvikEventEmitter();
  router = new RouterService(bus);
});
afterEach(() => router.destroy());
const closeSheets = jest.fn();

function draw(): void {
  render(
    <NavigationContainer ref={container} onReady={() => router.setNavigationRef(container, screens, closeSheets)}>
      <Root.Navigator>
        <Root.Screen name="MainApp" component={Tabs} />
        {OVER_THE_TABS.map((name) => (
          <Root.Screen key={name} name={name} component={Nothing} />
        ))}
      </Root.Navigator>
    </NavigationContainer>,
  );
}

type State = NavigationState | PartialState<NavigationState>;
type Route = State['routes'][number];

const shownIn = (params: object = {}) => Object.values(params).find((value) => /^[a-z]\d$/.test(String(value)));
const inFront = ({ type, routes, index }: State): readonly Route[] =>
  type === 'tab' ? routes.slice(index ?? 0, (index ?? 0) + 1) : routes;
const pathOf = ({ name, params, state }: Route): string =>
  state ? inFront(state).map(pathOf).join(' > ') : [name, shownIn(params)].filter(Boolean).join(' ');

/** Every open screen with the card or thing that it shows; "|" parts what lies over the tabs. */
const opened = (): string => container.getRootState()?.routes.map(pathOf).join(' | ') ?? '';

const ask = (request: NavigationRequest) => act(() => bus.emit(Events.NAVIGATION_REQUESTED, request));
const card = (cardId: string, more: object = {}): NavigationRequest => ({
  route: 'MainApp',
  params: { screen: 'Wallet', params: { screen: 'CardDetail', params: { cardId, ...more } } },
  directNav: true,
});
const preview = { screen: 'Library', params: { screen: 'CardJoinScreen', params: { masterId: 'm1' } } };

it('takes sheets away with the screen that they lie over', () => {
  draw();
  ask({ route: 'MessageScreen', params: { id: 'm1' } });
  expect(closeSheets).not.toHaveBeenCalled();
  ask(card('c1'));
  expect(closeSheets).toHaveBeenCalledTimes(1);
});

it.each<{ before?: NavigationRequest[]; request: NavigationRequest; after: string; why: string }>([
  { request: card('c1'), after: 'CardsList > CardDetail c1', why: 'a card opens over the list' },
  {
    before: [card('c1')],
    request: card('c2'),
    after: 'CardsList > CardDetail c2',
    why: 'another card takes its place',
  },
  {
    before: [{ url: 'https://brand.example', title: 'u1' }],
    request: card('c1'),
    after: 'CardsList > CardDetail c1',
    why: 'back from a card never leads to a page that was open',
  },
  {
    before: [{ route: 'MainApp', params: preview, directNav: true }],
    request: card('c1'),
    after: 'CardsList > CardDetail c1',
    why: 'nor into the library',
  },
  {
    request: { route: 'MainApp', params: preview, directNav: true },
    after: 'CardLibrary > CardJoinScreen m1',
    why: 'a card that can be had opens over the library',
  },
  {
    before: [card('c1'), { url: 'https://brand.example' }],
    request: { route: 'MainApp', params: { screen: 'Wallet', params: { screen: 'CardsList' } }, directNav: true },
    after: 'CardsList',
    why: 'the list comes without what lay over it',
  },
  {
    request: { route: 'OfferDetail', cardId: 'c1', offer: 'o1' },
    after: 'CardsList > CardDetail c1 | OfferDetail c1',
    why: 'an offer opens over its card',
  },
  {
    request: { route: 'TicketDetail', cardId: 'c1', ticketId: 't1' },
    after: 'CardsList > CardDetail c1 | TicketDetail c1',
    why: 'so does a ticket',
  },
  {
    before: [{ url: 'https://brand.example' }],
    request: { route: 'CardDetail', params: { entityId: 't1', widgetKind: 'offer' }, directNav: true },
    after: 'CardsList > CardDetail c1 | TicketDetail t1',
    why: 'what no widget of its card shows opens by itself',
  },
  {
    before: [card('c1')],
    request: { screen: 'CardEdit', params: { cardId: 'c1' } },
    after: 'CardsList > CardDetail c1 > CardEdit c1',
    why: 'a card is edited over its own screen',
  },
  {
    before: [{ url: 'https://brand.example' }],
    request: { route: 'MainApp', params: { screen: 'Library' } },
    after: 'CardLibrary',
    why: 'there is one set of tabs',
  },
  { request: { url: 'https://brand.example' }, after: 'CardsList | BrowserScreen', why: 'an address opens a browser' },
  {
    request: { url: 'https://brand.example', sourceWidgetKind: 'applet' },
    after: 'CardsList | AppletScreen',
    why: 'that of an applet its own screen',
  },
  { request: {}, after: 'CardsList', why: 'a request for nothing changes nothing' },
  { request: card('', { masterId: 'm1' }), after: 'CardsList > CardDetail c1', why: 'a program stands for its card' },
  { before: [card('c2')], request: card('gone'), after: 'CardsList', why: 'a card that is gone leaves the wallet' },
  {
    request: { route: 'CardDetail', params: { entityId: 'x1', widgetKind: 'message' }, directNav: true },
    after: 'CardsList | MessageScreen x1',
    why: 'a message may belong to no card',
  },
  {
    before: [card('c1'), { route: 'RewardsList', params: { cardId: 'c1', widgetKey: 'stamps' } }],
    request: card('c1', { widgetKey: 'stamps', entityId: 'r1' }),
    after: 'CardsList > CardDetail c1 | RewardsList c1 | RewardDetail r1',
    why: 'what stands in an open list opens over it',
  },
])('$why', async ({ before = [], request, after }) => {
  draw();
  for (const earlier of before) await ask(earlier);
  await ask(request);
  expect(opened()).toBe(after);
});

it('draws nothing anew that stands already', async () => {
  draw();
  await ask({ url: 'https://brand.example' });
  drawn.mockClear();
  await ask(card('c1'));
  expect([opened(), drawn.mock.calls.length]).toEqual(['CardsList > CardDetail c1', 1]);
});

it.each([
  ['at rest', (open: () => void) => open()],
  [
    'while the screens hear of another change',
    (open: () => void) => {
      whenChanged = open;
      container.setParams({ sorted: true });
    },
  ],
])('tells the wallet that a card and its offer lie over it: %s', async (_when, during) => {
  draw();
  await act(async () => during(() => bus.emit(Events.NAVIGATION_REQUESTED, { route: 'OfferDetail', cardId: 'c1' })));
  expect([...attentive]).toEqual(['OfferDetail']);
  act(() => container.goBack());
  expect([...attentive]).toEqual(['CardDetail']);
});

it('leaves no card open in the wallet behind what it leads to in the library', async () => {
  draw();
  await ask(card('c1'));
  await ask({ route: 'MainApp', params: preview, directNav: true });
  await ask({ route: 'MainApp', params: { screen: 'Wallet' } });
  expect(opened()).toBe('CardsList');
});

it('keeps what is asked for before there is a navigator, each place once', async () => {
  await ask(card('c1'));
  await ask({ route: 'OfferDetail', cardId: 'c2', timestamp: 1 });
  await ask({ route: 'OfferDetail', cardId: 'c2', timestamp: 2 });
  draw();
  expect(opened()).toBe('CardsList > CardDetail c2 | OfferDetail c2');
});

it('keeps what is asked for between two sets of screens, and knows the tab in front', async () => {
  draw();
  await ask({ route: 'MainApp', params: { screen: 'Library' } });
  expect(router.getFocusedMainAppTabName()).toBe('Library');
  router.removeNavigationRef();
  await ask(card('c1'));
  expect([opened(), router.getFocusedMainAppTabName()]).toEqual(['CardLibrary', undefined]);
  act(() => router.setNavigationRef(container));
  expect([opened(), router.getFocusedMainAppTabName()]).toEqual(['CardsList > CardDetail c1', 'Wallet']);
});

it('tells the card that is shown what of it is wanted, and moves nothing', async () => {
  draw();
  await ask(card('c1'));
  const asked: unknown[] = [];
  bus.on(Events.WIDGET_OPEN_REQUESTED, (data) => asked.push(data));
  await ask(card('c1', { widgetKey: 'offer', offerId: 'o1' }));
  await ask(card('c1'));
  expect(asked).toEqual([{ cardId: 'c1', widgetKey: 'gifts', entityId: 'o1' }]);
  expect(opened()).toBe('CardsList > CardDetail c1');
});
