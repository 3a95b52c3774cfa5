import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, screen } from '@testing-library/react-native';
import { useEffect, useState } from 'react';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { draw } from '@/shared/ui/testing/draw';
import { keepScreensFocus } from './ScreenInPlace';
import { getScreenAheadId, type ScreenAhead } from './screenAhead';
import { useScreenAhead } from './useScreenAhead';

const REST_MS = 500;
const OFFERS: ScreenAhead = { name: 'Offers', params: { ahead: 'its' }, shows: 'Offer' };

type Routes = { Wallet: undefined; Card: undefined; Offers: { ahead?: string } | undefined };
const Stack = createNativeStackNavigator<Routes>();
const container = createNavigationContainerRef<Routes>();
let database: Database;
let log: string[];

const Wallet = () => null;
function Card() {
  useScreenAhead(OFFERS);
  return null;
}
function Offers() {
  useState(() => log.push('drawn'));
  useEffect(() => {
    log.push('opened');
    return () => void log.push('closed');
  }, []);
  return null;
}

/** What has happened in the screen since somebody last asked. */
const newsAfter = async (milliseconds: number, work: () => void = () => undefined): Promise<string> => {
  act(work);
  await act(() => jest.advanceTimersByTimeAsync(milliseconds));
  return log.splice(0).join();
};

beforeEach(async () => {
  database = await openTestDatabase();
  log = [];
  jest.useFakeTimers();
  draw(
    <NavigationContainer ref={container}>
      <Stack.Navigator screenLayout={keepScreensFocus}>
        <Stack.Screen name="Wallet" component={Wallet} />
        <Stack.Screen name="Card" component={Card} />
        <Stack.Screen name="Offers" component={Offers} getId={getScreenAheadId} />
      </Stack.Navigator>
    </NavigationContainer>,
    { database },
  );
  expect(await newsAfter(REST_MS, () => container.navigate('Card'))).toBe('drawn');
});
afterEach(() => jest.useRealTimers());

it('opens what has been drawn ahead, and has the next one ready when the person is back', async () => {
  expect(await newsAfter(0, () => container.navigate('Offers', { ahead: 'its' }))).toBe('opened');
  expect(await newsAfter(REST_MS, () => container.goBack())).toBe('closed,drawn');
});

it('draws it anew when its records have changed', async () => {
  const record = { id: 'new', personId: 'mira', masterId: 'brand', createdAt: new Date() };
  const store = (type: string) => () => void database.write(() => database.create(type, record));
  expect(await newsAfter(REST_MS, store('Card'))).toBe('');
  expect(await newsAfter(REST_MS, store('Offer'))).toBe('drawn');
  expect(await newsAfter(0, () => container.navigate('Offers', { ahead: 'its' }))).toBe('opened');
});

it('ends with the mode, whose navigation is gone by then', () => {
  const complain = jest.spyOn(console, 'error');
  screen.unmount();
  expect(complain).not.toHaveBeenCalled();
  complain.mockRestore();
});

it('gives it to nobody else, and forgets it with the screen that leads there', async () => {
  expect(await newsAfter(0, () => container.navigate('Offers'))).toBe('drawn,opened');
  await newsAfter(REST_MS, () => container.goBack());
  expect(container.getRootState()).toMatchObject({ preloadedRoutes: [{ name: 'Offers' }] });
  await newsAfter(REST_MS, () => container.goBack());
  expect(container.getRootState()).toMatchObject({ preloadedRoutes: [] });
  expect(await newsAfter(0, () => container.navigate('Offers', { ahead: 'its' }))).toBe('drawn,opened');
});
