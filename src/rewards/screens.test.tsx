import { createNavigationContainerRef, NavigationContainer, type ParamListBase } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { until } from '@/core/testing/until';
import { capitalizeModelName, getModelClass } from '@/data/database/models';
import { type Offer, OfferModel } from '@/data/records/offers/offer';
import { type Reward, RewardModel } from '@/data/records/rewards/reward';
import { isOccupied, selectIsGloballyLocked } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { startOfDay, worldId } from '../../tools/backend/world/ids';
import { cardId, type PersonKey } from '../../tools/backend/world/people';
import { rewards } from '../../tools/backend/world/rewards';
import { RewardDetailScreen } from './RewardDetailScreen';
import { RewardsListScreen } from './RewardsListScreen';
import { createRewardRepositoryService } from './rewardRepository';
import { createRewardService } from './rewardService';

const Stack = createNativeStackNavigator();
const container = createNavigationContainerRef<ParamListBase>();
const Nothing = () => null;
/** Nobody asks for a card or its program here. */
const none = {} as never;

let database: Database;
beforeEach(async () => {
  resetGlobalThrottle();
  await globalI18nManager.init();
  database = await openTestDatabase();
  database.write(() => {
    for (const { row } of rewards(startOfDay(Date.now()))) {
      if (row._model !== 'rewardmaster') getModelClass(capitalizeModelName(row._model))?.create(database, row);
    }
  });
  const repository = createRewardRepositoryService(globalEventEmitter);
  const server = { call: async () => ({}) };
  const rewardService = createRewardService(repository, none, none, globalEventEmitter, server as never, () => true);
  setPartyServices({ rewardService } as unknown as PartyServices);
});
afterEach(clearPartyServices);

const stored = (person: PersonKey, programme: string) => {
  const reward = database.objectForPrimaryKey<Reward>('Reward', worldId('reward', person, programme));
  if (!reward) throw new Error(`${person} has no ${programme}`);
  return reward;
};

async function open(name: string, params: object): Promise<void> {
  draw(
    <NavigationContainer ref={container}>
      <Stack.Navigator screenOptions={{ headerShown: false }}>
        <Stack.Screen name="Card" component={Nothing} />
        <Stack.Screen name="RewardsList" component={RewardsListScreen} />
        <Stack.Screen name="RewardDetail" component={RewardDetailScreen} />
        <Stack.Screen name="OfferDetail" component={Nothing} />
      </Stack.Navigator>
    </NavigationContainer>,
    { database },
  );
  await act(async () => container.navigate(name, params));
}
const routes = () => container.getState().routes.map(({ name }) => name);

it('leads from a full card to its voucher, which it asks for once if a push has brought the card alone', async () => {
  const { id, levels } = stored('mira', 'roasts');
  const [offerId] = levels[0]?.offerIds ?? [];
  const voucher = database.objectForPrimaryKey<Offer>('Offer', offerId ?? '');
  const row = voucher?.toJSON() ?? {};
  database.write(() => voucher && database.delete(voucher));
  const asked: unknown[] = [];
  const stop = globalEventEmitter.on(Events.SYNC_MODEL_REQUESTED, (request) => asked.push(request));
  await open('RewardDetail', { rewardSetId: id });
  expect(screen.getByText('Your voucher is on its way.')).toBeTruthy();
  expect(asked).toEqual([{ models: 'Offer' }]);
  stop();

  await act(async () => {
    database.write(() => OfferModel.create(database, row));
  });
  fireEvent.press(screen.getByRole('button', { name: 'View' }));
  expect(container.getCurrentRoute()).toMatchObject({ name: 'OfferDetail', params: { offerId } });
});

it.each([
  ['deleted', { deletedAt: new Date() }],
  ['hidden', { visible: false }],
  ['cancelled', { state: 'cancelled' }],
])('leads to no voucher that is %s', async (_, change) => {
  const { id, levels } = stored('mira', 'roasts');
  const voucher = database.objectForPrimaryKey<Offer>('Offer', levels[0]?.offerIds[0] ?? '');
  database.write(() => voucher && OfferModel.mark(voucher, change));
  await open('RewardDetail', { rewardSetId: id });
  expect(screen.queryByRole('button', { name: 'View' })).toBeNull();
  expect(screen.queryByText('Your voucher is on its way.')).toBeNull();
  expect(screen.queryByText(/^Until|^Ends/)).toBeNull();
});

it.each(['RewardsList', 'RewardDetail'])(
  'lets a tapped notification lead on from %s, and nothing pop up',
  async (name) => {
    await open(name, { cardId: cardId('mira', 'morrowbean'), rewardSetId: stored('mira', 'roasts').id });
    expect([selectIsGloballyLocked(store.getState()), isOccupied(store.getState(), [])]).toEqual([true, false]);
  },
);

it('shows the only stamp card in place of a list of one, and has seen it then', async () => {
  const opened = new Date(Date.now() - 1);
  await open('RewardsList', { cardId: cardId('kenji', 'umaroku') });
  expect(routes()).toEqual(['Card', 'RewardDetail']);
  expect(screen.getByRole('img', { name: '1 of 6 stamps' })).toBeTruthy();
  await act(() => until(() => (stored('kenji', 'bowls').when?.viewed ?? opened) > opened));
});

it('names stamp cards in the list as their brand does in the language of the person', async () => {
  const translated = { globalize: { default: 'de', t: { en: { name: 'Roasts of the season' } } } };
  database.write(() => RewardModel.mark(stored('mira', 'roasts'), translated));
  await open('RewardsList', { cardId: cardId('mira', 'morrowbean') });
  expect(screen.getByText('Roasts of the season')).toBeTruthy();
});

it.each(['gone', 'empty'])('says so when a stamp card is %s, and lets people go', async (rewardSetId) => {
  database.write(() => RewardModel.create(database, { id: 'empty', masterId: 'm', personId: 'p', levels: null }));
  await open('RewardDetail', { rewardSetId });
  expect(screen.getByText('No stamp cards yet')).toBeTruthy();
  await act(async () => fireEvent.press(screen.getByRole('button', { name: 'Back' })));
  expect(routes()).toEqual(['Card']);
});
