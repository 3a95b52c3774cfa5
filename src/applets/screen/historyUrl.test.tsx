import { act, renderHook } from '@testing-library/react-native';
import { normalizeHistoryUrl, usePageHistory } from './historyUrl';

it.each([
  ['https://x.test/a?a=1&b=2&a=1&&b=3#x', 'https://x.test/a?a=1&b=2&b=3#x'],
  ['https://x.test/a?&&', 'https://x.test/a'],
  ['https://x.test/caf%C3%A9?q=a%26b', 'https://x.test/café?q=a%26b'],
  ['https://x.test/%E0%A4?a&a', 'https://x.test/%E0%A4?a'],
  ['https://x.test/a#b', 'https://x.test/a#b'],
])('%s is in the history as %s', (url, kept) => {
  expect(normalizeHistoryUrl(url)).toBe(kept);
});

it('offers no way back to the page that is in front', () => {
  const { result } = renderHook(usePageHistory);
  const steps = [
    ['https://x.test/a?b', false],
    ['https://x.test/a?b&b', true],
    ['https://x.test/c', true],
    ['https://x.test/a?b', false],
  ] as const;
  const offered = steps.map(([url, canGoBack]) => {
    act(() => result.current.follow({ url, canGoBack }));
    return result.current.canGoBack;
  });
  expect(offered).toEqual([false, false, true, false]);
});
