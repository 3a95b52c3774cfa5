/*
 * Draws the Discover tab over a test database and follows one case through it: a topic is chosen,
 * its only message is deleted, and the strip of topics has to return to its start. Layout and
 * scroll events are sent by hand, since the test renderer measures nothing. The order matters,
 * because the strip needs its sizes before the press and the scroll that follow.
 */
import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { NavigationContainer } from '@react-navigation/native';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { ScrollView } from 'react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { MessageModel } from '@/data/records/message';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { draw } from '@/shared/ui/testing/draw';
import { DiscoverScreen } from './DiscoverScreen';

const Tab = createBottomTabNavigator();

afterEach(() => clearPartyServices());

it('shows the first topic as the chosen one when that has gone with its last message', async () => {
  await globalI18nManager.init();
  setPartyServices({} as PartyServices);
  const database = await openTestDatabase();
  const usual = { kind: 'discover', templateId: 't', sender: { name: 'Tea' }, cover: {}, body: {}, when: {} };
  // Only id and topic differ between the messages. Two of them share "books" and one has "walks",
  // so deleting "three" empties one topic and leaves the other standing.
  const put = (id: string, topic: string) =>
    MessageModel.create(database, { ...usual, id, subject: id, tags: { system: [], category: [topic] } });
  database.write(() => {
    put('one', 'books');
    put('two', 'books');
    put('three', 'walks');
  });
  draw(
    <NavigationContainer>
      <Tab.Navigator>
        <Tab.Screen name="Discover" component={DiscoverScreen} />
      </Tab.Navigator>
    </NavigationContainer>,
    { database },
  );
  const topics = () => screen.getAllByRole('radio');
  const strip = screen.UNSAFE_getAllByType(ScrollView).find(({ props }) => props.horizontal);
  if (!strip) throw new Error('No topics');
  const scrollTo = jest.spyOn(strip.instance, 'scrollTo');
  fireEvent(strip, 'layout', { nativeEvent: { layout: { width: 300 } } });
  // Places the two chips by hand. The second starts at 400, beyond the strip's width of 300, so it
  // can't be seen without scrolling.
  for (const [index, x] of [16, 400].entries()) {
    const place = topics()[index]?.parent?.parent;
    if (place) fireEvent(place, 'layout', { nativeEvent: { layout: { x, width: 80 } } });
  }
  fireEvent.press(screen.getByText('Walks'));
  // Moves the strip away from 0, so that the expected return is a real movement.
  fireEvent.scroll(strip, { nativeEvent: { contentOffset: { x: 300 } } });
  // Deletion here is a record marked with `deletedAt`, written inside `act` so that the screen has
  // redrawn before the checks.
  act(() => database.write(() => void database.create('Message', { id: 'three', deletedAt: new Date() }, 'modified')));
  expect(topics()).toHaveLength(1);
  expect(scrollTo).toHaveBeenCalledWith({ x: 0, animated: true });
});
