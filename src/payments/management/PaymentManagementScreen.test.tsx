import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { PaymentManagementScreen } from './PaymentManagementScreen';

jest.mock('@/shared/ui/overlays/showSystemDialog', () => ({ showSystemDialog: async () => 1 }));
jest.mock('@/remote/network/requireNetwork', () => ({ requireNetwork: () => true }));

beforeAll(() => globalI18nManager.init());
afterEach(clearPartyServices);

it('lets no card come back while another one is removed', async () => {
  jest.spyOn(console, 'error').mockImplementation(() => undefined);
  const cards = ['4242', '1881'].map((digits) => ({
    ...{ id: digits, lastFourDigits: digits, type: 'card', provider: 'stripe', paymentMethodId: digits },
  }));
  setPartyServices({
    personService: { getPerson: () => ({ id: 'mira' }) },
    settingsService: { getPayments: () => ({ config: {} }) },
    paymentService: {
      getSupportedMethods: async () => [],
      getSavedMethods: async () => cards,
      // The company takes its time.
      deletePaymentMethod: () => new Promise(() => undefined),
    },
  } as unknown as PartyServices);
  const Stack = createNativeStackNavigator();
  draw(
    <NavigationContainer>
      <Stack.Navigator>
        <Stack.Screen name="Cards" component={PaymentManagementScreen} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  for (const digits of ['4242', '1881']) {
    const remove = await screen.findByRole('button', { name: new RegExp(`Delete.*${digits}`) });
    await act(async () => fireEvent.press(remove));
    resetGlobalThrottle();
  }
  const leaving = screen.UNSAFE_getAllByProps({ collapsing: true }).map(({ props }) => props.name);
  expect([...new Set(leaving)]).toEqual(['•••• 1881', '•••• 4242']);
});
