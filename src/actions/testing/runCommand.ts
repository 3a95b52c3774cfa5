import type { PlainObject } from '@/core/util/objects';
import type { BaseActionCommand } from '../command/baseCommand';
import { sealed } from '../command/data';
import type { CommandServices } from '../command/services';
import { placeCommand } from '../service/placement';
import type { ActionContext, ActionRunner, CommandResult } from '../types';

/** Stands for the runs that a command starts itself. */
export const nestedActions = {
  execute: jest.fn<ReturnType<ActionRunner['execute']>, Parameters<ActionRunner['execute']>>(),
  executeMultiple: jest.fn<ReturnType<ActionRunner['executeMultiple']>, Parameters<ActionRunner['executeMultiple']>>(),
};

beforeEach(() => {
  const result = { success: true, data: 'nested', uiActions: [] };
  nestedActions.execute.mockReset().mockResolvedValue(result);
  nestedActions.executeMultiple.mockReset().mockResolvedValue(result);
});

/** Runs a command as the action service does, placed on its card and with its texts filled. */
export const runCommand = async (
  command: BaseActionCommand,
  action: string,
  data: PlainObject = {},
  context?: ActionContext & { id?: string },
): Promise<CommandResult> => {
  const { id, ...place } = context ?? {};
  const services: CommandServices = Reflect.get(command, 'services');
  const placed = await placeCommand(
    { object: command.object, action, data: sealed(data), id, context: place },
    {},
    services,
  );
  return command.execute(placed.command, placed.context, nestedActions, placed.filling);
};
