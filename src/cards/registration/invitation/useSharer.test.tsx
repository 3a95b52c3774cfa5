import { act, renderHook } from '@testing-library/react-native';
import { OfferModel } from '@/data/records/offers/offer';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { surroundings } from '@/shared/ui/testing/draw';
import { useSharer } from './useSharer';

it('promises no gift with a card that its brand has taken back', async () => {
  const database = await openTestDatabase();
  const sharer = { name: 'Kenji' };
  const gift = { masterId: 'm', personId: 'p', cardId: 'c', kind: 'ticket', state: 'active', sharer };
  const offer = database.write(() => OfferModel.create(database, gift));
  const { result } = renderHook(() => useSharer('c', sharer), { wrapper: surroundings({ database }) });
  expect(result.current).toMatchObject({ name: 'Kenji', gives: 'ticket' });
  act(() => void database.write(() => OfferModel.update(database, offer, { state: 'cancelled' })));
  expect(result.current?.gives).toBeUndefined();
});
