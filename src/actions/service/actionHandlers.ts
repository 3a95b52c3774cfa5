/**
 * What is carried out without a command class. Whoever can run an action can run these, so they only tell something.
 */
import { createActionError, DEFAULT_ACTION_TIMEOUT, throwActionError } from '@/core/errors/actionErrors';
import { ACTION } from '@/core/errors/codes';
import type { PlainObject } from '@/core/util/objects';
import { isDoneWithin } from '@/core/util/timing';
import { clock } from '@/platform/clock';
import { done } from '../command/results';
import type { Verdict } from '../command/tables/verbTable';
import type { ActionCommand, CommandResult } from '../types';

export interface ActionHandler {
  validate(command: ActionCommand): Verdict;
  execute(command: ActionCommand): Promise<CommandResult> | CommandResult;
  canHandle(command: ActionCommand): boolean;
}

interface HandlerEntry {
  readonly object: string;
  readonly action: string;
  readonly description: string;
}

const keyOf = (object: string, action: string): string => `${object}.${action}`;

const answering = (answer: () => CommandResult): ActionHandler => ({
  validate: () => ({ isValid: true, errors: [], warnings: [] }),
  execute: answer,
  canHandle: () => true,
});

export class ActionHandlers {
  private readonly startedAt = clock.monotonic();
  private readonly handlers = new Map<string, ActionHandler>([
    ['system.ping', answering(() => done({ pong: true }))],
    ['system.status', answering(() => done(this.status))],
  ]);

  register(object: string, action: string, handler: ActionHandler): void {
    this.handlers.set(keyOf(object, action), handler);
  }

  unregister(object: string, action: string): void {
    this.handlers.delete(keyOf(object, action));
  }

  exists(object: string, action: string): boolean {
    return this.handlers.has(keyOf(object, action));
  }

  getHandler(object: string, action: string): ActionHandler | null {
    return this.handlers.get(keyOf(object, action)) ?? null;
  }

  getAllActions(): HandlerEntry[] {
    return [...this.handlers.keys()].map((key) => {
      const dot = key.indexOf('.');
      return { object: key.slice(0, dot), action: key.slice(dot + 1), description: `Handler for ${key}` };
    });
  }

  getActionsByObject(object: string): HandlerEntry[] {
    return this.getAllActions().filter((entry) => entry.object === object);
  }

  /** One that takes too long is not stopped, but nobody waits for it any more. */
  async run(command: ActionCommand): Promise<CommandResult> {
    const { object, action, options } = command;
    const handler = this.getHandler(object, action);
    if (!handler) return { success: false, error: createActionError(ACTION.ACTION_INVALID_ACTION) };
    const limit = options?.timeout ?? DEFAULT_ACTION_TIMEOUT;
    const work = Promise.resolve(handler.execute(command));
    if (await isDoneWithin(limit, work)) return work;
    return throwActionError(ACTION.ACTION_EXECUTION_TIMEOUT, `Action execution timed out after ${limit}ms`);
  }

  clear(): void {
    this.handlers.clear();
  }

  private get status(): PlainObject {
    const uptime = Math.round(clock.monotonic() - this.startedAt);
    return { status: 'healthy', handlers: this.handlers.size, uptime };
  }
}
