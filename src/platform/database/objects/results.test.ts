/*
 * Runs one set of expectations against each of the engines, covering how live results read as an
 * array and what listeners hear of a write. Each test starts from a fresh database of five cards,
 * `a` to `e`, which the helpers query, change and listen to. Listeners have to be added before the
 * write under test, and what they collected is compared as soon as that write returns, so telling
 * is expected to be synchronous.
 */
import { engines } from '../testing/engines';
import type { CollectionChanges, Database, ObjectSchema, Results } from '../types';

interface Card {
  id: string;
  state: string;
  rank: number;
  syncedAt: Date | null;
  sharings: Array<{ id: string; state: string }>;
}

const schema: ObjectSchema[] = [
  { name: 'Sharing', primaryKey: 'id', properties: { id: 'string', state: 'string?' } },
  { name: 'Other', primaryKey: 'id', properties: { id: 'string' } },
  {
    name: 'Card',
    primaryKey: 'id',
    properties: {
      id: 'string',
      state: { type: 'string', default: 'active', indexed: true },
      rank: { type: 'int', default: 0 },
      syncedAt: 'date?',
      sharings: 'Sharing[]',
    },
  },
];

describe.each(engines)('results of the $name', (engine) => {
  let database: Database;
  beforeEach(async () => {
    database = await engine.openDatabase({ path: ':memory:', schemaVersion: 1, schema });
    database.write(() => {
      // The ranks run 0, 10, 20, 30, 40 and `state` falls back to 'active', so all five start in
      // `active()`. The gaps let a test change a rank with or without passing a neighbour.
      for (const [index, id] of [...'abcde'].entries()) database.create('Card', { id, rank: index * 10 });
    });
  });
  afterEach(() => database.close());

  const cards = () => database.objects<Card>('Card');
  const active = () => cards().filtered('state == $0', 'active').sorted('rank');
  const idsOf = (results: Iterable<Card>) => [...results].map(({ id }) => id).join('');
  // An unknown id changes nothing and raises no error: the values land on a throwaway object.
  const change = (id: string, values: Partial<Card>) =>
    database.write(() => Object.assign(database.objectForPrimaryKey('Card', id) ?? {}, values));

  /** What a listener hears of each of the writes. */
  function listen(results: Results<Card>, keyPaths?: string[]) {
    const heard: Array<CollectionChanges & { ids: string }> = [];
    // The ids are read inside the call because results are live: read later, they would show the
    // state after further writes.
    results.addListener((now, changes) => heard.push({ ids: idsOf(now), ...changes }), keyPaths);
    return heard;
  }

  it('reads as an array', () => {
    const all = cards();
    expect(Array.isArray(all)).toBe(true);
    expect([all.length, all[1]?.id, all[9], all.at(-1)?.id]).toEqual([5, 'b', undefined, 'e']);
    expect(idsOf(all.slice(1, 3))).toBe('bc');
    expect(idsOf(Array.from(all))).toBe('abcde');
    expect(all.findIndex((card) => card.id === 'c')).toBe(2);
    expect(all.reduce((sum, { rank }) => sum + rank, 0)).toBe(100);
    expect([Object.keys(all), 3 in all, 5 in all]).toEqual([['0', '1', '2', '3', '4'], true, false]);
    expect(JSON.parse(JSON.stringify(all))[0]).toMatchObject({ id: 'a', sharings: [] });
    // `sort` is not among the methods that run on a copy, so the native one works on the proxy
    // itself and its first store is refused.
    expect(() => (all as unknown as Card[]).sort()).toThrow('read-only');
  });

  it('stays as it was under a loop that deletes', () => {
    database.write(() => {
      // The loop walks a copy. On the live list, deleting `a` would move `b` to place 0 and the
      // next step would skip to `c`.
      for (const card of cards()) database.delete(card);
    });
    expect(cards()).toHaveLength(0);
  });

  // Deletions are places in the old order, insertions and modifications places in the new one.
  // With rank 35, `b` lands between `d` (30) and `e` (40): it leaves place 1, enters place 3, and
  // is not listed as modified as well.
  it.each<[string, (on: typeof change) => void, Partial<CollectionChanges> & { ids: string }]>([
    ['a changed record', (on) => on('b', { syncedAt: new Date() }), { ids: 'abcde', modifications: [1] }],
    ['one that leaves', (on) => on('b', { state: 'expired' }), { ids: 'acde', deletions: [1] }],
    ['one that moves', (on) => on('b', { rank: 35 }), { ids: 'acdbe', deletions: [1], insertions: [3] }],
    ['one that keeps its place', (on) => on('b', { rank: 11 }), { ids: 'abcde', modifications: [1] }],
    [
      'a new and a deleted one',
      () =>
        database.write(() => {
          // Rank 5 falls between `a` (0) and `b` (10), hence insertion at 1, while `d` and `e` are
          // reported at their old places 3 and 4.
          database.create('Card', { id: 'f', rank: 5 });
          database.delete(cards().filtered('id IN $0', ['d', 'e']));
        }),
      { ids: 'afbc', insertions: [1], deletions: [3, 4] },
    ],
  ])('tells of %s', (_what, write, expected) => {
    const heard = listen(active());
    write(change);
    expect(heard).toEqual([{ insertions: [], modifications: [], deletions: [], ...expected }]);
  });

  it.each<[string, () => void]>([
    ['another type', () => database.write(() => database.create('Other', { id: 'x' }))],
    ['a record outside the results', () => change('b', { rank: 3 })],
    ['the same value again', () => change('a', { rank: 0 })],
    ['nothing', () => database.write(() => undefined)],
  ])('keeps quiet about a write of %s', (_what, write) => {
    // Done before listening, so `b` is already outside the active cards when its rank is written.
    change('b', { state: 'expired' });
    const heard = listen(active());
    write();
    expect(heard).toEqual([]);
  });

  it('tells only of the watched fields, but always who comes and goes', () => {
    // A key path counts by its first part, so 'sharings.state' watches the whole `sharings`
    // property.
    const heard = listen(cards(), ['state', 'sharings.state']);
    change('a', { syncedAt: new Date() });
    expect(heard).toEqual([]);
    change('a', { state: 'expired' });
    database.write(() => database.create('Card', { id: 'f' }));
    // The new card is heard although no watched field changed; unsorted, it comes last, at place
    // 5.
    expect(heard).toMatchObject([{ modifications: [0] }, { insertions: [5] }]);
  });

  it('counts a linked record as part of the one that shows it', () => {
    const sharing = { id: 's', state: 'sent' };
    change('c', { sharings: [sharing] });
    const before = cards()[2];
    const heard = listen(cards());
    const shared = listen(cards().filtered('ANY sharings.state == "accepted"'));
    const watched = jest.fn();
    database.watchRecord('Card', 'c', watched);
    // Only the Sharing row is written here, yet the card that links to it must count as modified,
    // and it enters the filtered results, which were empty while the state was 'sent'.
    database.write(() => database.create('Sharing', { ...sharing, state: 'accepted' }, 'modified'));
    expect(heard).toMatchObject([{ modifications: [2] }]);
    expect(shared).toMatchObject([{ ids: 'c', insertions: [0] }]);
    expect(watched).toHaveBeenCalledTimes(1);
    // A changed record is represented by a new object, so comparing by identity reveals the
    // change.
    expect(cards()[2]).not.toBe(before);
    expect(cards()[2]?.sharings[0]?.state).toBe('accepted');
  });

  it('shows the end of a write in whose middle it was read', () => {
    const all = cards();
    const heard = listen(all);
    const first = all[0];
    database.write(() => {
      const passing = database.create('Card', { id: 'x' });
      // Reading inside the write already counts the pending card.
      expect(all).toHaveLength(6);
      database.delete(passing);
      if (first) first.rank = 7;
      // The object stays the same until the commit; only afterwards does another one take its
      // place.
      expect(all[0]).toBe(first);
    });
    expect(idsOf(all)).toBe('abcde');
    expect(all[0]).not.toBe(first);
    // Card `x` came and went within one write, so listeners hear nothing of it, even though the
    // results were read while it existed.
    expect(heard).toMatchObject([{ ids: 'abcde', insertions: [], modifications: [0], deletions: [] }]);
  });

  it('stops telling a listener that was removed', () => {
    const results = cards();
    const [first, second] = [jest.fn(), jest.fn()];
    results.addListener(first);
    results.addListener(second);
    results.removeListener(first);
    change('a', { rank: 1 });
    results.removeAllListeners();
    change('a', { rank: 2 });
    expect([first.mock.calls.length, second.mock.calls.length]).toEqual([0, 1]);
  });

  it('lets a listener write, and tells everybody of both commits in order', () => {
    const order: string[] = [];
    cards().addListener((_, { modifications }) => {
      order.push(`first ${modifications}`);
      // Only a change at place 0 is answered. The commit made here reports place 1, so it does not
      // set off another write.
      if (modifications[0] === 0) change('b', { rank: 1 });
    });
    cards().addListener((_, { modifications }) => order.push(`second ${modifications}`));
    change('a', { rank: 1 });
    // The nested commit waits its turn: the second listener hears of place 0 before anyone hears
    // of place 1.
    expect(order).toEqual(['first 0', 'second 0', 'first 1', 'second 1']);
  });

  it('keeps the commit and the other listeners when one fails', () => {
    // The listener's error surfaces from a timer, not from the write, so the fake timers must be
    // in place before the change.
    jest.useFakeTimers();
    const other = jest.fn();
    database.addChangeListener(() => {
      throw new Error('listener failed');
    });
    database.addChangeListener(other);
    change('a', { rank: 1 });
    expect(other).toHaveBeenCalledWith(new Set(['Card']));
    expect(cards()[0]?.rank).toBe(1);
    expect(() => jest.runAllTimers()).toThrow('listener failed');
    jest.useRealTimers();
  });

  it('tells who follows one record of its making, change and end', () => {
    const told = jest.fn();
    // A key can be followed before its record exists.
    const stop = database.watchRecord('Card', 'x', told);
    const steps = [
      () => database.create('Card', { id: 'x' }),
      () => database.create('Card', { id: 'y' }),
      () => database.create('Card', { id: 'x', rank: 1 }, 'modified'),
      () => database.delete(database.objectForPrimaryKey('Card', 'x') ?? []),
    ];
    const counts = steps.map((step) => {
      database.write(step);
      return told.mock.calls.length;
    });
    // Running totals after each step: making `x` gives 1, making `y` adds nothing, changing `x`
    // gives 2 and deleting it 3.
    expect(counts).toEqual([1, 1, 2, 3]);
    stop();
    database.write(() => database.create('Card', { id: 'x' }));
    expect(told).toHaveBeenCalledTimes(3);
  });
});
