/** "sync": brings records up to date now, and answers when they are. */
import { messageOr } from '@/core/errors/caught';
import { getSyncEngine, getSyncOrchestrator, MODEL_SYNC_CONFIGS, type SyncModel } from '@/remote/sync/models/models';
import { BaseActionCommand } from '../../command/baseCommand';
import { textIn } from '../../command/data';
import { done, failed } from '../../command/results';
import { type CommandHandler, verb } from '../../command/verb';
import type { CommandResult } from '../../types';
import { ActionObject, SyncAction } from '../../vocabulary';

const TRAITS = { category: 'system', severity: 'medium', retryable: true } as const;

const isSyncModel = (name: string): name is SyncModel => Object.hasOwn(MODEL_SYNC_CONFIGS, name);

async function synchronize(name: string): Promise<CommandResult> {
  const action = SyncAction.MODEL;
  if (!isSyncModel(name)) return failed('UNKNOWN_MODEL', `Unknown sync model: ${name}`, { action, name }, TRAITS);
  const { success, itemCount, duration } = await getSyncEngine().sync(name);
  return { success, data: { action, name, synced: success, itemCount, duration } };
}

export class SyncActionCommand extends BaseActionCommand {
  readonly object = ActionObject.SYNC;
  protected override readonly verbTable = () => import('./syncVerbs');

  private readonly everything: CommandHandler = async () => {
    const phases = await getSyncOrchestrator().syncAll();
    const duration = Object.values(phases).reduce((sum, phase) => sum + phase.duration, 0);
    return done({ action: SyncAction.ALL, synced: true, duration, phases });
  };

  private readonly oneModel: CommandHandler = (data) => {
    const name = textIn(data, 'name');
    if (name) return synchronize(name);
    const message = 'sync.model requires a non-empty "name" parameter';
    return failed('INVALID_PARAMETER', message, { action: SyncAction.MODEL }, TRAITS);
  };

  readonly handlers = {
    [SyncAction.ALL]: verb(this.everything),
    [SyncAction.MODEL]: verb(this.oneModel),
    /** What older pages call the records of widgets. */
    [SyncAction.CACHE]: verb(() => synchronize('WidgetData')),
  };

  protected override fail(action: string, cause: unknown): CommandResult {
    return failed('SYNC_ERROR', `Sync action failed: ${messageOr(cause)}`, { action }, TRAITS);
  }
}
