import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { initDeferredActions } from '@/remote/deferred/handlers';
import { ActionRepositoryService, INTENT_KEY } from './actionRepository';
import { StoredActionRunner } from './runner';

let database: Database;
let repository: ActionRepositoryService;
let bus: OrvikEventEmitter;
const persons = { getPersonId: () => 'anna' };

beforeEach(async () => {
  database = await openTestDatabase();
  bus = new OrvikEventEmitter();
  repository = new ActionRepositoryService(database, bus, persons);
});

const ids = async () => (await repository.find({ sortBy: 'id' })).map(({ id }) => id);

describe('the next engagement', () => {
  const at = (time: number) => ({ createdAt: new Date(time), modifiedAt: new Date(time) });
  const engage = (id: string, action: string, fields: object = {}) =>
    repository.create({ id, object: 'engage', action, data: {}, ...at(1), ...fields });

  it('is the latest that nobody has tried yet', async () => {
    await engage('a', 'zarbo', { ...at(3), cardId: 'c', data: { ids: ['o1', 'o2'], masterId: 'm' } });
    await engage('b', 'ticket', at(2));
    await engage('later', 'zarbo', { ...at(4), personId: 'ben' });
    await engage('over', 'zarbo', { ...at(4), endTime: new Date(5) });
    await engage('scanned', 'zarbo', { ...at(4), key: INTENT_KEY });
    await engage('notice', 'notify', at(4));
    const data = { object: 'engage', ids: ['o1', 'o2'], masterId: 'm', cardId: 'c' };
    expect(await repository.nextEngage()).toEqual({ action: 'zarbo', engageId: 'a', data });
    expect(await repository.nextEngage('*', ['a'])).toMatchObject({ engageId: 'b' });
    expect(await repository.nextEngage('*', ['a', 'b'])).toBeUndefined();
  });

  it('of a card is its own, else an action of no card', async () => {
    const nestedAction = { object: 'offer', action: 'redeem', data: { id: 'o' } };
    await engage('zarbo', 'zarbo', at(3));
    await engage('free', 'action', { ...at(2), data: nestedAction });
    await engage('own', 'ticket', { cardId: 'c' });
    expect(await repository.nextEngage('c')).toMatchObject({ engageId: 'own' });
    expect(await repository.nextEngage('other')).toEqual({
      action: 'action',
      engageId: 'free',
      data: { object: 'engage', ids: ['free'], nestedAction },
    });
  });

  it('never is one that was completed', async () => {
    await engage('a', 'zarbo');
    await repository.markActionCompleted('a');
    expect(await repository.nextEngage()).toBeUndefined();
    await expect(repository.markActionCompleted('a')).rejects.toThrow('Action not found: a');
  });
});

it('counts notices until they are purged', async () => {
  const notice = { object: 'engage', action: 'notify' };
  await repository.create({ ...notice, endTime: new Date(1) });
  await repository.create({ ...notice, purgeTime: new Date(1) });
  await repository.create({ ...notice, personId: 'ben' });
  expect([await repository.countNotify('anna'), (await repository.findNotify('anna')).length]).toEqual([1, 1]);
});

it('finds actions by what they are, whose they are and whether they wait, the newest first', async () => {
  const add = (id: string, time: number, fields: object = {}) =>
    repository.create({ id, object: 'offer', action: 'request', data: {}, createdAt: new Date(time), ...fields });
  await add('a', 1, { cardId: 'c', key: 'k' });
  await add('b', 3, { cardId: 'c', startTime: new Date(Date.now() + 60_000) });
  await add('c', 2, { personId: 'ben', endTime: new Date(9) });
  await add('gone', 4, { cardId: 'c', deletedAt: new Date(5) });
  const deferred = { object: 'action', action: 'defer' };
  for (const [id, time] of Object.entries({ x: 1, y: 3, z: 2 })) await add(id, time, { ...deferred, personId: 'cy' });
  const found = async (actions: Promise<readonly { id: string }[]>) => (await actions).map(({ id }) => id).join('');
  expect(await found(repository.findByObjectAction('offer', 'request'))).toBe('bca');
  expect(await found(repository.findByCardId('c'))).toBe('ba');
  expect(await found(repository.findByPersonId('ben'))).toBe('c');
  expect(await found(repository.findActiveActions())).toBe('yzax');
  expect(await found(repository.findDeferredActions(2))).toBe('yx');
  expect(await repository.findByCardIdAndKey('c', 'k')).toMatchObject({ id: 'a' });
  await expect(repository.findByObjectAction('offer', '')).rejects.toThrow('parameters are required');
});

it('deletes no action as a deferred one that is none', async () => {
  await repository.create({ id: 'a', object: 'engage', action: 'zarbo', data: {} });
  await repository.createDeferredAction({ id: 'b', data: {} });
  await repository.deleteDeferredAction('b');
  await expect(repository.deleteDeferredAction('b')).rejects.toThrow('Deferred action not found: b');
  await expect(repository.deleteDeferredAction('a')).rejects.toThrow('Action is not a deferred action');
});

it('removes for good what has served its time', async () => {
  await repository.create({ id: 'a', object: 'offer', action: 'redeem', purgeTime: new Date(1) });
  await repository.create({ id: 'b', object: 'offer', action: 'redeem' });
  await repository.purge();
  expect(await ids()).toEqual(['b']);
});

describe('operations that the server has left', () => {
  const redeemOffer = jest.fn(async (_id: unknown): Promise<void> => undefined);
  let isOver = false;
  let runner: StoredActionRunner;

  beforeEach(() => {
    isOver = false;
    redeemOffer.mockReset();
    initDeferredActions(() => ({
      offerService: { redeemOffer, deliverReport: redeemOffer, markOffersAsNotified: redeemOffer },
    }));
    runner = new StoredActionRunner(repository, jest.fn(), () => isOver);
  });
  afterEach(() => initDeferredActions(null));

  const leave = (id: string, data: object = { object: 'offers', action: 'redeem', data: { id } }) =>
    repository.createDeferredAction({ id, data: { ...data } });

  it('are done once, though their replies ask for a new go', async () => {
    await leave('a');
    await leave('b');
    const goes: Array<Promise<number>> = [];
    redeemOffer.mockImplementation(async () => {
      goes.push(runner.run());
    });
    const removed: unknown[] = [];
    bus.on(Events.ACTION_DELETED_BATCH, (data) => removed.push(data));
    expect(await runner.run()).toBe(2);
    expect(await Promise.all(goes)).toEqual([2, 2]);
    expect(redeemOffer).toHaveBeenCalledTimes(2);
    expect(removed).toMatchObject([{ ids: ['a'] }, { ids: ['b'] }]);
    expect(await ids()).toEqual([]);
  });

  it('get their turn, however many others can never be done', async () => {
    for (let index = 0; index < 12; index += 1) await leave(`malformed${index}`, { note: 'x' });
    for (let index = 0; index < 12; index += 1) await leave(`failing${index}`, { object: 'offers', action: 'burn' });
    await leave('z');
    expect([await runner.run(), await runner.run()]).toEqual([0, 1]);
    expect(redeemOffer).toHaveBeenCalledTimes(1);
    expect(await repository.findById('failing0')).toMatchObject({
      data: { action: 'burn', error: { code: 'action_failed' } },
    });
  });

  it('stop with the sign-in', async () => {
    await leave('a');
    await leave('b');
    redeemOffer.mockImplementation(async () => {
      isOver = true;
    });
    await runner.run();
    expect(redeemOffer).toHaveBeenCalledTimes(1);
  });
});
