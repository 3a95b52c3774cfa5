import type { PlainObject } from '@/core/util/objects';
import type { BaseActionCommand } from '../command/baseCommand';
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

export const runCommand = (
  command: BaseActionCommand,
  action: string,
  data: PlainObject = {},
  context?: ActionContext & { id?: string },
): Promise<CommandResult> => {
  const { id, ...place } = context ?? {};
  return command.execute({ object: command.object, action, data, id, context: place }, nestedActions);
};
