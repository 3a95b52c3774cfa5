import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { offSystemEvent, onSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { PaymentManagementScreen } from './PaymentManagementScreen';

jest.mock('@/shared/ui/overlays/showSystemDialog', () => ({ showSystemDialog: jest.fn(async () => 1) }));
jest.mock('@/remote/network/requireNetwork', () => ({ requireNetwork: () => true }));

beforeAll(() => globalI18nManager.init());
afterEach(clearPartyServices);

function open(paymentService: object, config = {}): void {
  setPartyServices({
    personService: { getPerson: () => ({ id: 'mira' }) },
    settingsService: { getPayments: () => ({ config }) },
    paymentService: { getSupportedMethods: async () => ['card'], getSavedMethods: async () => [], ...paymentService },
  } as unknown as PartyServices);
  const Stack = createNativeStackNavigator();
  draw(
    <NavigationContainer>
      <Stack.Navigator>
        <Stack.Screen name="Cards" component={PaymentManagementScreen} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
}

it('says so when the account itself can’t keep cards', async () => {
  const heard = jest.fn();
  const stop = onSystemEvent(Events.PAYMENT_SETUP_ERROR, heard);
  const refused = { success: false, error: { code: 'card_not_found', message: '' } };
  open({ setupPaymentMethod: async () => refused }, { card: [{ provider: 'stripe' }] });
  const add = await screen.findByRole('button', { name: 'Add a card' });
  await act(async () => fireEvent.press(add));
  const [dialog] = jest.mocked(showSystemDialog).mock.calls.at(-1) ?? [];
  expect(dialog?.message).toMatch(/account can't keep cards yet/);
  expect(heard.mock.calls).toMatchObject([[{ error: 'MISSING_ORVIK_CARD', personId: 'mira' }]]);
  offSystemEvent(stop);
  resetGlobalThrottle();
});

it('lets no card come back while another one is removed', async () => {
  jest.spyOn(console, 'error').mockImplementation(() => undefined);
  const cards = ['4242', '1881'].map((digits) => ({
    ...{ id: digits, lastFourDigits: digits, type: 'card', provider: 'stripe', paymentMethodId: digits },
  }));
  // The company takes its time.
  open({ getSavedMethods: async () => cards, deletePaymentMethod: () => new Promise(() => undefined) });
  for (const digits of ['4242', '1881']) {
    const remove = await screen.findByRole('button', { name: new RegExp(`Delete.*${digits}`) });
    await act(async () => fireEvent.press(remove));
    resetGlobalThrottle();
  }
  const leaving = screen.UNSAFE_getAllByProps({ collapsing: true }).map(({ props }) => props.name);
  expect([...new Set(leaving)]).toEqual(['•••• 1881', '•••• 4242']);
});
