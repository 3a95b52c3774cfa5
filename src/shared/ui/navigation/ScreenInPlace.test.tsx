import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { tabBarRegistry } from '@/shared/ui/tabBar/tabBarRegistry';
import { draw } from '@/shared/ui/testing/draw';
import { keepScreensInPlace } from './ScreenInPlace';

const Stack = createNativeStackNavigator<{ List: undefined; Card: undefined }>();
const container = createNavigationContainerRef<{ List: undefined; Card: undefined }>();
let broken: string;

function Screen({ route: { name } }: { readonly route: { readonly name: string } }) {
  if (broken === name) throw new Error('A row that nobody expected');
  return <Text>{`Here is the ${name}`}</Text>;
}

beforeEach(async () => {
  await globalI18nManager.init();
  resetGlobalThrottle();
  jest.spyOn(console, 'error').mockImplementation(() => undefined);
});
afterEach(() => {
  tabBarRegistry.__reset();
  jest.restoreAllMocks();
});

const show = () =>
  draw(
    <NavigationContainer ref={container}>
      <Stack.Navigator screenLayout={keepScreensInPlace}>
        <Stack.Screen name="List" component={Screen} />
        <Stack.Screen name="Card" component={Screen} />
      </Stack.Navigator>
    </NavigationContainer>,
  );

it('leaves people a way back from a screen that breaks', () => {
  broken = 'Card';
  show();
  act(() => container.navigate('Card'));
  expect(tabBarRegistry.getSnapshot().isVisible).toBe(false);
  fireEvent.press(screen.getByRole('button', { name: 'Back' }));
  expect([container.getCurrentRoute()?.name, screen.queryByText('Here is the List') !== null]).toEqual(['List', true]);
});

it('lets people try the first screen again, or choose another tab', () => {
  broken = 'List';
  show();
  expect([screen.queryByRole('button', { name: 'Back' }), tabBarRegistry.getSnapshot().isVisible]).toEqual([
    null,
    true,
  ]);
  broken = '';
  fireEvent.press(screen.getByRole('button', { name: 'Try again' }));
  expect(screen.queryByText('Here is the List')).not.toBeNull();
});
