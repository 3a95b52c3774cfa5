import { act, renderHook } from '@testing-library/react-native';
import type { GiftCardDenomination } from './denominations';
import { useGiftCardDenominations } from './useGiftCardDenominations';

const amount = (key: string): GiftCardDenomination => ({
  ...{ key, title: key, unitPrice: 5, faceValue: 5, currency: 'SGD', imageIndex: 0 },
});

it('counts each amount for itself, and all of them up to the limit', () => {
  const both = [amount('a'), amount('b')];
  const { result, rerender } = renderHook(
    ({ sold }: { sold: readonly GiftCardDenomination[] }) => useGiftCardDenominations(sold, 3),
    {
      initialProps: { sold: both },
    },
  );
  const chosen = () => result.current.activeSelections.map(({ denomination, quantity }) => denomination.key + quantity);
  act(() => {
    for (const key of ['a', 'b', 'a', 'b']) result.current.increment(key);
    result.current.decrement('c');
  });
  expect(chosen()).toEqual(['a2', 'b1']);
  rerender({ sold: both.slice(1) });
  act(() => result.current.increment('b'));
  expect(chosen()).toEqual(['b2']);
});
