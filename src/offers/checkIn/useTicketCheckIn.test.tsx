import { act, renderHook } from '@testing-library/react-native';
import { standIns } from '@/platform/standIns';
import { answer, dropCards, holdCards, redeemOffer, see, storedOffer } from '../testing/cards';
import { useTicketCheckIn } from './useTicketCheckIn';

afterEach(dropCards);

it('knows why a check-in came to nothing until somebody has dealt with it', async () => {
  const database = await holdCards();
  redeemOffer.mockRejectedValue(new Error('Out of order'));
  const ticket = storedOffer(database, { kind: 'ticket', barcode: 'SEAT1', checkin: { mode: 'display' } });
  const code = { show: async () => undefined, hide: () => undefined };
  const { result } = renderHook(() => useTicketCheckIn(code));
  await act(async () => void result.current.checkIn(ticket));
  await answer('Check in');
  await see(() => expect(standIns.shownAlerts).toHaveLength(1));
  expect(result.current.error).toBe(standIns.shownAlerts[0]?.message);
  await answer('OK');
  act(() => result.current.reset());
  expect(result.current.error).toBeNull();
});
