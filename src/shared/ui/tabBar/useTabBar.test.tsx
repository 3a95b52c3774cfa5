import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import Animated from 'react-native-reanimated';
import { tabBarRegistry } from './tabBarRegistry';
import { HIDE_OFFSET, useTabBar } from './useTabBar';

const Stack = createNativeStackNavigator();

function List() {
  return <Animated.ScrollView testID="list" onScroll={useTabBar().scrollHandler} />;
}

const list = () => screen.getByTestId('list');
const scrollTo = (y: number) => fireEvent.scroll(list(), { nativeEvent: { contentOffset: { x: 0, y } } });
const hidden = () => Math.round(tabBarRegistry.getSnapshot().scrollOffset?.value ?? -1);

beforeEach(() => {
  jest.useFakeTimers();
  render(
    <NavigationContainer>
      <Stack.Navigator>
        <Stack.Screen name="List" component={List} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
});
afterEach(() => jest.useRealTimers());

it('slides the bar with the finger, not with a list that the app scrolls', () => {
  scrollTo(300);
  expect(hidden()).toBe(0);
  fireEvent(list(), 'touchStart', { nativeEvent: {} });
  scrollTo(302);
  expect(hidden()).toBe(0);
  scrollTo(304);
  expect(hidden()).toBe(4);
  scrollTo(900);
  expect(hidden()).toBe(HIDE_OFFSET);
  scrollTo(890);
  expect(hidden()).toBe(HIDE_OFFSET - 10);
});

it('brings the bar back when a shorter list comes to its top by itself', () => {
  fireEvent(list(), 'touchStart', { nativeEvent: {} });
  scrollTo(400);
  fireEvent(list(), 'touchEnd', { nativeEvent: {} });
  scrollTo(450);
  act(() => jest.advanceTimersByTime(500));
  expect(hidden()).toBe(HIDE_OFFSET);
  scrollTo(0);
  act(() => jest.advanceTimersByTime(2000));
  expect(hidden()).toBe(0);
});
