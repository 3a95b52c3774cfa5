import { act, screen } from '@testing-library/react-native';
import { offSystemEvent, onSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { draw } from '@/shared/ui/testing/draw';
import { OrvikLoading, type OrvikLoadingProps } from './OrvikLoading';
import { markPath } from './ProgressRing';

const heard: unknown[] = [];
const subscriptions: string[] = [];

beforeAll(() => globalI18nManager.init());
beforeEach(() => {
  jest.useFakeTimers();
  heard.length = 0;
  for (const event of [Events.UI_HAPTIC_FEEDBACK, Events.UI_PLAY_SOUND]) {
    subscriptions.push(onSystemEvent(event, (data: unknown) => heard.push(data)));
  }
});
afterEach(() => {
  subscriptions.splice(0).forEach(offSystemEvent);
  jest.useRealTimers();
});

const ring = (props: OrvikLoadingProps) => <OrvikLoading playHaptic playSoundEffect {...props} />;
const wait = (milliseconds: number) => act(() => jest.advanceTimersByTime(milliseconds));

it.each([
  [{ result: true }, 'success', 'Done', 'notificationSuccess', 'completed'],
  [{ result: false }, 'failed', "That didn't work", 'notificationError', 'fail'],
  [{ status: 'error' }, 'error', "That didn't work", 'notificationError', 'fail'],
] as const)('ends %j as %s, felt at once and heard when the mark is drawn', (props, status, name, haptic, sound) => {
  const onAnimationComplete = jest.fn();
  const { rerender } = draw(ring({ onAnimationComplete }));
  expect(screen.getByRole('progressbar')).toBeBusy();
  wait(1000);
  expect(heard).toEqual([]);

  rerender(ring({ ...props, onAnimationComplete }));
  expect(screen.getByRole('progressbar', { name })).not.toBeBusy();
  expect(heard).toEqual([{ type: haptic, reason: `loading_${status}` }]);
  wait(400);
  expect(onAnimationComplete).not.toHaveBeenCalled();
  wait(100);
  expect(heard.slice(1)).toEqual([{ sound }]);
  expect(onAnimationComplete).toHaveBeenCalledTimes(1);
});

it('says nothing more when it goes away in the middle', () => {
  const onAnimationComplete = jest.fn();
  const { unmount } = draw(ring({ result: true, onAnimationComplete }));
  wait(200);
  unmount();
  wait(1000);
  expect([heard.length, onAnimationComplete.mock.calls.length]).toEqual([1, 0]);
});

it.each([
  ['success', 0, 'M0 0'],
  ['failed', 0.5, 'M65 65L135 135'],
  ['failed', 1, 'M65 65L135 135M135 65L65 135'],
  ['error', 0.4, 'M100 45.3L100 81.05'],
] as const)('draws the mark of %s up to %d', (status, progress, path) => {
  const rounded = markPath(status, 100, progress).replace(/\d+\.\d+/g, (number) =>
    String(Math.round(Number(number) * 100) / 100),
  );
  expect(rounded).toBe(path);
});
