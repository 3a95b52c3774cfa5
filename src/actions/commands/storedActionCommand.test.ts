import { ActionRepositoryService } from '../stored/actionRepository';
import { nestedActions, runCommand } from '../testing/runCommand';
import { openWallet, PERSON_ID } from '../testing/wallet';
import { ActionActionCommand } from './storedActionCommand';

let command: ActionActionCommand;
const steps = [{ object: 'web', action: 'open', data: {} }];

beforeEach(async () => {
  const { database, bus, services, addCard } = await openWallet();
  const actionRepository = new ActionRepositoryService(database, bus, { getPersonId: () => PERSON_ID });
  addCard('c1', 'cafe');
  await actionRepository.create({ id: 'chain', object: 'action', action: 'execute', actions: steps });
  await actionRepository.create({ id: 'offer', object: 'offer', action: 'request', data: { id: 'o1' } });
  await actionRepository.create({ id: 'odd', object: 'widget', action: 'to' });
  command = new ActionActionCommand(() => ({ ...services, actionRepository }));
});

it('runs a stored chain on its card, and says when that has to wait', async () => {
  expect(await runCommand(command, 'execute', {}, { id: 'chain', cardId: 'c1' })).toEqual({ success: true });
  const [chain, options] = nestedActions.executeMultiple.mock.calls[0] ?? [];
  expect([chain, options]).toMatchObject([steps, { context: { card: { id: 'c1' } } }]);

  const deferred = { success: true, data: { deferred: true }, uiActions: [] };
  nestedActions.executeMultiple.mockResolvedValueOnce(deferred);
  expect(await runCommand(command, 'execute', {}, { id: 'chain' })).toEqual(deferred);
});

it('runs another stored action by its id', async () => {
  await runCommand(command, 'remote', { params: { id: 'offer' } }, { cardId: 'c1' });
  expect(nestedActions.execute).toHaveBeenCalledWith(
    { object: 'offer', action: 'request', data: { id: 'o1' } },
    expect.objectContaining({ card: expect.objectContaining({ id: 'c1' }) }),
  );
});

it.each([
  ['remote', { params: 'x' }, 'params required'],
  ['remote', { params: {} }, 'params.id required'],
  ['remote', { params: { id: 'none' } }, 'Action none not found'],
  ['remote', { params: { id: 'odd' } }, 'Unknown action type: to'],
  ['defer', {}, 'Unsupported action type: defer'],
])('refuses to %s %j', async (action, data, message) => {
  await expect(runCommand(command, action, data)).rejects.toThrow(message);
});
