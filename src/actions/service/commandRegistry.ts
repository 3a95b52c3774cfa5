import { logger } from '@/core/log/logger';
import type { BaseActionCommand } from '../command/baseCommand';
import { CommandError } from '../command/commandError';
import type { ActionRunner, CommandResult } from '../types';
import { ActionObject, MachineAction } from '../vocabulary';
import type { PlacedCommand } from './placement';

const log = logger('CommandRegistry');

type Build = () => BaseActionCommand;
/** One command class for each object there is. */
export type CommandTable = Readonly<Record<ActionObject, Build>>;

/** Stands for every verb of an object. */
const ANY = '*';
const verbOf = (object: string): string => (object === ActionObject.MACHINE ? MachineAction.PAY : ANY);
const keyOf = (object: string, action: string): string => `${object}.${action}`.toLowerCase();

/** Builds a command class when an action of its object first runs, and keeps it. */
export class CommandRegistry {
  private readonly registered = new Map<string, BaseActionCommand>();
  private readonly built = new Map<string, BaseActionCommand>();
  private readonly factories = new Map<string, Build>();

  constructor(table: Partial<CommandTable> = {}) {
    for (const [object, build] of Object.entries(table)) this.registerFactory(object, verbOf(object), build);
  }

  /** Comes before what would be built for the object. */
  registerCommand(command: BaseActionCommand): void {
    this.registered.set(keyOf(command.object, verbOf(command.object)), command);
  }

  registerFactory(object: string, action: string, build: Build): void {
    this.factories.set(keyOf(object, action), build);
  }

  /** Takes back what `registerCommand` was given. */
  unregisterCommand(object: string, action: string): void {
    this.registered.delete(keyOf(object, action));
  }

  hasCommand(object: string, action: string): boolean {
    const keys = [keyOf(object, action), keyOf(object, ANY)];
    return [this.registered, this.built, this.factories].some((table) => keys.some((key) => table.has(key)));
  }

  getCommand(object: string, action: string): BaseActionCommand | null {
    const keys = [keyOf(object, action), keyOf(object, ANY)];
    for (const table of [this.registered, this.built]) {
      const known = keys.map((key) => table.get(key)).find(Boolean);
      if (known) return known;
    }
    const key = keys.find((candidate) => this.factories.has(candidate));
    const command = key === undefined ? undefined : this.factories.get(key)?.();
    if (key === undefined || !command) return null;
    this.built.set(key, command);
    return command;
  }

  async executeCommand({ command, context }: PlacedCommand, actions: ActionRunner): Promise<CommandResult> {
    const { object, action } = command;
    const name = `${object}.${action}`;
    const instance = this.getCommand(object, action);
    if (!instance) {
      throw new CommandError('COMMAND_NOT_FOUND', `No handler found for ${name}`, {
        severity: 'low',
        category: 'validation',
        recoveryStrategy: 'user_intervention',
        userMessage: `Action ${name} is not supported`,
      });
    }
    // Found whatever its letters, but rules are written for the object as it is spelled.
    if (instance.object !== object) {
      throw new CommandError('COMMAND_MISMATCH', `Command handler cannot handle ${name}`);
    }
    try {
      return await instance.execute(command, context, actions);
    } catch (cause) {
      log.error('command.execution.failed', { object, action }, cause);
      throw cause;
    }
  }
}
