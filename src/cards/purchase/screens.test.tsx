import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { toCard } from '@/actions/routes';
import { RenewalNotice } from '@/cards/detail/RenewalNotice';
import { GiftCardScreen } from '@/cards/giftCards/GiftCardScreen';
import { CardJoinScreen } from '@/cards/join/CardJoinScreen';
import type { LibraryRoutes } from '@/cards/library/routes';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { CardState } from '@/data/records/cards/card';
import { PersonModel } from '@/data/records/person/person';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { BRANDS, type BrandKey } from '../../../tools/backend/world/brands';
import { cardMaster, masterId } from '../../../tools/backend/world/cardMasters';
import { createCardMasterRepositoryService } from '../records/cardMasterRepository';
import { createCardRepositoryService } from '../records/cardRepository';
import { type CardMasterService, createCardMasterService } from '../services/cardMasterService';
import { PlayedPayments, type SaleRequest } from '../testing/payments';
import { givenCard, givenMaster } from '../testing/records';

const Stack = createNativeStackNavigator<LibraryRoutes>();

const MIRA = 'mira';
const PENDING = { state: CardState.PENDING, flow: { steps: ['register', 'done'], at: 0 } };

let database: Database;
let payments: PlayedPayments;
let service: CardMasterService;

/** As a new member's card comes back: it is paid for, and its holder has yet to register. */
const issue = async ({ order }: SaleRequest) => {
  const { masterId: program } = order.payload.order;
  const { id } = givenCard(database, { personId: MIRA, masterId: program, ...PENDING, when: { paid: new Date() } });
  return { syncData: [{ id, masterId: program, step: 'register' }] };
};

beforeEach(async () => {
  await globalI18nManager.init();
  database = await openTestDatabase();
  database.write(() => PersonModel.create(database, { id: MIRA }));
  const bus = globalEventEmitter;
  const cardRepository = createCardRepositoryService(bus);
  service = createCardMasterService(createCardMasterRepositoryService(bus), cardRepository, bus);
  payments = new PlayedPayments(issue);
  const services: Partial<PartyServices> = { cardMasterService: service, cardPayments: payments, cardRepository };
  setPartyServices(services as PartyServices);
});
afterEach(() => {
  service.dispose();
  clearPartyServices();
});

function open(name: 'CardJoinScreen' | 'GiftCardScreen', brand: BrandKey): void {
  givenMaster(database, cardMaster(brand, BRANDS[brand]).row);
  const initialParams = { masterId: masterId(brand) };
  draw(
    <NavigationContainer>
      <Stack.Navigator initialRouteName={name}>
        <Stack.Screen name="CardJoinScreen" component={CardJoinScreen} initialParams={initialParams} />
        <Stack.Screen name="GiftCardScreen" component={GiftCardScreen} initialParams={initialParams} />
      </Stack.Navigator>
    </NavigationContainer>,
    { database },
  );
}

const button = (name: string | RegExp) => screen.findByRole('button', { name });
async function press(name: string | RegExp): Promise<void> {
  resetGlobalThrottle();
  fireEvent.press(await button(name));
}

it('sells a membership once, at the plan that was chosen, and then shows its card', async () => {
  const registering = jest.fn<void, [{ cardId: string }]>();
  const release = globalEventEmitter.on(Events.CARD_REGISTRATION_REQUESTED, registering);
  open('CardJoinScreen', 'lanternhall');
  fireEvent.press(await screen.findByRole('radio', { name: /1 Year/ }));
  await press('Join · S$60');
  await waitFor(() => expect(payments.requests).toHaveLength(1));
  expect(payments.request.order.display.totalPrice).toBe(60);

  // Closed on the way to the bank: the payment may still succeed, so nothing can be bought.
  await press('Join · S$60');
  expect(payments.requests).toHaveLength(1);
  await act(() => payments.succeed());
  release();
  expect(registering).toHaveBeenCalledTimes(1);

  // Left without registering: the card is paid for all the same.
  const opened = jest.fn();
  const stop = globalEventEmitter.on(Events.NAVIGATION_REQUESTED, opened);
  await press('View card');
  stop();
  const cardId = registering.mock.calls[0]?.[0].cardId ?? '';
  expect(opened).toHaveBeenCalledWith(toCard(cardId));
});

it('keeps the choice of gift cards when nothing was paid, and says why', async () => {
  open('GiftCardScreen', 'pixelyard');
  expect(await button('Buy Gift Card')).toBeDisabled();
  await press(/One more.*S\$50/);
  await press(/One more.*S\$50/);
  payments.methods = [];
  await press('Buy Gift Card · S$100');
  await screen.findByText('No payment methods available');

  payments.methods = [{ key: 'visa', type: 'card' }];
  await press('Buy Gift Card · S$100');
  await waitFor(() => expect(payments.requests).toHaveLength(1));
  expect(payments.request.order.display.items).toMatchObject([{ title: 'S$50', quantity: 2 }]);
  await act(async () => payments.close({ status: 'cancelled' }));
  await press('Buy Gift Card · S$100');
  await waitFor(() => expect(payments.requests).toHaveLength(2));
});

it.each([
  { days: 9, isRenewable: true },
  { days: 90, isRenewable: false },
])('offers to renew a card where it is looked at, $days days before it ends: $isRenewable', async (given) => {
  const master = givenMaster(database, cardMaster('lanternhall', BRANDS.lanternhall).row);
  const endTime = new Date(Date.now() + given.days * 864e5);
  const held = { personId: MIRA, masterId: master.id, state: CardState.ACTIVE, when: { registered: new Date() } };
  const card = givenCard(database, { ...held, endTime });
  const asked = new Promise((resolve) => globalEventEmitter.once(Events.CARDMASTER_QUALIFIED, resolve));
  draw(<RenewalNotice cardId={card.id} cardMaster={master} />, { database });
  await act(() => asked);
  if (given.isRenewable) await button('Renew');
  else expect(screen.queryByRole('button')).toBeNull();
});

it('names the card that an upgrade replaces, and until when that is paid', async () => {
  givenMaster(database, cardMaster('lanternhall', BRANDS.lanternhall).row);
  const when = { registered: new Date() };
  const endTime = new Date(2090, 0, 4);
  givenCard(database, { personId: MIRA, masterId: masterId('lanternhall'), state: CardState.ACTIVE, when, endTime });
  open('CardJoinScreen', 'lanternpatron');
  await screen.findByText(/^Upgrades your Lanternhall Friend. It is paid until Jan 4, 2090 and ends when you upgrade/);
  await button('Upgrade · S$420');
});
