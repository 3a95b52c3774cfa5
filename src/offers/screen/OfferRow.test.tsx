import { act, screen } from '@testing-library/react-native';
import { until } from '@/core/testing/until';
import { draw } from '@/shared/ui/testing/draw';
import { dropCards, holdCards, storedOffer } from '../testing/cards';
import { OfferRow } from './OfferRow';

afterEach(dropCards);

it('says in an open list that an offer is over as soon as it is', async () => {
  const database = await holdCards();
  storedOffer(database, { endTime: new Date(Date.now() + 1500) });
  draw(<OfferRow id="offer" count={1} onPress={jest.fn()} />, { database });
  expect(screen.getByText(/^Ends/)).toBeTruthy();
  await act(() => until(() => screen.queryByText(/^Ended/) !== null));
});

it.each([
  ['20%', { kind: 'percentage', value: 0.2 }],
  ['Free', { kind: 'percentage', value: 1 }],
  ['S$30', { kind: 'fixed', value: 30, currency: 'SGD' }],
])('says %s at once where an offer is worth that', async (worth, discount) => {
  const database = await holdCards();
  storedOffer(database, { title: 'A tasting', discount });
  draw(<OfferRow id="offer" count={1} onPress={jest.fn()} />, { database });
  expect(screen.getByText(worth)).toBeTruthy();
});
