import { normalizeHistoryUrl } from './historyUrl';

it.each([
  ['https://x.test/a?a=1&b=2&a=1&&b=3#x', 'https://x.test/a?a=1&b=2&b=3#x'],
  ['https://x.test/a?&&', 'https://x.test/a'],
  ['https://x.test/caf%C3%A9?q=a%26b', 'https://x.test/café?q=a%26b'],
  ['https://x.test/%E0%A4?a&a', 'https://x.test/%E0%A4?a'],
  ['https://x.test/a#b', 'https://x.test/a#b'],
])('%s is in the history as %s', (url, kept) => {
  expect(normalizeHistoryUrl(url)).toBe(kept);
});
