import { PasskeyPromptTracker as tracker } from './promptTracker';

const DAY_MS = 24 * 60 * 60 * 1000;

beforeEach(() => {
  jest.useFakeTimers();
  tracker.reset('mia');
});
afterEach(() => jest.useRealTimers());

it('invites three times at most, a day apart, and nobody who has said no', () => {
  for (let count = 0; count < 3; count += 1) {
    expect(tracker.shouldShowPrompt('mia')).toBe(true);
    tracker.recordPrompt('mia');
    jest.advanceTimersByTime(DAY_MS - 1);
    expect(tracker.shouldShowPrompt('mia')).toBe(false);
    jest.advanceTimersByTime(1);
  }
  expect(tracker.shouldShowPrompt('mia')).toBe(false);
  tracker.reset('mia');
  tracker.markDismissed('mia');
  expect(tracker.shouldShowPrompt('mia')).toBe(false);
});
