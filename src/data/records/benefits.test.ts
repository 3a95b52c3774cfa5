/** What offers, rewards, messages and widget data say of themselves at a given time. */
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { WidgetDataInstance, WidgetDataModel } from './cards/widgetData';
import {
  isValidMessageInteractionType,
  isValidMessageKind,
  isValidMessagePriority,
  MessageInstance,
  MessageModel,
} from './message';
import { OfferInstance, OfferModel } from './offers/offer';
import { selectMessagePreviewImageUrl, selectOfferListImageUrl, selectRewardSpotlightHeroImageUrl } from './pictures';
import { RewardModel } from './rewards/reward';
import { RewardInstance } from './rewards/rewardInstance';

const NOW = new Date('2025-06-01T12:00:00Z');
const past = new Date(NOW.getTime() - 1);
const future = new Date(NOW.getTime() + 1);

let database: Database;
beforeEach(async () => {
  database = await openTestDatabase();
  jest.useFakeTimers({ now: NOW });
});
afterEach(() => jest.useRealTimers());

const offer = (data: object) =>
  new OfferInstance(
    database.write(() => OfferModel.create(database, { masterId: 'm1', personId: 'p1', when: {}, ...data })),
  );
const reward = (data: object) =>
  new RewardInstance(
    database.write(() => RewardModel.create(database, { masterId: 'm1', personId: 'p1', when: {}, ...data })),
  );
const message = (data: object) =>
  new MessageInstance(database.write(() => MessageModel.create(database, { templateId: 't1', ...data })));
const widgetData = (data: object) =>
  new WidgetDataInstance(
    database.write(() => WidgetDataModel.create(database, { personId: 'p1', cardId: 'c1', key: 'bag', ...data })),
  );

it('stores an offer whose parts the server left empty', () => {
  const { instance } = offer({
    code: null,
    when: null,
    redemption: null,
    tags: { user: null, category: ['food'] },
    discount: { value: 10, qualifiers: { min: 2 } },
  });
  expect(instance.toJSON()).toMatchObject({
    code: { store: null },
    when: { viewed: null },
    redemption: { through: { type: null } },
    tags: { user: [], category: ['food'] },
    discount: { value: 10, _qualifiers: '{"min":2}' },
  });
});

it.each([
  { data: { state: 'active', endTime: NOW }, isActive: true, isUnread: true, wait: null },
  { data: { state: 'active', endTime: past }, isActive: false, isUnread: false, wait: null },
  { data: { state: 'active', startTime: future }, isActive: false, isUnread: true, wait: 1 },
  { data: { state: 'active', startTime: past }, isActive: true, isUnread: true, wait: 0 },
  { data: { state: 'active', when: { viewed: past } }, isActive: true, isUnread: false, wait: null },
  { data: { state: 'redeemed' }, isActive: false, isUnread: false, wait: null },
  { data: {}, isActive: false, isUnread: false, wait: null },
])('an offer with $data is active: $isActive, unread: $isUnread', ({ data, isActive, isUnread, wait }) => {
  const view = offer(data);
  expect([view.isActive, view.isUnread, view.millisecondsUntilRedeemable]).toEqual([isActive, isUnread, wait]);
});

const doors = { startTime: past, endTime: future };
it.each([
  { what: 'an offer', data: {}, canRedeem: true },
  { what: 'a ticket before its doors open', data: { kind: 'ticket', startTime: past }, canRedeem: false },
  { what: 'one whose doors are open', data: { kind: 'ticket', startTime: future, checkin: doors }, canRedeem: true },
  { what: 'one that was taken back', data: { kind: 'ticket', checkin: doors, visible: false }, canRedeem: false },
])('uses $what: $canRedeem', ({ data, canRedeem }) => {
  expect(offer({ state: 'active', ...data }).canRedeem).toBe(canRedeem);
});

it('names an offer by its brand, even an empty one', () => {
  expect(offer({ brand: '', name: 'Coffee' }).brandName).toBe('');
  expect(offer({ brand: null, name: 'Coffee' }).brandName).toBe('Coffee');
});

const full = { stamps: [{ stamped: true }, { stamped: true }] };
const begun = { stamps: [{ stamped: true }, { stamped: false }] };
const empty = { stamps: [{ stamped: false }] };
const done = { completedAt: past };

it.each([
  { why: 'no level can be completed', data: {}, state: 'active', atLevel: 0, current: 0 },
  { why: 'every level is done, after the end too', data: { levels: [done], endTime: past }, state: 'completed' },
  { why: 'this is its last moment', data: { endTime: NOW }, state: 'active' },
  { why: 'its end has passed', data: { endTime: past }, state: 'expired' },
  { why: 'it has not begun', data: { startTime: future }, state: 'pending' },
  { why: 'full rows alone do not end it', data: { levels: [full, full] }, state: 'active', atLevel: 1, current: 1 },
  { why: 'the second level goes on', data: { levels: [done, begun, empty] }, state: 'active', atLevel: 1, current: 1 },
])('a reward is $state when $why', ({ data, state, atLevel = 0, current = 0 }) => {
  const view = reward(data);
  expect([view.state, view.atLevel, view.currentLevelIndex]).toEqual([state, atLevel, current]);
});

it.each([
  { data: { state: 'active' }, isActive: true },
  { data: { state: 'pending', startTime: past }, isActive: true },
  { data: { state: 'pending', startTime: future }, isActive: false },
  { data: { state: 'active', levels: [done] }, isActive: false },
  { data: { state: 'active', when: { withdrawn: past } }, isActive: false },
  { data: { state: 'cancelled' }, isActive: false },
])('collects stamps with $data: $isActive', ({ data, isActive }) => {
  expect(reward({ levels: [done, begun], ...data }).isActive).toBe(isActive);
});

it('opens a level when all before it are complete', () => {
  const view = reward({ levels: [full, begun, empty] });
  expect([0, 1, 2, 3].map((index) => view.getLevelStatus(index))).toEqual(['completed', 'current', 'locked', 'locked']);
  expect([view.getCollectedStamps(1), view.getRequiredStamps(1), view.getRequiredStamps(9)]).toEqual([1, 2, 0]);
});

it.each([
  [null, 30],
  [future, 1],
  [past, 0],
])('a reward that ends at %s has %i days left', (endTime, days) => {
  expect(reward({ endTime }).daysRemaining).toBe(days);
});

const viewed = { state: 'active', when: { viewed: past } };
it.each([
  { data: { state: 'active' }, unread: true, why: 'nobody looked' },
  { data: { state: 'pending' }, unread: false, why: 'it is pending' },
  { data: { state: 'completed', endTime: past }, unread: false, why: 'it is over' },
  { data: { state: 'active', when: { withdrawn: past } }, unread: false, why: 'the brand took it back' },
  { data: { ...viewed, transactions: [{ type: 'issue', createdAt: past }] }, unread: false, why: 'nothing is new' },
  { data: { ...viewed, transactions: [{ type: 'issue', createdAt: NOW }] }, unread: true, why: 'a stamp is new' },
  { data: { ...viewed, transactions: [{ type: 'deduct', createdAt: NOW }] }, unread: false, why: 'a stamp went' },
])('a reward counts on the badge: $unread, because $why', ({ data, unread }) => {
  expect(reward({ levels: [begun], ...data }).isUnread).toBe(unread);
});

it('stores level pictures with an address each, and stamp rules as one document', () => {
  const { instance } = reward({
    levels: [{ images: ['a.png', { url: 7 }, { url: 'b.png' }] }, { images: null }],
    _qualifiers: JSON.stringify({ issuestamps: '{"filter":{}}' }),
  });
  expect(instance.levels.map(({ images }) => images.map(({ url }) => url))).toEqual([['', '', 'b.png'], []]);
  expect(instance.qualifiers).toEqual({ issuestamps: { filter: {} } });
});

it.each([
  { data: { purgeTime: future }, isActive: true, isUnread: true },
  { data: { purgeTime: NOW }, isActive: false, isUnread: false },
  { data: { activeTime: future }, isActive: false, isUnread: false },
  { data: { deletedAt: past }, isActive: false, isUnread: false },
  { data: { when: { viewed: past } }, isActive: true, isUnread: false },
])('a message with $data is active: $isActive, unread: $isUnread', ({ data, isActive, isUnread }) => {
  const view = message(data);
  expect([view.isActive, view.isUnread]).toEqual([isActive, isUnread]);
});

it('opens a message only for its own page', () => {
  expect(message({ body: { uri: 'https://a.example' } }).hasBody).toBe(false);
  expect(message({ body: { html: '<p>' } }).hasBody).toBe(true);
});

it.each([
  [
    { unread: 0, valid: 2 },
    { unread: 0, valid: 2 },
  ],
  [{ unread: 5 }, { unread: 5, valid: 0 }],
  [{ unread: -1 }, { unread: 0, valid: 0 }],
  [null, { unread: 0, valid: 0 }],
])('counts the badge %j as %j', (badge, stats) => {
  expect(widgetData({ badge }).stats).toEqual(stats);
});

interface Pictured {
  images: number[];
  translated?: number[];
  imageNdx?: number;
}

it.each<[string, Pictured, string | undefined]>([
  ['the large picture of its language', { images: [1, 2, 3, 4], translated: [5, 6, 7, 8] }, '8'],
  ['its large picture', { images: [1, 2, 3, 4], translated: [5] }, '4'],
  ['the picture it names', { images: [1, 2], imageNdx: 1 }, '2'],
  ['nothing', { images: [1, 2] }, undefined],
])('shows %s for the open level of a reward', (_what, { images, translated, ...level }, url) => {
  const pictures = (names: number[] = []) => names.map((name) => ({ url: String(name) }));
  const levels = [{ completedAt: past }, { ...level, images: pictures(images) }];
  const globalize = { default: 'en', t: { en: { levels: { 1: { images: pictures(translated) } } } } };
  expect(selectRewardSpotlightHeroImageUrl(reward({ levels, globalize }).instance)).toBe(url);
});

it('shows the picture of an offer in the language of the person', () => {
  const images = [{ url: 'any.png' }];
  const globalize = { default: 'en', t: JSON.stringify({ en: { images: [{ url: 'en.png' }] } }) };
  const pictures = [{ images, globalize }, { images }, {}].map((data) => selectOfferListImageUrl(offer(data).instance));
  expect(pictures).toEqual(['en.png', 'any.png', undefined]);
});

it('shows the preview of a message unless it is a video', () => {
  const previews = [' a.png ', 'a.mp4', ''].map((preview) => message({ preview }).instance);
  expect(previews.map(selectMessagePreviewImageUrl)).toEqual(['a.png', undefined, undefined]);
});

it('knows the words that brands have for their messages', () => {
  const checks = [isValidMessageKind, isValidMessageInteractionType, isValidMessagePriority];
  const known = ['receipt', 'minimize', 'urgent'];
  expect(known.map((word) => checks.map((check) => check(word)))).toEqual([
    [true, false, false],
    [false, true, false],
    [false, false, true],
  ]);
});
