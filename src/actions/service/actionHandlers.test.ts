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
    const handler = { validate: () => ({ isValid: true, errors: [], warnings: [] }), canHandle: () => true };
    known.register('debug', 'tell', { ...handler, execute: () => ({ ...done({ tenant: 'north' }), value: 7 }) });
    known.register('debug', 'wait', { ...handler, execute: () => new Promise(() => undefined) });
    known.register('debug', 'refuse', { ...handler, execute: () => ({ success: false }) });

    const told = await actions.execute(command('tell'));
    expect(told).toMatchObject({ success: true, value: 7, metadata: { source: 'action-service', version: '1.0.0' } });
    const late = await actions.execute(command('wait', { timeout: 5 }));
    expect(late).toMatchObject({ success: false, error: { code: 'execution_timeout', retryable: true } });
    expect(await actions.execute(command('refuse'))).toMatchObject({ success: false });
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
    const status = await handlers.run({ object: 'system', action: 'status', data: {} });
    expect(status).toMatchObject({ data: { status: 'healthy', handlers: 2 } });
  });
});

it('finds the class of an object, the one that was registered before the one that would be built', async () => {
  const { services } = await openWallet();
  const table = commandsOf({ 'card.request': () => done({ by: 'table' }) }, services);
  const registry = new CommandRegistry(table);
  const run = async (object: string, action: string) =>
    registry.executeCommand({ command: { object, action, data: {} }, context: {} }, {} as never);
  expect(['pay', 'open'].map((verb) => registry.hasCommand('machine', verb))).toEqual([true, false]);
  expect(await run('card', 'request')).toMatchObject({ data: { by: 'table' } });
  expect(registry.getCommand('Card', 'ADD')).toBe(registry.getCommand('card', 'request'));
  await expect(run('Card', 'request')).rejects.toThrow('Command handler cannot handle Card.request');
  await expect(run('widget', 'open')).rejects.toMatchObject({ userMessage: 'Action widget.open is not supported' });

  registry.registerCommand(commandsOf({ 'card.request': () => done({ by: 'hand' }) }, services).card());
  expect(await run('card', 'request')).toMatchObject({ data: { by: 'hand' } });
  registry.unregisterCommand('card', '*');
  expect(await run('card', 'request')).toMatchObject({ data: { by: 'table' } });
});
