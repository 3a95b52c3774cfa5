import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { CardModel } from '@/data/records/cards/card';
import { type Message, MessageModel } from '@/data/records/message';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { draw } from '@/shared/ui/testing/draw';
import { MessageScreen } from './MessageScreen';
import { createMessageRepositoryService } from './messageRepository';

const Stack = createNativeStackNavigator();

afterEach(clearPartyServices);

it('shows the cover of a message that has no page, and leads on to its card', async () => {
  await globalI18nManager.init();
  const database = await openTestDatabase();
  const messageRepository = createMessageRepositoryService(bus);
  setPartyServices({ messageRepository } as unknown as PartyServices);
  const parts = { sender: { name: 'Tea' }, cover: {}, body: {}, globalize: {}, when: {} };
  database.write(() => {
    CardModel.create(database, { id: 'c', masterId: 'm', personId: 'p' });
    MessageModel.create(database, { ...parts, id: 'note', templateId: 't', cardId: 'c', subject: 'First flush' });
  });
  draw(
    <NavigationContainer>
      <Stack.Navigator screenOptions={{ headerShown: false }}>
        <Stack.Screen name="MessageScreen" component={MessageScreen} initialParams={{ messageId: 'note' }} />
      </Stack.Navigator>
    </NavigationContainer>,
    { database },
  );
  expect(await screen.findByRole('img', { name: 'First flush' })).toBeTruthy();
  expect(database.objectForPrimaryKey<Message>('Message', 'note')?.when?.viewed).toEqual(expect.any(Date));

  const led: unknown[] = [];
  const stop = bus.on(Events.NAVIGATION_REQUESTED, (request) => led.push(request));
  await act(async () => fireEvent.press(screen.getByRole('button', { name: 'View card' })));
  stop();
  expect(led).toMatchObject([{ params: { params: { screen: 'CardDetail', params: { cardId: 'c' } } } }]);
});
