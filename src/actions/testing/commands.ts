import { BaseActionCommand, type CommandHandlers } from '../command/baseCommand';
import type { CommandServices } from '../command/services';
import { type CommandHandler, type Verb, verb } from '../command/verb';
import type { CommandTable } from '../service/commandRegistry';
import { ACTION_VERBS, type ActionObject } from '../vocabulary';

class TestCommand extends BaseActionCommand {
  constructor(
    readonly object: ActionObject,
    readonly handlers: CommandHandlers,
    services: CommandServices,
  ) {
    super(() => services);
  }
}

/** A class for every object, with the given handlers by object and verb ("offer.redeem"). */
export function commandsOf(
  handlers: Readonly<Record<string, CommandHandler>>,
  services: CommandServices,
  make: (handle: CommandHandler) => Verb = verb,
): CommandTable {
  const objects = Object.keys(ACTION_VERBS) as ActionObject[];
  const handlersOf = (object: ActionObject): CommandHandlers =>
    Object.fromEntries(
      Object.entries(handlers)
        .filter(([name]) => name.startsWith(`${object}.`))
        .map(([name, handler]) => [name.slice(object.length + 1), make(handler)]),
    );
  const table = objects.map((object) => [object, () => new TestCommand(object, handlersOf(object), services)]);
  return Object.fromEntries(table) as CommandTable;
}
