import { act, renderHook } from '@testing-library/react-native';
import { setErrorRecorder } from '@/core/log/logger';
import type { MorphRect, MorphView } from '@/shared/ui/morph/context';
import { registerSource, setMorphSourceRect, unregisterSource } from '@/shared/ui/morph/sources';
import { type LandingStrip, prepareForLanding } from './landing';
import { useLanding } from './useLanding';

const ROW = { x: 24, y: 300, width: 342, height: 213 };
const BELOW = { ...ROW, y: 2000 };

let mockPlace: typeof ROW | null;
jest.mock('@/shared/ui/morph/measureView', () => ({ measureView: () => mockPlace }));

const view = {} as MorphView;
const scrollTo = jest.fn(async () => {
  mockPlace = ROW;
});
const strip = (more: Partial<LandingStrip> = {}): LandingStrip => ({
  getSight: () => ({ top: 100, bottom: 800 }),
  bringIntoList: async () => true,
  scrollTo,
  ...more,
});
const land = (cardId: string, where = strip()) =>
  new Promise<MorphRect | null>((callback) => void prepareForLanding({ cardId, callback }, where));

beforeEach(() => {
  scrollTo.mockClear();
  for (const cardId of ['one', 'other']) registerSource(cardId, view);
});
afterEach(() => {
  for (const cardId of ['one', 'other']) unregisterSource(cardId, view);
});

it.each([
  { card: 'whose row has stayed where it was', place: ROW, from: ROW, scrolls: 0 },
  { card: 'whose row has moved', place: ROW, from: BELOW, scrolls: 1 },
  { card: 'whose row is out of sight', place: BELOW, from: BELOW, scrolls: 1 },
  { card: 'whose row is not drawn', place: null, from: ROW, scrolls: 1 },
])('scrolls only when it has to for a card $card', async ({ place, from, scrolls }) => {
  mockPlace = place;
  setMorphSourceRect('one', { ...from, borderRadius: 20 });
  expect(await land('one')).toEqual({ ...ROW, borderRadius: 20 });
  expect(scrollTo).toHaveBeenCalledTimes(scrolls);
});

it('answers null for a card that the list does not have, and at once for one that another follows', async () => {
  mockPlace = ROW;
  expect(await land('one', strip({ bringIntoList: async () => false }))).toBeNull();
  const first = land('one', strip({ bringIntoList: () => new Promise(() => undefined) }));
  const second = land('other');
  expect(await first).toBeNull();
  expect(await second).toMatchObject(ROW);
});

it('tells of a requester that fails at its answer', async () => {
  const record = jest.fn(async () => undefined);
  setErrorRecorder(record);
  mockPlace = ROW;
  const callback = () => {
    throw new Error('Its screen is gone');
  };
  await prepareForLanding({ cardId: 'one', callback }, strip());
  expect(JSON.stringify(record.mock.calls)).toContain('Its screen is gone');
  setErrorRecorder(null);
});

it('shows a card that a search has found in its place among all', async () => {
  const scrollToIndex = jest.fn(async () => undefined);
  const nothing = () => undefined;
  const list = { reveal: nothing, getSight: strip().getSight, scrollToIndex, hold: nothing, release: nothing };
  const found = { ...list, cards: [{ id: 'other' }], isSearched: true };
  const { result, rerender } = renderHook(useLanding, { initialProps: found });
  const shown = result.current('other');
  rerender({ ...list, cards: [{ id: 'one' }, { id: 'other' }], isSearched: false });
  await act(() => shown);
  expect(scrollToIndex.mock.calls).toEqual([[1, true]]);
});
