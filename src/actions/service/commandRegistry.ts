import { logger } from '@/core/log/logger';
import type { BaseActionCommand } from '../command/baseCommand';
import type { ActionRunner, CommandResult } from '../types';
import type { ActionObject } from '../vocabulary';
import type { PlacedCommand } from './placement';

const log = logger('CommandRegistry');

/** One command class for each object there is. */
export type CommandTable = Readonly<Record<ActionObject, () => BaseActionCommand>>;

/** Builds a command class when an action of its object first runs, and keeps it. */
export class CommandRegistry {
  private readonly commands = new Map<string, BaseActionCommand>();

  constructor(private readonly table: CommandTable) {}

  has(object: string): object is ActionObject {
    return Object.hasOwn(this.table, object);
  }

  async execute(
    object: ActionObject,
    { command, context }: PlacedCommand,
    actions: ActionRunner,
  ): Promise<CommandResult> {
    const instance = this.commands.get(object) ?? this.table[object]();
    this.commands.set(object, instance);
    try {
      return await instance.execute(command, context, actions);
    } catch (cause) {
      log.error('command.execution.failed', { object, action: command.action }, cause);
      throw cause;
    }
  }
}
