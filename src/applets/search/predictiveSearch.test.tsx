import { act, renderHook, screen } from '@testing-library/react-native';
import { draw } from '@/shared/ui/testing/draw';
import { SearchSuggestions } from './SearchSuggestions';
import { NO_SUGGESTIONS } from './suggestions';
import { useAppletPredictiveSearch } from './useAppletPredictiveSearch';

const SHOP = { url: 'https://shop.test', suggest: {} };
const answerWith = (products: object[]) => JSON.stringify({ resources: { results: { products } } });

it('asks once for what was typed last, and keeps what it knows when the shop fails', async () => {
  jest.useFakeTimers();
  const fetcher = jest.fn(async (url: string) => {
    const isFound = !url.includes('nothing');
    const body = answerWith(isFound ? [{ title: 'Tea', url: '/tea', price: '12.5', available: false }] : []);
    return { ok: !url.includes('broken'), status: 200, body, currency: 'SGD' };
  });
  const { result, rerender } = renderHook((typed: string) => useAppletPredictiveSearch(typed, SHOP, fetcher), {
    initialProps: 't',
  });
  const type = async (text: string) => {
    rerender(text);
    const before = result.current.status;
    await act(() => jest.advanceTimersByTimeAsync(400));
    return [before, result.current.status, result.current.products.length];
  };
  expect(await type('tea')).toEqual(['loading-first', 'ready', 1]);
  expect(fetcher).toHaveBeenCalledTimes(1);
  expect(result.current).toMatchObject({ currency: 'SGD', products: [{ title: 'Tea', available: false }] });
  expect(await type('broken')).toEqual(['refreshing', 'error', 1]);
  expect(await type('nothing')).toEqual(['refreshing', 'empty', 0]);
  expect(await type('')).toEqual(['idle', 'idle', 0]);
  jest.useRealTimers();
});

it.each([
  { currency: 'SGD', shown: 'S$12.50' },
  { currency: undefined, shown: '12.5' },
])('writes prices in $currency as $shown', async ({ currency, shown }) => {
  const products = [{ title: 'Tea', url: 'https://shop.test/tea', price: '12.5' }];
  const suggestions = { ...NO_SUGGESTIONS, products, currency };
  await draw(<SearchSuggestions suggestions={suggestions} onSelectAddress={jest.fn()} onSelectSearch={jest.fn()} />);
  expect(screen.getByText(shown)).toBeTruthy();
});
