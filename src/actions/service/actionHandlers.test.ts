import { sealed } from '../command/data';
import { done } from '../command/results';
import { commandsOf } from '../testing/commands';
import { openWallet } from '../testing/wallet';
import { ActionHandlers } from './actionHandlers';
import { ActionService } from './actionService';
import { CommandRegistry } from './commandRegistry';

const command = (action: string, options = {}) => ({ object: 'debug', action, data: {}, options });

describe('what no command class carries out', () => {
  it('runs as every action does, within its time', async () => {
    const { services, bus: eventEmitter } = await openWallet();
    const commands = commandsOf({}, services);
    const actions = new ActionService({ eventEmitter, commands, servicesOf: () => services } as never);
    const known = actions.getActionRegistry();
    const handler = {
      validate: () => ({ isValid: true, errors: [], warnings: [], context: {} }),
      canHandle: () => true,
    };
    known.register('debug', 'tell', { ...handler, execute: () => ({ ...done({ tenant: 'north' }), value: 7 }) });
    known.register('debug', 'wait', { ...handler, execute: () => new Promise(() => undefined) });
    known.register('debug', 'refuse', { ...handler, execute: () => ({ success: false }) });

    const told = await actions.execute(command('tell'));
    expect(told).toMatchObject({ success: true, value: 7, metadata: { source: 'action-service', version: '1.0.0' } });
    const late = await actions.execute(command('wait', { timeout: 5 }));
    expect(late).toMatchObject({ success: false, error: { code: 'execution_timeout', retryable: true } });
    expect(await actions.execute(command('refuse'))).toMatchObject({ success: false });
    const refused = { isValid: false, errors: [{ field: 'to', message: 'Where to?', code: 'x' }], warnings: [] };
    known.register('debug', 'check', { ...handler, validate: () => refused, execute: () => done() });
    expect(await actions.execute(command('check'))).toMatchObject({
      error: { message: 'Validation failed: Where to?' },
    });
    const codesOf = (given: unknown) => actions.validate(given).errors.map(({ code }) => code);
    const chain = {
      actions: [command('tell'), command('check'), { object: 'teapot', action: 'boil', data: sealed({}) }],
    };
    expect([command('tell'), 'tell', chain].map(codesOf)).toEqual([[], ['invalid'], ['x', 'action_invalid']]);
    known.unregister('debug', 'tell');
    expect(await actions.execute(command('tell'))).toMatchObject({ error: { code: 'validation_error' } });
    actions.dispose();
  });

  it('is listed by object', async () => {
    const handlers = new ActionHandlers();
    expect(handlers.getActionsByObject('system')).toEqual([
      { object: 'system', action: 'ping', description: 'Handler for system.ping' },
      { object: 'system', action: 'status', description: 'Handler for system.status' },
    ]);
    const status = await handlers.run({ object: 'system', action: 'status', data: sealed({}) });
    expect(status).toMatchObject({ data: { status: 'healthy', handlers: 2 } });
  });
});

it('finds the class of an object, the one that was registered before the one that would be built', async () => {
  const { services } = await openWallet();
  const table = commandsOf({ 'card.request': () => done({ by: 'table' }) }, services);
  const registry = new CommandRegistry(table);
  const run = async (object: string, action: string) =>
    registry.executeCommand({ command: { object, action, data: sealed({}) }, context: {} }, {} as never);
  expect(['pay', 'open'].map((verb) => registry.hasCommand('machine', verb))).toEqual([true, true]);
  expect(await run('card', 'request')).toMatchObject({ data: { by: 'table' } });
  expect(registry.getCommand('Card', 'ADD')).toBe(registry.getCommand('card', 'request'));
  await expect(run('Card', 'request')).rejects.toThrow('Command handler cannot handle Card.request');
  await expect(run('widget', 'open')).rejects.toMatchObject({ userMessage: 'Action widget.open is not supported' });

  registry.registerCommand(commandsOf({ 'card.request': () => done({ by: 'hand' }) }, services).card());
  expect(await run('card', 'request')).toMatchObject({ data: { by: 'hand' } });
  registry.unregisterCommand('card', '*');
  expect(await run('card', 'request')).toMatchObject({ data: { by: 'table' } });
});

it('lists what the classes say of their verbs', async () => {
  const { services } = await openWallet();
  const table = commandsOf({}, services);
  const [card, machine] = [table.card(), table.machine()];
  const fields = [{ name: 'id', type: 'text', label: 'ID' }] as const;
  const verbs = ['request', 'add'].map((action) => ({ action, description: action, fields, validation: {} }));
  card.getSupportedActions = async () => verbs;
  const build = jest.fn(() => card);
  const registry = new CommandRegistry({ card: build, machine: () => machine });
  for (const _time of [1, 2]) {
    expect(await registry.getAllCommands()).toEqual([
      { object: 'card', action: 'request', description: 'request', fields },
      { object: 'card', action: 'add', description: 'add', fields },
      { object: 'machine', action: '*', description: 'Handler for machine.*', fields: [] },
    ]);
  }
  expect(build).toHaveBeenCalledTimes(1);
});
