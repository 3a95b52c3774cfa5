/*
 * Opens the name editor from a plain screen before it, types a family name, saves, and checks both
 * what is handed back and that the editor has closed. Each case runs the whole path once, from
 * navigation parameters through the form to `onSave`. The screen before is needed because the
 * editor goes back only if there is somewhere to go.
 */
import { createNavigationContainerRef, NavigationContainer, type ParamListBase } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { EditNameScreen } from './EditNameScreen';

const Stack = createNativeStackNavigator();
const container = createNavigationContainerRef<ParamListBase>();
const Nothing = () => null;

// The second case shows that a family name of blanks is accepted and comes back as an empty
// string, not as undefined.
it.each([
  [' Lim ', 'Lim'],
  [' ', ''],
])('begins with the parts that it is given, and hands back "%s" without its blanks', async (typed, familyName) => {
  await globalI18nManager.init();
  // The tap guard keeps its state outside the components, so it outlasts a case. Resetting it
  // keeps the earlier press on Save from affecting the next one.
  resetGlobalThrottle();
  draw(
    <NavigationContainer ref={container}>
      <Stack.Navigator screenOptions={{ headerShown: false }}>
        <Stack.Screen name="Before" component={Nothing} />
        <Stack.Screen name="EditName" component={EditNameScreen} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  const onSave = jest.fn();
  // `value` says "Mira" while the single parameter says "Myra". The latter has to win, while the
  // alias, given only here, has to come through.
  const value = { givenName: 'Mira', familyName: 'Tan', alias: 'Mi' };
  act(() => container.navigate('EditName', { value, givenName: 'Myra', nameOrder: 'given', onSave }));
  fireEvent.changeText(await screen.findByDisplayValue('Tan'), typed);
  fireEvent.press(screen.getByRole('button', { name: 'Save' }));
  await waitFor(() => expect(onSave).toHaveBeenCalledTimes(1));
  expect(onSave).toHaveBeenCalledWith({ givenName: 'Myra', familyName, alias: 'Mi', nameOrder: 'given' });
  expect(container.getCurrentRoute()?.name).toBe('Before');
});
