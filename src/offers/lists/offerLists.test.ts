import { givenOffer } from '../testing/given';
import { pileUp, pileUpSections } from './offerPiles';
import { groupOffers } from './offerSections';
import { type Page, reconcilePages } from './pages';

const NOW = new Date('2026-03-10T12:00:00');
const hours = (count: number): Date => new Date(NOW.getTime() + count * 3_600_000);
const seen = { when: { viewed: hours(-1) } };

it.each([
  ['expiringSoon', 'it ends in 72 hours', { endTime: hours(72), ...seen }],
  ['active', 'it ends a little later', { endTime: new Date(hours(72).getTime() + 1), ...seen }],
  ['new', 'nobody has seen it', {}],
  ['expired', 'its end has come', { endTime: hours(-1) }],
  ['transferring', 'somebody is to have it', { state: 'transferring', ...seen }],
  ['expired', 'nobody took it in time', { state: 'transferring', endTime: hours(-1) }],
  ['redeemed', 'the shop has authorised it', { state: 'authorized' }],
  ['redeemed', 'it was given away', { state: 'transferred' }],
  ['active', 'it begins later', { startTime: hours(5), ...seen }],
])('puts an offer under "%s" when %s', (status, _why, offer) => {
  expect(groupOffers([givenOffer(offer)], NOW)).toMatchObject([{ status }]);
});

it('shows what ends first at the top, and leaves tickets to their own screen', () => {
  const offers = [
    givenOffer({ id: 'endless', ...seen }),
    givenOffer({ id: 'ticket', kind: 'ticket' }),
    givenOffer({ id: 'later', endTime: hours(300), ...seen }),
    givenOffer({ id: 'tomorrow', endTime: hours(20) }),
    givenOffer({ id: 'today', endTime: hours(5) }),
  ];
  const order = groupOffers(offers, NOW).flatMap(({ items }) => items.map(({ id }) => id));
  expect(order).toEqual(['today', 'tomorrow', 'later', 'endless']);
});

const idsOf = (piles: readonly Page[]) => piles.map(({ ids }) => ids.join('+'));

it('lays like offers on each other, vouchers only with the same worth', () => {
  const voucher = (id: string, value: number) => givenOffer({ id, kind: 'voucher', discount: { value } });
  const offers = [
    givenOffer({ id: 'a', startTime: hours(-30) }),
    voucher('five', 5),
    givenOffer({ id: 'b', startTime: hours(-29) }),
    voucher('ten', 10),
    voucher('another ten', 10),
    givenOffer({ id: 'used', state: 'redeemed', redemption: { remain: 0 }, when: { redeemed: NOW } }),
    givenOffer({ id: 'parcel', kind: 'pickup' }),
    givenOffer({ id: 'another parcel', kind: 'pickup' }),
  ];
  expect(idsOf(pileUp(offers, NOW))).toEqual(['a+b', 'five', 'ten+another ten', 'used', 'parcel', 'another parcel']);
});

it('shows a pile once, where its first offer is', () => {
  const offers = [givenOffer({ id: 'new' }), givenOffer({ id: 'seen', ...seen })];
  const sections = pileUpSections(groupOffers(offers, NOW), NOW);
  expect(sections).toMatchObject([{ status: 'new', items: [{ ids: ['new', 'seen'] }] }]);
});

const pile = (names: string): Page => ({ id: names.charAt(0), ids: [...names], key: names });
const piles = (text: string): Page[] => text.split(' ').filter(Boolean).map(pile);

it.each([
  ['the top one was used', 'abc x', 0, 'bc x a', 'bc a x', 0],
  ['the page in front has gone', 'a b c', 1, 'a c', 'a c', 1],
  ['the last one has gone', 'a b c', 2, 'a b', 'a b', 1],
  ['a new one has come', 'a b', 1, 'n a b', 'a b n', 1],
  ['nothing is left', 'a b', 1, '', '', 0],
  ['a stack that was spread out is folded', 'x a b y', 2, 'x ab y', 'x ab y', 1],
])('keeps the order and the page when %s', (_why, shown, current, next, expected, index) => {
  const result = reconcilePages(piles(shown), piles(next), current);
  expect([idsOf(result.pages), result.index]).toEqual([idsOf(piles(expected)), index]);
});

it('lets a pile stay the same thing while it gets smaller', () => {
  const { pages: left } = reconcilePages(piles('abc x'), piles('bc x a'), 0);
  expect(left.map(({ key }) => key)).toEqual(['abc', 'a', 'x']);
});

it('changes nothing when nothing has changed', () => {
  const shown = piles('ab c');
  expect(reconcilePages(shown, piles('c ab'), 0).pages).toBe(shown);
});
