import { imageCache } from '@/platform/imageCache';
import { openKeyValueStore } from '@/platform/keyValue';
import { standIns } from '@/platform/standIns';
import { createVersions } from './versions';

const url = 'https://x.example/face.png';
const HOUR = 3_600_000;

beforeEach(() => jest.useFakeTimers({ now: Date.UTC(2026, 0, 1) }));
afterEach(() => {
  standIns.reset();
  jest.useRealTimers();
});

const serve = (etag: string, rule = 'max-age=3600') =>
  standIns.answerImageLink(url, { status: 206, headers: { etag, 'cache-control': rule } });

it('loads a picture anew once its server has another one, and not before the time it vouched for', async () => {
  const changes = jest.fn();
  const stop = imageCache.watchLinks(changes);
  serve('one');
  const first = imageCache.linkOf(url, 'web');
  await imageCache.refresh(url);

  serve('two');
  jest.advanceTimersByTime(HOUR - 1);
  await imageCache.refresh(url);
  expect(imageCache.linkOf(url, 'web')).toBe(first);

  jest.advanceTimersByTime(1);
  await imageCache.refresh(url);
  const second = imageCache.linkOf(url, 'web');
  expect(second).not.toBe(first);
  expect(second.split('#')[0]).toBe(url);
  expect(changes).toHaveBeenCalledTimes(1);

  // The same picture again, then no server at all: what is there stays.
  jest.advanceTimersByTime(HOUR);
  await imageCache.refresh(url);
  standIns.reset();
  jest.advanceTimersByTime(HOUR);
  await imageCache.refresh(url);
  expect(imageCache.linkOf(url, 'web')).toBe(second);
  stop();
});

it('keeps other pictures for good under their own link', async () => {
  await imageCache.prefetch(url);
  expect(standIns.prefetchedImages).toEqual([url]);
  expect(imageCache.linkOf(url, 'immutable')).toBe(url);
});

it('makes no copy of a picture that lies on the phone', async () => {
  expect(await imageCache.prefetch('file:///documents/pictures/me.webp', { profile: 'web' })).toBe(true);
  expect(standIns.prefetchedImages).toEqual([]);
});

it('tells of a new picture also when the phone has no room to note its version', async () => {
  const full = Object.assign(Object.create(openKeyValueStore('full')), {
    set: () => {
      throw new Error('No room');
    },
  });
  let etag = 'one';
  const versions = createVersions(async () => ({ status: 206, headers: { etag, 'cache-control': 'no-cache' } }), full);
  const changes = jest.fn();
  versions.watch(changes);
  await versions.refresh(url);
  etag = 'two';
  jest.advanceTimersByTime(HOUR);
  await versions.refresh(url);
  expect(changes).toHaveBeenCalledTimes(1);
});
