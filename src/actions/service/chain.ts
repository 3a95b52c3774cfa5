/**
 * Several actions in a row. Each finds in the scope what its caller knew, the ids of the records that the steps
 * before it were about, and their answers. A chain whose last step has no answer gives those of all its steps.
 *
 * A step that has to wait for a card ends the chain for now. Once the step has run after all, the
 * rest goes on from there, for that card.
 */
import { logger } from '@/core/log/logger';
import { getText, isObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import { askedBy } from '../asker';
import { isDeferred } from '../command/results';
import type { CommandResult } from '../types';
import type { Scope } from './placement';
import { beginRun } from './runMetadata';

/** Takes over when an action has run that had to wait, with its result and the card that it waited for. */
export type Continuation = (result: CommandResult, card: Card) => Promise<void>;

/** The step adds the records that it was about. */
export type RunStep = (step: unknown, scope: Scope, goOn: Continuation) => Promise<CommandResult>;

export interface Chain {
  readonly steps: readonly unknown[];
  readonly stopOnError: boolean;
  readonly scope: Scope;
  readonly run: RunStep;
  /** What comes after the chain, in case it has to wait. */
  readonly goOn: Continuation;
}

const log = logger('ActionService');

/** Commands that speak with a server may answer its JSON as it came. */
function answerOf(result: CommandResult): unknown {
  const answer = 'value' in result ? result.value : result.data;
  if (typeof answer !== 'string' || !answer.startsWith('{')) return answer;
  try {
    return JSON.parse(answer);
  } catch (cause) {
    log.warn('Failed to parse action result as JSON', {}, cause);
    return answer;
  }
}

export async function runChain(chain: Chain): Promise<CommandResult> {
  const run = beginRun();
  return run.describe(await goThrough(chain, 0), 'action-service-multiple');
}

async function goThrough(chain: Chain, first: number, before?: CommandResult): Promise<CommandResult> {
  const { steps, stopOnError, scope, run, goOn } = chain;
  let last: CommandResult = before ?? { success: true, data: {} };

  /** Keeps the step's answer. The result of the whole chain, when it ends here. */
  const settle = (index: number, result: CommandResult): CommandResult | null => {
    const step = steps[index];
    const slot = getText(step, 'key') || getText(step, 'data.key') || String(index);
    const { answers = {} } = scope;
    if (Object.hasOwn(answers, slot)) log.warn('executeMultiple: chain slot overwritten', { slot, step: index });
    const { success, error, uiActions, isQueued } = result;
    const answer = answerOf(result);
    scope.answers = { ...answers, [slot]: answer };
    last = { success: true, data: answer ?? scope.answers, uiActions };
    return success || !stopOnError ? null : { success, error, data: scope.answers, uiActions, isQueued };
  };

  for (let index = first; index < steps.length; index += 1) {
    let isHeld = false;
    const resume: Continuation = async (result, card) => {
      // A step that did not wait for this has let the chain go on long ago.
      if (!isHeld) return;
      scope.card = { id: card.id };
      const rest = steps.map((step) => (isObject(step) ? askedBy({ isKept: true }, step) : step));
      const end = settle(index, result) ?? (await goThrough({ ...chain, steps: rest }, index + 1, last));
      if (!isDeferred(end)) await goOn(end, card);
    };
    const result = await run(steps[index], scope, resume);
    if (isDeferred(result)) {
      isHeld = true;
      return result;
    }
    const end = settle(index, result);
    if (end) return end;
  }
  return last;
}
