import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getValue } from '@/core/util/objects';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { createWidgetDataRepositoryService, type WidgetDataRepositoryService } from './widgetData';

const bag = { key: 'bag', cardId: 'c1', personId: 'p' };
const DAY = 86_400_000;
let database: Database;
let widgets: WidgetDataRepositoryService;
let events: string[];

beforeEach(async () => {
  database = await openTestDatabase();
  const bus = new OrvikEventEmitter();
  widgets = createWidgetDataRepositoryService(bus);
  events = [];
  for (const name of [Events.WIDGET_DATA_CREATED, Events.WIDGET_DATA_UPDATED, Events.WIDGET_DATA_DELETED]) {
    bus.on(name, (data) => events.push(`${name} ${getValue(data, 'widgetKey')} ${getValue(data, 'cardId')}`));
  }
});

describe('saving', () => {
  it('keeps one record a key and card, also for two saves at once', async () => {
    const [one, other] = await Promise.all([
      widgets.save({ ...bag, data: { items: 1, note: 'x' } }),
      widgets.save({ ...bag, data: { items: 2 } }),
    ]);
    expect(other.id).toBe(one.id);
    expect(other.data).toEqual({ items: 2, note: 'x' });
    expect((await widgets.save({ ...bag, data: {} })).data).toEqual({});
    await widgets.save({ ...bag, cardId: 'c2' });
    expect(events).toEqual([
      'widget.data.created bag c1',
      'widget.data.updated bag c1',
      'widget.data.updated bag c1',
      'widget.data.created bag c2',
    ]);
  });

  it('adds fields one after the other, each replaced whole unless the record merges deep', async () => {
    await Promise.all([
      widgets.addFields({ ...bag, data: { a: { x: 1 }, b: 1 } }),
      widgets.addFields({ ...bag, data: { a: { y: 2 }, c: [1] } }),
    ]);
    const shallow = await widgets.findByKeyAndCardId('bag', 'c1');
    expect(shallow?.data).toEqual({ a: { y: 2 }, b: 1, c: [1] });
    await widgets.save({ ...bag, merge: 'deep' });
    await widgets.addFields({ ...bag, data: { a: { z: 3 }, c: [2] } });
    expect((await widgets.findByKeyAndCardId('bag', 'c1'))?.data).toEqual({ a: { y: 2, z: 3 }, b: 1, c: [2] });
  });

  it('begins anew after a deletion', async () => {
    const { id } = await widgets.save(bag);
    await widgets.delete(id);
    expect(events).toContain('widget.data.deleted bag c1');
    expect((await widgets.save(bag)).id).not.toBe(id);
    expect(await widgets.getWidgetDataNeedingSync()).toHaveLength(1);
  });

  it.each([{ hard: false }, { hard: true }])('keeps what is saved right after a deletion (%o)', async (options) => {
    const { id } = await widgets.save({ ...bag, data: { items: 1 } });
    await Promise.all([widgets.delete(id, options), widgets.save({ ...bag, data: { items: 2 } })]);
    expect((await widgets.findByKeyAndCardId('bag', 'c1'))?.data).toEqual({ items: 2 });
  });

  it('fails with what was wrong as the cause, and saves the next one all the same', async () => {
    await expect(widgets.save({ ...bag, key: '  ' })).rejects.toMatchObject({
      code: 'WIDGET_DATA_SAVE_FAILED',
      cause: { code: 'WIDGET_DATA_INVALID_INPUT' },
    });
    expect((await widgets.save(bag)).key).toBe('bag');
  });

  it.each([
    { badge: { unread: null, valid: 3 }, stored: { unread: null, valid: 3 } },
    { badge: { unread: null }, stored: null },
    { badge: 'new', stored: null },
  ])('stores the badge $badge as $stored', async ({ badge, stored }) => {
    const { id } = await widgets.save({ ...bag, badge });
    expect((await widgets.findById(id))?.toJSON().badge).toEqual(stored);
  });
});

describe('finding', () => {
  beforeEach(() => {
    database.write(() => {
      for (const [index, id] of ['a', 'b', 'c', 'd'].entries()) {
        const createdAt = new Date(index * DAY);
        database.create('WidgetData', {
          ...bag,
          id,
          createdAt,
          visible: id !== 'b',
          deletedAt: id === 'd' ? createdAt : null,
        });
      }
    });
  });

  it.each([
    { options: {}, ids: 'cba' },
    { options: { offset: 5 }, ids: 'cba' },
    { options: { limit: 2, offset: 1 }, ids: 'ba' },
    { options: { visible: false }, ids: 'b' },
    { options: { sortOrder: 'asc', cardId: 'c1', key: '' }, ids: 'abc' },
    { options: { cardId: 'c2' }, ids: '' },
  ])('finds "$ids" with $options', async ({ options, ids }) => {
    expect((await widgets.findWithOptions(options)).map(({ id }) => id).join('')).toBe(ids);
  });

  it("lists a card's and a key's records, newest first", async () => {
    for (const found of [await widgets.findByCardId('c1'), await widgets.findByKey('bag')]) {
      expect(found.map(({ id }) => id)).toEqual(['c', 'b', 'a']);
    }
  });
});

it.each([
  { why: 'an empty key', ask: () => widgets.findByKeyAndCardId('', 'c1'), code: 'WIDGET_DATA_INVALID_INPUT' },
  { why: 'a blank id', ask: () => widgets.findById('  '), code: 'WIDGET_DATA_INVALID_INPUT' },
  { why: 'an unknown id to delete', ask: () => widgets.delete('x'), code: 'WIDGET_DATA_NOT_FOUND' },
])('refuses $why', async ({ ask, code }) => {
  await expect(ask()).rejects.toMatchObject({ name: 'WidgetDataError', code });
});
