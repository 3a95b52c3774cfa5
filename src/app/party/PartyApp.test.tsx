import { act, render, screen } from '@testing-library/react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { VersionTracker } from '../upgrade/versions';
import { PartyApp } from './PartyApp';

// The services and the screens have tests of their own; here they only come and go.
const mockScreens = jest.fn(() => null);
const mockStart = jest.fn(async () => ({ database: {} }));
const mockGoOn = jest.fn();
jest.mock('../later', () => ({ startParty: mockStart, goOn: mockGoOn, PartyScreens: mockScreens }));

const VERSION_INFO = new VersionTracker(globalEventEmitter).getVersionInfo();
const METRICS = { frame: { x: 0, y: 0, width: 390, height: 844 }, insets: { top: 0, left: 0, right: 0, bottom: 0 } };
const cover = () => screen.queryByTestId('splash-overlay');

async function draw(personId: string | null = 'p1') {
  const view = render(
    <SafeAreaProvider initialMetrics={METRICS}>
      <PartyApp
        versionInfo={VERSION_INFO}
        launchClassification={{ isReinstallReturningUser: false }}
        authState={{ isAuthenticated: true, onboarded: true, personId }}
      />
    </SafeAreaProvider>,
  );
  expect(cover()).toBeTruthy();
  await act(async () => jest.advanceTimersByTimeAsync(50));
  return view;
}

beforeEach(() => jest.useFakeTimers());
afterEach(() => {
  jest.useRealTimers();
  jest.clearAllMocks();
});

it('uncovers its screens when it has started, and goes on only while they are shown', async () => {
  const { unmount } = await draw();
  expect(mockScreens).toHaveBeenCalled();
  expect(cover()).toBeNull();
  unmount();
  jest.advanceTimersByTime(1000);
  expect(mockGoOn).not.toHaveBeenCalled();

  await draw();
  await act(async () => jest.advanceTimersByTimeAsync(300));
  expect(mockGoOn).toHaveBeenCalledTimes(1);
});

it('signs out whoever the sign-in does not name, once and without showing a screen', async () => {
  const asked = jest.fn();
  const release = globalEventEmitter.on(Events.AUTH_USER_LOGOUT, asked);
  await draw(null);
  await act(async () => jest.advanceTimersByTimeAsync(1000));
  release();
  expect(asked.mock.calls).toEqual([[{ reason: 'missing_person_id' }]]);
  expect(mockScreens).not.toHaveBeenCalled();
  expect(cover()).toBeTruthy();
  expect(mockGoOn).not.toHaveBeenCalled();
});

it('offers another try when it does not start', async () => {
  mockStart.mockRejectedValueOnce(new Error('No database'));
  await draw();
  expect(screen.getByRole('button', { name: 'Try again' })).toBeTruthy();
});
