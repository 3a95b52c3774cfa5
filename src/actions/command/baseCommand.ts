/**
 * What the classes have in common that carry out actions, one class for each object.
 *
 * A class names its object and gives a handler for each of its verbs. Expected failures are answers;
 * a handler may also throw, best a `CommandError`. One instance serves all runs of a sign-in, also
 * several at a time, so it keeps nothing of a run.
 */
import { ACTION } from '@/core/errors/codes';
import { translate } from '@/core/i18n/translate';
import type { PlainObject } from '@/core/util/objects';
import { withoutPlaceholders } from '@/core/util/templates';
import type { Card } from '@/data/records/cards/card';
import type { ActionCommand, ActionRunner, CommandResult, ResolvedActionContext } from '../types';
import { tell } from '../uiActions';
import type { ActionObject } from '../vocabulary';
import { findNeededMasterIds } from './neededCards';
import { mayTouch } from './reach';
import { failed } from './results';
import type { CommandServices, ServicesOf } from './services';

const EMITTER = 'BaseActionCommand';
/** Under these names lie commands that run later. */
const LATER = ['action', 'actions'];

/** Copies of the records that a command is about, as far as they were found. */
export type CommandContext = ResolvedActionContext;

export interface CommandRun {
  /** With its texts filled. */
  command: ActionCommand;
  context: CommandContext;
  /**
   * For a command that runs others and waits for them. What it starts and leaves goes through the
   * action service: a chain that this command belongs to would take its late end for the command's.
   */
  actions: ActionRunner;
}

export type CommandHandler = (data: PlainObject, run: CommandRun) => Promise<CommandResult> | CommandResult;
export type CommandHandlers = Readonly<Record<string, CommandHandler>>;

export abstract class BaseActionCommand<Services extends CommandServices = CommandServices> {
  abstract readonly object: ActionObject;
  abstract readonly handlers: CommandHandlers;

  constructor(private readonly servicesOf: ServicesOf<Services>) {}

  protected get services(): Services {
    return this.servicesOf();
  }

  /** The command comes placed: nobody looks for its card again, and nobody fills its texts. */
  async execute(command: ActionCommand, context: CommandContext, actions: ActionRunner): Promise<CommandResult> {
    const { action, data } = command;
    if (data.contextRequired && !(await this.isCheckedIn(data, context))) return askForCheckIn();
    const handler = Object.hasOwn(this.handlers, action) ? this.handlers[action] : undefined;
    if (!handler) return this.refuse(action);
    try {
      return await handler(data, { command, context, actions });
    } catch (cause) {
      return this.fail(action, cause);
    }
  }

  /**
   * What an action asks of the app was written elsewhere: whoever carries it out takes of it what it knows.
   * People may read it, so it holds no placeholder any more, but for the commands in it that run later.
   */
  protected publish(event: string, request: PlainObject): void {
    this.services.eventEmitter.emit(event, withoutPlaceholders(request, LATER), EMITTER);
  }

  /** Waits for the person. */
  protected ask(event: string, request: PlainObject): Promise<PlainObject> {
    return new Promise((onResult) => this.publish(event, { ...request, onResult }));
  }

  /** A verb that the class has no handler for. */
  protected refuse(action: string): CommandResult {
    return failed('UNSUPPORTED_ACTION', `Unsupported ${this.object} action: ${action}`, { action });
  }

  /** For classes that have an answer of their own to what a handler throws. */
  protected fail(_action: string, cause: unknown): CommandResult {
    throw cause;
  }

  /**
   * For whatever changes something on a card, or speaks for it, without asking the person: a brand's page
   * may do that on its own cards only.
   */
  protected async refuseStranger(card: Pick<Card, 'masterId'>, { command }: CommandRun): Promise<CommandResult | null> {
    if (await mayTouch(card, command.context, this.services)) return null;
    const { action } = command;
    return failed(ACTION.ACTION_NO_PERMISSION, "Pages cannot do this on other brands' cards", { action });
  }

  /** A shift is no check-in. */
  private async isCheckedIn(data: PlainObject, { card }: CommandContext): Promise<boolean> {
    const { cardRepository, spotSessionManager } = this.services;
    const masterIds = card ? [] : await findNeededMasterIds(data, this.services);
    const cards = card ? [card] : await cardRepository.findByMasterIds(masterIds);
    const sessions = await Promise.all(cards.map(({ id }) => spotSessionManager.getActiveSession(id)));
    return sessions.some(Boolean);
  }
}

const askForCheckIn = (): CommandResult => ({
  ...failed(ACTION.ACTION_CONTEXT_REQUIRED, 'Check-in required. Please scan a QR code to check in first.'),
  uiActions: [tell(translate('actions.checkInFirst.title'), translate('actions.checkInFirst.message'), 'high')],
});
