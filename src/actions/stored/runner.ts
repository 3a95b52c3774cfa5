/**
 * Carries out what waits among the stored actions: operations that the server left, and runs of this
 * phone that failed and may succeed now.
 *
 * One go at a time, since many occasions ask for one, the replies to these very operations among
 * them. A row leaves as soon as its work is done, so that nothing finds it a second time.
 */
import { type ActionError, createActionError } from '@/core/errors/actionErrors';
import { messageOr } from '@/core/errors/caught';
import { ACTION } from '@/core/errors/codes';
import { logger } from '@/core/log/logger';
import { isObject, type PlainObject } from '@/core/util/objects';
import type { Action } from '@/data/records/action';
import { executeDeferredAction } from '@/remote/deferred/handlers';
import { isVerdictOnEarlier } from '@/remote/verdict';
import type { CommandResult } from '../types';
import type { ActionRepositoryService } from './actionRepository';

const log = logger('StoredActions');

type Repository = Pick<
  ActionRepositoryService,
  'findStoredOperations' | 'findStoredRuns' | 'markActionFailed' | 'batchDelete'
>;
type Retry = (command: PlainObject) => Promise<CommandResult>;
type Work = (data: PlainObject) => Promise<ActionError | undefined>;

/** Asked again and again, the server might grant it one day, when the person has long wanted something else. */
const isRefused = ({ originalError }: ActionError): boolean => isVerdictOnEarlier(originalError);

async function runOperation({ object, action, data }: PlainObject): Promise<undefined> {
  await executeDeferredAction(String(object), String(action), isObject(data) ? data : {});
}

export class StoredActionRunner {
  private going: Promise<number> | null = null;

  constructor(
    private readonly repository: Repository,
    private readonly retry: Retry,
    private readonly isOver: () => boolean,
  ) {}

  /** Answers how much is settled. Whoever asks during a go gets its answer. */
  run(): Promise<number> {
    this.going ??= this.runAll().finally(() => {
      this.going = null;
    });
    return this.going;
  }

  private async runAll(): Promise<number> {
    const operations = await this.work(await this.repository.findStoredOperations(), runOperation);
    const runs = await this.work(await this.repository.findStoredRuns(), this.runAgain);
    return operations + runs;
  }

  private readonly runAgain: Work = async ({ data }) => {
    const command = isObject(data) && isObject(data.originalCommand) ? data.originalCommand : {};
    const { success, error = createActionError(ACTION.ACTION_FAILED) } = await this.retry(command);
    if (success) return undefined;
    if (!isRefused(error)) return error;
    log.warn('The server has refused what was kept', { code: error.code });
    return undefined;
  };

  private async work(actions: readonly Action[], work: Work): Promise<number> {
    // A record that another synchronisation removes meanwhile can't be read any more.
    const rows = actions.map(({ id, data }) => ({ id, data: isObject(data) ? data : {} }));
    let done = 0;
    for (const { id, data } of rows) {
      if (this.isOver()) break;
      const error = await work(data).catch((cause: unknown) =>
        createActionError(ACTION.ACTION_FAILED, messageOr(cause), undefined, cause),
      );
      if (this.isOver()) break;
      if (error) await this.keep(id, error);
      else {
        await this.repository.batchDelete([id]);
        done += 1;
      }
    }
    return done;
  }

  private async keep(id: string, error: ActionError): Promise<void> {
    log.error('deferred.action.failed', { id, code: error.code }, error.originalError);
    try {
      await this.repository.markActionFailed(id, error);
    } catch (cause) {
      log.info('The server took the action back while it ran', { id }, cause);
    }
  }
}
