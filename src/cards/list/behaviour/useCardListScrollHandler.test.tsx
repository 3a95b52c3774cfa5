import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import Animated, { type SharedValue, useSharedValue } from 'react-native-reanimated';
import { scrollHeaderOffset } from '@/shared/ui/morph/chrome';
import { useCardListScrollHandler } from './useCardListScrollHandler';

const Stack = createNativeStackNavigator();
const nothing = () => undefined;

let tabBarOffset: SharedValue<number>;
function List() {
  tabBarOffset = useSharedValue(0);
  const scrollY = useSharedValue(0);
  const onScroll = useCardListScrollHandler({ scrollY, tabBarOffset, onMove: nothing, onRest: nothing });
  return <Animated.ScrollView testID="list" onScroll={onScroll} />;
}

const list = () => screen.getByTestId('list');
const scrollTo = (y: number) => fireEvent.scroll(list(), { nativeEvent: { contentOffset: { x: 0, y } } });
const hidden = () => [scrollHeaderOffset, tabBarOffset].map(({ value }) => Math.round(value));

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

const WHOLE = 0;
const GONE = 108;

it.each([
  { way: [400, 360], before: 68, after: [GONE, WHOLE] },
  { way: [400, 320], before: 28, after: [WHOLE, WHOLE] },
  { way: [40], before: 40, after: [WHOLE, WHOLE] },
  { way: [90], before: 90, after: [WHOLE, WHOLE] },
])('leaves no half-transparent header where the list is let go: $way', ({ way, before, after }) => {
  fireEvent(list(), 'touchStart', { nativeEvent: {} });
  for (const y of way) scrollTo(y);
  expect(hidden()[0]).toBe(before);
  fireEvent(list(), 'touchEnd', { nativeEvent: {} });
  act(() => jest.advanceTimersByTime(2000));
  expect(hidden()).toEqual(after);
});

it('goes on from where momentum takes the list', () => {
  fireEvent(list(), 'touchStart', { nativeEvent: {} });
  scrollTo(200);
  scrollTo(170);
  fireEvent(list(), 'touchEnd', { nativeEvent: {} });
  scrollTo(130);
  expect(hidden()[0]).toBe(38);
  act(() => jest.advanceTimersByTime(2000));
  expect(hidden()).toEqual([WHOLE, WHOLE]);
});
