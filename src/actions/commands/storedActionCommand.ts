/** "action": runs actions that are stored on the phone, by their id. */
import { ACTION } from '@/core/errors/codes';
import type { Action } from '@/data/records/action';
import { BaseActionCommand } from '../command/baseCommand';
import { CommandError } from '../command/commandError';
import { recordIn, textIn } from '../command/data';
import { done, isDeferred } from '../command/results';
import type { CommandServices } from '../command/services';
import { type CommandHandler, verb } from '../command/verb';
import type { CommandResult } from '../types';
import { ActionAction, ActionObject, isValidObjectActionPair } from '../vocabulary';

interface Services extends CommandServices {
  actionRepository: { findById(id: string): Promise<Action | null> };
}

export class ActionActionCommand extends BaseActionCommand<Services> {
  readonly object = ActionObject.ACTION;
  protected override readonly verbTable = () => import('./storedActionVerbs');

  /** The chain of the stored action that the command came from. */
  private readonly runChain: CommandHandler = async (_data, { command, context, actions }) => {
    if (!command.id) return done();
    const { actions: steps } = await this.find(command.id);
    if (!steps?.length) return done();
    const result = await actions.executeMultiple(steps, { context });
    return result.success && !isDeferred(result) ? done() : result;
  };

  /** Another stored action, on the card of this one. */
  private readonly remote: CommandHandler = async (given, { context, actions }) => {
    const params = recordIn(given, 'params');
    if (!params) throw new CommandError(ACTION.ACTION_VALIDATION_ERROR, 'params required');
    const id = textIn(params, 'id');
    if (!id) throw new CommandError(ACTION.ACTION_VALIDATION_ERROR, 'params.id required');
    const { object, action, data } = await this.find(id);
    if (!isValidObjectActionPair(object, action)) {
      throw new CommandError(ACTION.ACTION_VALIDATION_ERROR, `Unknown action type: ${action}`);
    }
    return actions.execute({ object, action, data: data ?? {} }, context);
  };

  readonly handlers = {
    [ActionAction.EXECUTE]: verb(this.runChain),
    [ActionAction.REMOTE]: verb(this.remote),
  };

  protected override refuse(action: string): CommandResult {
    throw new CommandError(ACTION.ACTION_VALIDATION_ERROR, `Unsupported action type: ${action}`);
  }

  private async find(id: string): Promise<Action> {
    const stored = await this.services.actionRepository.findById(id);
    if (stored) return stored;
    throw new CommandError(ACTION.ACTION_NOT_FOUND, `Action ${id} not found`);
  }
}
