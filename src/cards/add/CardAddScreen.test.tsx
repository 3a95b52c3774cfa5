import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices } from '@/core/services';
import { until } from '@/core/testing/until';
import { CUSTOM_CARD } from '@/data/records/cards/cardMaster';
import { PersonModel } from '@/data/records/person/person';
import { standIns } from '@/platform/standIns';
import { draw } from '@/shared/ui/testing/draw';
import type { LibraryRoutes } from '../library/routes';
import { MIA } from '../testing/cardServices';
import { startTestParty } from '../testing/party';
import { givenMaster } from '../testing/records';
import { CardAddScreen } from './CardAddScreen';

const Stack = createNativeStackNavigator<LibraryRoutes>();
const Blank = () => null;
afterEach(() => standIns.reset());

it('says nothing of a card that could not be saved when its question is answered after a sign-out', async () => {
  await globalI18nManager.init();
  const { database } = await startTestParty();
  database.write(() => PersonModel.create(database, { id: MIA }));
  givenMaster(database, { id: 'gym', formTemplate: 'ownCard' });
  draw(
    <NavigationContainer>
      <Stack.Navigator>
        <Stack.Screen name="CardAddScreen" component={CardAddScreen} initialParams={{ masterId: 'gym' }} />
      </Stack.Navigator>
    </NavigationContainer>,
    { database },
  );
  // It can be saved without one.
  expect(screen.queryByText('Card number*', { includeHiddenElements: true })).toBeNull();
  await act(async () => void fireEvent.changeText(screen.getByLabelText('Card number'), '34'));
  await act(async () => {
    fireEvent.press(screen.getByText('Add'));
    await until(() => standIns.shownAlerts.length > 0);
  });
  screen.unmount();
  clearPartyServices();
  await act(async () => standIns.pressAlertButton('Save anyway'));
  expect(standIns.shownAlerts).toEqual([]);
});

it('writes the name of an own card on it while it is typed', async () => {
  await globalI18nManager.init();
  const { database } = await startTestParty();
  givenMaster(database, { id: CUSTOM_CARD, formTemplate: { name: 'ownCard' }, images: [{ front: 'https://x/0' }] });
  draw(
    <NavigationContainer>
      <Stack.Navigator>
        <Stack.Screen name="CardAddScreen" component={CardAddScreen} initialParams={{ masterId: CUSTOM_CARD }} />
      </Stack.Navigator>
    </NavigationContainer>,
    { database },
  );
  await act(async () => void fireEvent.changeText(screen.getByLabelText('Card name'), 'City Lib'));
  expect(screen.getByText('City Lib')).toBeTruthy();
  clearPartyServices();
});

it('can be left by somebody who went elsewhere in the middle of leaving it', async () => {
  await globalI18nManager.init();
  const { database } = await startTestParty();
  givenMaster(database, { id: 'gym', formTemplate: 'ownCard' });
  const container = createNavigationContainerRef<LibraryRoutes>();
  const routes = [{ name: 'CardLibrary' }, { name: 'CardAddScreen', params: { masterId: 'gym' } }];
  draw(
    <NavigationContainer ref={container} initialState={{ index: 1, routes }}>
      <Stack.Navigator>
        <Stack.Screen name="CardLibrary" component={Blank} />
        <Stack.Screen name="CardAddScreen" component={CardAddScreen} />
        <Stack.Screen name="CardJoinScreen" component={Blank} />
      </Stack.Navigator>
    </NavigationContainer>,
    { database },
  );
  await act(async () => {
    standIns.pressBack();
    container.navigate('CardJoinScreen', { masterId: 'gym' });
  });
  await act(async () => container.goBack());
  expect(container.getCurrentRoute()?.name).toBe('CardAddScreen');
  await act(async () => void standIns.pressBack());
  expect(container.getCurrentRoute()?.name).toBe('CardLibrary');
  clearPartyServices();
});
