import { debounce, oneAtATime } from './timing';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

it('calls once with the latest arguments after the calls have paused', () => {
  const work = jest.fn();
  const debounced = debounce(work, 200);
  debounced('a');
  jest.advanceTimersByTime(199);
  debounced('b');
  jest.advanceTimersByTime(199);
  expect(work).not.toHaveBeenCalled();
  jest.advanceTimersByTime(1);
  expect(work.mock.calls).toEqual([['b']]);
  debounced('c');
  debounced.cancel();
  jest.runAllTimers();
  expect(work).toHaveBeenCalledTimes(1);
});

it('runs once more for all who asked during a run, and again after a failure', async () => {
  const seen: string[] = [];
  let news = 'old';
  const follow = oneAtATime(async () => {
    const known = news;
    await null;
    seen.push(known);
    if (known === 'bad') throw new Error('No');
  });
  const first = follow();
  news = 'new';
  await Promise.all([first, follow(), follow()]);
  expect(seen).toEqual(['old', 'new']);
  news = 'bad';
  await expect(follow()).rejects.toThrow('No');
  news = 'good';
  await follow();
  expect(seen).toEqual(['old', 'new', 'bad', 'good']);
});
