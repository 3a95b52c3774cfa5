/** On a phone the timers rest while the app is not in front. Here they never run. */
import { appStateControls } from '../appState/index.web';
import { clock } from './index';

jest.mock('../appState', () => jest.requireActual('../appState/index.web'));

beforeEach(() => jest.useFakeTimers({ doNotFake: ['setImmediate'] }));
afterEach(() => jest.useRealTimers());

const immediates = () => new Promise((resolve) => setImmediate(resolve));

it('goes on with work while the app is not in front, also with what had begun before', async () => {
  const done: string[] = [];
  clock.nextTurn(() => done.push('begun before'));
  clock.nextTurn(() => done.push('given up'))();
  await immediates();
  expect(done).toEqual([]);
  appStateControls.sendToBackground();
  clock.nextTurn(() => done.push('begun there'));
  await immediates();
  expect(done).toEqual(['begun before', 'begun there']);
  jest.runAllTimers();
  expect(done).toHaveLength(2);
});
