import { OverlayManager } from '@/shared/ui/overlays/overlayManager';
import { endAllLoading, handleLoadingHideEvent, handleLoadingShowEvent } from './loadingRequests';

beforeEach(() => jest.useFakeTimers());
afterEach(() => {
  endAllLoading();
  jest.useRealTimers();
});

const shows = (): boolean => OverlayManager.getItems().length > 0;
const page = 'cafe';
const wait = (message?: string) => handleLoadingShowEvent({ message, speaker: 'Café', page });

it('lets a page keep people waiting for ten seconds at most, however often it begins anew', () => {
  for (let second = 0; second < 10; second += 1) {
    wait(`${second}`);
    expect(shows()).toBe(true);
    if (second % 2) handleLoadingHideEvent({ page });
    jest.advanceTimersByTime(1000);
  }
  wait();
  expect(shows()).toBe(false);
  jest.advanceTimersByTime(3001);
  wait();
  expect(shows()).toBe(true);
});

it('also where the server’s time sets the phone’s back meanwhile', () => {
  wait();
  handleLoadingHideEvent({ page });
  jest.setSystemTime(Date.now() - 86_400_000);
  jest.advanceTimersByTime(3001);
  wait();
  jest.advanceTimersByTime(10_000);
  expect(shows()).toBe(false);
});

it('keeps the app’s own overlay, whatever pages take away', () => {
  handleLoadingShowEvent({ message: 'Paying' });
  handleLoadingHideEvent({ page });
  wait();
  wait();
  handleLoadingHideEvent({ page: 'bank' });
  handleLoadingHideEvent({ page });
  jest.advanceTimersByTime(60_000);
  expect(shows()).toBe(true);
  handleLoadingHideEvent();
  expect(shows()).toBe(false);
});
