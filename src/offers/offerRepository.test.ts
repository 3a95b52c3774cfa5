import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { filterOffersByTimeframe } from './lists/ticketOrder';
import { validateOfferInput } from './records/offerValidation';
import { MIA, startTestOffers, type TestOffers } from './testing/offers';

const hour = 3_600_000;
const at = (ms: number): string => new Date(Date.now() + ms).toISOString();
const NEW = { masterId: 'template', personId: MIA, cardId: 'card' };

let app: TestOffers;
let heard: string[];
let stops: Array<() => void>;
beforeEach(async () => {
  app = await startTestOffers();
  heard = [];
  const { OFFER_CREATED, OFFER_UPDATED, OFFER_RECEIVED } = Events;
  const discounts = [Events.OFFER_DISCOUNT_CREATED, Events.OFFER_DISCOUNT_UPDATED, Events.OFFER_DISCOUNT_DELETED];
  stops = [OFFER_CREATED, OFFER_UPDATED, OFFER_RECEIVED, ...discounts].map((event) =>
    bus.on<string>(event, () => heard.push(event)),
  );
});
afterEach(() => {
  for (const stop of stops) stop();
});

it('makes an offer that waits for its time, and tells that it has come', async () => {
  const offer = await app.repository.create({ ...NEW, title: 'Tea' });
  expect(offer).toMatchObject({ state: 'pending', visible: true, when: { received: expect.any(Date) } });
  expect(heard).toEqual([Events.OFFER_UPDATED, Events.OFFER_RECEIVED, Events.OFFER_CREATED]);
});

it.each([
  [{}, 'Master ID is required'],
  [{ masterId: 'm' }, 'Person ID is required'],
  [{ ...NEW, cardId: null }, 'Invalid card ID'],
  [{ ...NEW, kind: 'gift' }, 'Invalid kind: gift'],
  [{ ...NEW, state: 'lost' }, 'Invalid state: lost'],
  [{ ...NEW, barcodeType: 'PUNCHCARD' }, 'Invalid barcode type: PUNCHCARD'],
])('makes none of %j', async (data, message) => {
  await expect(app.repository.create(data)).rejects.toMatchObject({ message, code: 'INVALID_OFFER_DATA' });
});

const GOOD = { ...NEW, title: 'Tea', description: 'One pot' };
it.each([
  [GOOD, []],
  [{ title: '   ' }, ['masterId', 'personId', 'cardId', 'title', 'description'].map((field) => `${field} is required`)],
  [{ ...GOOD, kind: 'gift', state: 'lost' }, ['Invalid kind: gift', 'Invalid state: lost']],
  [{ ...GOOD, startTime: at(0), endTime: at(-1) }, ['startTime must be before endTime']],
  [{ ...GOOD, startTime: at(0) }, []],
  [{ ...GOOD, discount: { kind: 'percentage', value: 1 } }, []],
  [{ ...GOOD, discount: { kind: 'percentage', value: 1.5 } }, ['Percentage discount must be <= 1']],
  [
    { ...GOOD, discount: { kind: 'half', value: -0.5 } },
    ['Invalid discount kind: half', 'Discount value cannot be negative'],
  ],
])('says all that is wrong with %j', (input, messages) => {
  const { isValid, errors } = validateOfferInput(input);
  expect([isValid, errors.map(({ message }) => message)]).toEqual([messages.length === 0, messages]);
});

it('gives an offer its discount, changes it and takes it away', async () => {
  const { repository, database } = app;
  await app.give({ id: 'a' });
  heard.length = 0;
  const discounts = () => database.objects('OfferDiscount').length;
  await repository.createDiscountRelationship('a', { value: 0.2, qualifiers: { min: 2 }, id: 'ignored' });
  expect(app.stored('a').discount).toMatchObject({ name: 'Untitled Discount', value: 0.2, priority: 5 });
  await repository.updateDiscountRelationship('a', { priority: 2, qualifiers: { max: 3 } });
  expect(app.stored('a').discount).toMatchObject({ value: 0.2, priority: 2, qualifiers: { max: 3 } });
  await expect(repository.createDiscountRelationship('none', {})).rejects.toMatchObject({ code: 'OFFER_NOT_FOUND' });
  expect(discounts()).toBe(1);
  await repository.deleteDiscountRelationship('a');
  await repository.deleteDiscountRelationship('a');
  expect([app.stored('a').discount, discounts()]).toEqual([null, 0]);
  await expect(repository.updateDiscountRelationship('a', {})).rejects.toThrow('No discount found for offer a');
  expect(heard).toEqual([Events.OFFER_DISCOUNT_CREATED, Events.OFFER_DISCOUNT_UPDATED, Events.OFFER_DISCOUNT_DELETED]);
});

it('keeps the first time at which somebody was told', async () => {
  const notified = new Date(Date.now() - hour);
  await app.give({ id: 'a', when: { notified } });
  await app.give({ id: 'b' });
  await app.repository.markOffersAsNotified(['a', 'b']);
  expect(app.stored('a').when?.notified).toEqual(notified);
  expect(app.stored('b').when?.notified).toEqual(expect.any(Date));
});

it('counts what a card has to offer, as long as something is news', async () => {
  const { offers } = app;
  await app.give({ id: 'a', kind: 'discount', endTime: at(3 * hour) });
  await app.give({ id: 'b', kind: 'voucher', endTime: at(hour), masterId: 'other', when: { viewed: at(0) } });
  await app.give({ id: 'c', kind: 'voucher', startTime: at(hour) });
  await app.give({ id: 'used', kind: 'voucher', state: 'redeemed' });
  await app.give({ id: 'lost', kind: 'voucher', cardId: 'no card of theirs' });
  const stats = { valid: 3, unread: 2, discount: { valid: 1, unread: 1 }, voucher: { valid: 2, unread: 1 } };
  expect([await offers.getStats(), await offers.getStats('card')]).toEqual([{ card: stats }, stats]);
  expect(await offers.getStats('another')).toEqual({ valid: 0, unread: 0 });
  expect((await offers.getValidOffers()).map(({ id }) => id)).toEqual(['b', 'a', 'c']);
  expect((await offers.getValidOffers('card', true)).map(({ id }) => id)).toEqual(['b', 'a']);
  const unread = await offers.getUnreadsByCardAndMaster('card', ['voucher']);
  expect(unread).toMatchObject({ card: { template: [{ id: 'c' }] } });
  await offers.markOfferAsViewed('a');
  expect(await offers.getStats()).toEqual({});
});

it('finds what a time and an offer have in common, if only a moment', () => {
  const [start, end] = [new Date(1000), new Date(2000)];
  const periods = [
    [null, start],
    [end, null],
    [null, new Date(999)],
    [new Date(2001), null],
    [null, null],
  ] as const;
  const offers = periods.map(([startTime, endTime], id) => ({ id, startTime, endTime }));
  expect(filterOffersByTimeframe(offers, { start, end }).map(({ id }) => id)).toEqual([0, 1, 4]);
});

it('sorts a list in place', () => {
  const { sortOffersByCreatedAt } = app.repository;
  const offers = [1, 3, 2].map((time) => ({ createdAt: new Date(time) }));
  expect(sortOffersByCreatedAt(offers)).toBe(offers);
  expect(offers.map(({ createdAt }) => createdAt.getTime())).toEqual([3, 2, 1]);
});
