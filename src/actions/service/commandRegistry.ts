import { logger } from '@/core/log/logger';
import { ANY_VERB, type BaseActionCommand } from '../command/baseCommand';
import { CommandError } from '../command/commandError';
import type { VerbDescriptor } from '../command/tables/verbTable';
import type { ActionRunner, CommandResult } from '../types';
import type { ActionObject } from '../vocabulary';
import type { PlacedCommand } from './placement';

const log = logger('CommandRegistry');

type Build = () => BaseActionCommand;
/** One command class for each object there is. */
export type CommandTable = Readonly<Record<ActionObject, Build>>;

const keyOf = (object: string, action: string): string => `${object}.${action}`.toLowerCase();

export interface CommandEntry extends Pick<VerbDescriptor, 'action' | 'description' | 'fields'> {
  readonly object: string;
}

/** Builds a command class when an action of its object first runs, and keeps it. */
export class CommandRegistry {
  private readonly registered = new Map<string, BaseActionCommand>();
  private readonly built = new Map<string, BaseActionCommand>();
  private readonly factories = new Map<string, Build>();

  constructor(table: Partial<CommandTable> = {}) {
    for (const [object, build] of Object.entries(table)) this.registerFactory(object, ANY_VERB, build);
  }

  /** Comes before what would be built for the object. */
  registerCommand(command: BaseActionCommand): void {
    this.registered.set(keyOf(command.object, ANY_VERB), command);
  }

  registerFactory(object: string, action: string, build: Build): void {
    this.factories.set(keyOf(object, action), build);
  }

  /** Takes back what `registerCommand` was given. */
  unregisterCommand(object: string, action: string): void {
    this.registered.delete(keyOf(object, action));
  }

  hasCommand(object: string, action: string): boolean {
    const keys = [keyOf(object, action), keyOf(object, ANY_VERB)];
    return [this.registered, this.built, this.factories].some((table) => keys.some((key) => table.has(key)));
  }

  getCommand(object: string, action: string): BaseActionCommand | null {
    const keys = [keyOf(object, action), keyOf(object, ANY_VERB)];
    for (const table of [this.registered, this.built]) {
      const known = keys.map((key) => table.get(key)).find(Boolean);
      if (known) return known;
    }
    return this.build(keys.find((key) => this.factories.has(key)));
  }

  /** All verbs with their fields, as the classes describe them. Those that nobody has needed yet are built. */
  async getAllCommands(): Promise<readonly CommandEntry[]> {
    const { registered, built, factories } = this;
    const keys = new Set([...registered.keys(), ...built.keys(), ...factories.keys()]);
    const entries = [...keys].map(async (key) => {
      const command = registered.get(key) ?? built.get(key) ?? this.build(key);
      if (!command) return [];
      const [object = '', action = ''] = key.split('.');
      const verbs = (await command.getSupportedActions()).filter((verb) => [ANY_VERB, verb.action].includes(action));
      const described = verbs.length > 0 ? verbs : [{ action, description: command.getDescription(), fields: [] }];
      return described.map((verb) => ({
        object,
        action: verb.action,
        description: verb.description,
        fields: verb.fields,
      }));
    });
    return (await Promise.all(entries)).flat();
  }

  async executeCommand({ command, context, filling }: PlacedCommand, actions: ActionRunner): Promise<CommandResult> {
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
    if (!instance.canHandle(command)) {
      throw new CommandError('COMMAND_MISMATCH', `Command handler cannot handle ${name}`);
    }
    try {
      return await instance.execute(command, context, actions, filling);
    } catch (cause) {
      log.error('command.execution.failed', { object, action }, cause);
      throw cause;
    }
  }

  private build(key: string | undefined): BaseActionCommand | null {
    const command = (key !== undefined && this.factories.get(key)?.()) || null;
    if (key !== undefined && command) this.built.set(key, command);
    return command;
  }
}
