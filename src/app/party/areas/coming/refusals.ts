/**
 * What areas that are not built yet are made of: records can be read, lists that only their area can make are
 * empty, and what only it can do is refused, with a word to the person that it was no fault of theirs.
 */
import { BaseActionCommand, type CommandHandlers } from '@/actions/command/baseCommand';
import { failed } from '@/actions/command/results';
import type { CommandResult } from '@/actions/types';
import { tell } from '@/actions/uiActions';
import type { ActionObject } from '@/actions/vocabulary';
import { AppError, Source } from '@/core/errors/appError';
import { ACTION } from '@/core/errors/codes';
import type { EventBus } from '@/core/events/bus';
import { translate } from '@/core/i18n/translate';
import { getPartyServices } from '@/core/services';
import { DatabaseManager } from '@/data/database/manager';
import { type ModelOf, ModelRepository, type RepositoryRecord } from '@/data/repository/modelRepository';

export type Anything = readonly unknown[];

/** There is nothing to start or to tidy. */
export const nothing = async (..._given: Anything): Promise<void> => undefined;

export async function refuse(..._given: Anything): Promise<never> {
  throw new AppError({ code: ACTION.ACTION_INVALID_OBJECT, message: 'Not built yet', source: Source.DEVICE });
}

export class ComingRepository<T extends RepositoryRecord> extends ModelRepository<T> {
  constructor(model: ModelOf<T>, eventEmitter: EventBus) {
    super(DatabaseManager.getInstance(), model, `${model.className}RepositoryService`, eventEmitter);
  }

  protected getCreateEventType(): string {
    return `${this.schemaName.toLowerCase()}.created`;
  }
  protected getUpdateEventType(): string {
    return `${this.schemaName.toLowerCase()}.updated`;
  }
  protected getDeleteEventType(): string {
    return `${this.schemaName.toLowerCase()}.deleted`;
  }
}

export class ComingCommand extends BaseActionCommand {
  readonly handlers: CommandHandlers = {};

  constructor(readonly object: ActionObject) {
    super(getPartyServices);
  }

  protected override refuse(action: string): CommandResult {
    const result = failed(ACTION.ACTION_INVALID_ACTION, `Not built yet: ${this.object}.${action}`, { action });
    return { ...result, uiActions: [tell(translate('actions.notYet.title'), translate('actions.notYet.message'))] };
  }
}
