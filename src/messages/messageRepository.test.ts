import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { CardModel } from '@/data/records/cards/card';
import { CardMasterModel } from '@/data/records/cards/cardMaster';
import { type Message, MessageModel } from '@/data/records/message';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { createMessageRepositoryService, type MessageRepositoryService } from './messageRepository';

const HOUR = 3_600_000;
const at = (hours: number) => new Date(Date.now() + hours * HOUR);
const PARTS = { sender: {}, cover: {}, body: {}, globalize: {}, when: {} };
const USUAL = { ...PARTS, templateId: 't', personId: 'p', cardId: 'c', subject: '' };

let database: Database;
let messages: MessageRepositoryService;
let heard: Array<readonly [event: string, data: unknown]>;

beforeEach(async () => {
  database = await openTestDatabase();
  const bus = new OrvikEventEmitter();
  messages = createMessageRepositoryService(bus);
  heard = [];
  for (const event of [
    Events.MESSAGE_CREATED,
    Events.MESSAGE_UPDATED,
    Events.MESSAGE_RECEIVED,
    Events.MESSAGE_DISLIKED,
    Events.MESSAGE_LOCAL_STATES_CHANGED,
  ]) {
    bus.on<string>(event, (data: unknown) => heard.push([event, data]));
  }
});

const WORLD = [
  { id: 'a', subject: 'tea', merchantId: 'leaf', when: { seen: at(-1) }, body: { html: 'page' } },
  { id: 'b', kind: null, subject: 'Bread', when: { viewed: at(-1) }, activeTime: at(-3) },
  { id: 'c', kind: 'receipt', subject: 'Ale', purgeTime: at(2) },
  { id: 'd', deletedAt: at(-1), when: { viewed: at(-1) } },
  { id: 'e', purgeTime: at(-1) },
  { id: 'f', activeTime: at(1) },
  { id: 'g', personId: 'q', cardId: 'other', templateId: 'u' },
  { id: 'h', visible: false },
];

function fill(): void {
  database.write(() => {
    const widgets = [{ id: 'w', kind: 'message', key: 'message' }];
    CardMasterModel.create(database, { id: 'm', widgets });
    for (const id of ['c', 'other']) CardModel.create(database, { id, masterId: 'm', personId: 'p' });
    for (const [index, message] of WORLD.entries()) {
      MessageModel.create(database, { ...USUAL, createdAt: at(-10 - index), ...message });
    }
  });
}

it.each<[string, (all: MessageRepositoryService) => Promise<readonly Message[]>, ids: string]>([
  ['of a person', (all) => all.findByPersonId('q'), 'g'],
  ['of a card', (all) => all.findByCardId('c'), 'abc'],
  ['of a card, old ones without a kind, too', (all) => all.findByCardId('c', ['message']), 'ab'],
  ['of a card and a kind', (all) => all.findByCardId('c', ['receipt']), 'c'],
  ['of a card, whatever became of them', (all) => all.findByCardId('c', [], { all: true }), 'abcdefh'],
  ['of a merchant', (all) => all.findByMerchantId('leaf'), 'a'],
  ['of a template', (all) => all.findByTemplateId('u'), 'g'],
  ['that are on now', (all) => all.findActive(), 'abcg'],
  ['that nobody has opened', (all) => all.findUnread('p'), 'acefh'],
  ['that somebody has looked at', (all) => all.findRead('p'), 'ab'],
  ['that count', (all) => all.findUnreads(), 'acg'],
  ['that count on a card', (all) => all.findUnreads('other'), 'g'],
  ['by options', (all) => all.findWithOptions({ cardId: 'c', isActive: true, isRead: false }), 'ch'],
  ['with a page', (all) => all.findWithOptions({ hasBody: true }), 'a'],
  ['that begin later', (all) => all.findWithOptions({ startDate: at(0), endDate: at(0), kind: 'message' }), 'adefgh'],
  ['by subject', (all) => all.findWithOptions({ limit: 3, sortBy: 'subject', sortOrder: 'desc' }), 'abc'],
  ['of a page', (all) => all.findWithOptions({ offset: 1, limit: 2 }), 'bc'],
])('finds messages %s', async (_which, find, ids) => {
  fill();
  expect((await find(messages)).map(({ id }) => id).join('')).toBe(ids);
});

it('counts them, and names their kinds', async () => {
  fill();
  expect(await messages.countByCardId('c', ['message'])).toBe(2);
  expect((await messages.findKinds('c')).sort()).toEqual(['message', 'receipt']);
  const stats = { unread: 2, message: { unread: 1 }, receipt: { unread: 1 } };
  expect(await messages.getStats()).toEqual({ c: stats, other: { unread: 1, message: { unread: 1 } } });
  expect([await messages.getStats('c'), await messages.getStats('x')]).toEqual([stats, { unread: 0 }]);
  await expect(messages.countByCardId(' ')).rejects.toThrow('Invalid card ID provided');
});

it('makes a message, and tells that it has come', async () => {
  const message = await messages.create({ ...USUAL });
  expect(message).toMatchObject({ visible: true, when: { received: expect.any(Date) } });
  expect(heard.map(([event]) => event)).toEqual([
    Events.MESSAGE_UPDATED,
    Events.MESSAGE_RECEIVED,
    Events.MESSAGE_CREATED,
  ]);
  await expect(messages.create({ ...USUAL, kind: 'discover', personId: null })).resolves.toBeDefined();
});

it.each([
  [{ personId: '' }, 'Person ID is required for personal messages'],
  [{ templateId: undefined }, 'Template ID is required'],
  [{ subject: null }, 'Subject field is required (can be empty string)'],
  [{ cover: null }, 'Cover object is required'],
  [{ subject: 'x'.repeat(201) }, 'Subject must be a string with max 200 characters'],
  [{ preview: 'x'.repeat(501) }, 'Preview must be less than 500 characters'],
  [{ activeTime: at(0), purgeTime: at(-1) }, 'Active time must be before purge time'],
])('makes none with %j', async (data, message) => {
  await expect(messages.create({ ...USUAL, ...data })).rejects.toMatchObject({ message, code: 'INVALID_MESSAGE_DATA' });
});

it('changes what may change, and leaves the server to hear of what a page keeps', async () => {
  fill();
  expect(messages.validateForUpdate('a', { personId: 'q', subject: 7 })).toMatchObject({
    isValid: false,
    errors: [{ field: 'personId' }, { field: 'subject', code: 'INVALID_MESSAGE_DATA' }],
  });
  await messages.update('a', { localStates: { step: 1 } });
  expect(await messages.update('a', { localStates: { done: true } })).toMatchObject({
    _unsent: ['localStates', 'localStates.step', 'localStates.done'],
  });
  expect(heard).toContainEqual([
    Events.MESSAGE_LOCAL_STATES_CHANGED,
    expect.objectContaining({ id: 'a', localStates: { step: 1, done: true } }),
  ]);
});

it('keeps one judgement of a message', async () => {
  fill();
  await messages.setLiked('a', true);
  expect(await messages.setDisliked('a', true)).toMatchObject({ _liked: false, _disliked: true });
  expect(heard.at(-1)).toMatchObject([Events.MESSAGE_DISLIKED, { id: 'a', disliked: true }]);
});
