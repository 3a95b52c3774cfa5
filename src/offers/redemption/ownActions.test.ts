import { globalEventEmitter } from '@/core/events/bus';
import type { PlainObject } from '@/core/util/objects';
import { runOwnActions } from './ownActions';

const NOTICE = { object: 'interact', action: 'dialog' };
const MACHINE = { object: 'machine', action: 'open' };

/** The offer's actions as they end: null goes well. */
function hold(...ends: Array<PlainObject | null>) {
  const execute = jest.fn(async (_command: object) => {
    const error = ends.shift() ?? null;
    return { success: error === null, error, uiActions: [] };
  });
  const services = {
    actionService: { execute, addPendingAction: jest.fn() },
    cardRepository: { findById: async () => null },
    eventEmitter: globalEventEmitter,
  };
  const use = jest.fn(async () => undefined);
  const run = (id: string) => runOwnActions({ id, cardId: null }, [NOTICE, MACHINE], use, services as never);
  return { run, use, ran: () => execute.mock.calls.map(([command]) => command) };
}

const refused = { code: 'permission_denied', message: 'No', category: 'permission', retryable: false };
const unreachable = { code: 'EXECUTION_ERROR', message: 'No', category: 'network', retryable: true };

it('opens the machine also when the notice before it has failed', async () => {
  const { run, use, ran } = hold(refused, null);
  await run('a');
  expect([ran(), use.mock.calls.length]).toMatchObject([[NOTICE, MACHINE], 1]);
});

it('keeps the offer for what a dead network has stopped, and goes on from there with the next try', async () => {
  const { run, use, ran } = hold(null, unreachable, null);
  await expect(run('b')).rejects.toMatchObject({ message: 'No', cause: unreachable });
  expect(use).not.toHaveBeenCalled();
  await run('b');
  expect([ran(), use.mock.calls.length]).toMatchObject([[NOTICE, MACHINE, MACHINE], 1]);
  await run('b');
  expect([ran().length, use.mock.calls.length]).toEqual([5, 2]);
});

it('does nothing twice whose use is refused at the till', async () => {
  const { run, use, ran } = hold();
  use.mockRejectedValueOnce(new Error('Another till'));
  await expect(run('c')).rejects.toThrow('Another till');
  await run('c');
  expect([ran(), use.mock.calls.length]).toMatchObject([[NOTICE, MACHINE], 2]);
});
