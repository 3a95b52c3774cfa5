import type { CommandResult } from '../types';
import { BaseActionCommand, type CommandRun } from './baseCommand';
import { asWritten } from './data';
import type { CommandServices } from './services';

interface OpenRun {
  readonly answer: Promise<CommandResult>;
  closed?: Promise<unknown>;
}

/** A key that a page makes anew for each tap doesn't make two wishes of them. */
function wishOf({ command, context }: Pick<CommandRun, 'command' | 'context'>): string {
  const { idempotencyKey: _, ...data } = asWritten(command.data);
  return JSON.stringify([command.action, data, context.card?.id, command.context?.asker]);
}

/**
 * For commands that open sheets about money. A second tap on a page's button asks for the same, not for more: until
 * the sheet has closed there is no other, and everybody gets the first one's answer.
 */
export abstract class SheetActionCommand<
  Services extends CommandServices = CommandServices,
> extends BaseActionCommand<Services> {
  private readonly open = new Map<string, OpenRun>();

  override execute(...given: Parameters<BaseActionCommand['execute']>): Promise<CommandResult> {
    const [command, context] = given;
    const wish = wishOf({ command, context });
    const known = this.open.get(wish);
    if (known) return known.answer;
    // Not at once: a verb that waits for nothing would open its sheet before it is noted here.
    const run: OpenRun = { answer: Promise.resolve().then(() => super.execute(...given)) };
    this.open.set(wish, run);
    const forget = () => void this.open.delete(wish);
    run.answer.then(() => run.closed).then(forget, forget);
    return run.answer;
  }

  /** For verbs that answer while their sheet is still open. */
  protected isOpenUntil(closed: Promise<unknown>, run: CommandRun): void {
    const open = this.open.get(wishOf(run));
    if (open) open.closed = closed;
  }
}
