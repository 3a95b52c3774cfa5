/**
 * What the classes have in common that carry out actions, one class for each object.
 *
 * A class names its object and gives a handler for each of its verbs. Expected failures are answers;
 * a handler may also throw, best a `CommandError`. One instance serves all runs of a sign-in, also
 * several at a time, so it keeps nothing of a run.
 */
import { ACTION } from '@/core/errors/codes';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import type { PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { detachCard, detachCardMaster } from '../detach';
import type { ActionCommand, ActionRunner, CommandResult } from '../types';
import { tell } from '../uiActions';
import type { ActionObject } from '../vocabulary';
import { findNeededMasterIds } from './neededCards';
import { failed } from './results';
import type { CommandServices, ServicesOf } from './services';

const EMITTER = 'BaseActionCommand';

const log = logger(EMITTER);

/** Copies of what the command's context names, as far as it was found. */
export interface CommandContext {
  card?: Card;
  cardMaster?: CardMaster;
  tenantCode?: string;
}

export interface CommandRun {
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

  async execute(command: ActionCommand, actions: ActionRunner): Promise<CommandResult> {
    const context = await this.findContext(command);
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

  /** What an action asks of the app was written elsewhere: whoever carries it out takes of it what it knows. */
  protected publish(event: string, request: PlainObject): void {
    this.services.eventEmitter.emit(event, request, EMITTER);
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

  private async findContext({ context = {} }: ActionCommand): Promise<CommandContext> {
    const { cardRepository, cardMasterService } = this.services;
    const { cardId, cardMasterId } = context;
    const card = await lookUp(cardId, () => cardRepository.findById(cardId ?? ''));
    const cardMaster = detachCardMaster(
      await lookUp(cardMasterId, () => cardMasterService.findById(cardMasterId ?? '')),
    );
    const tenantCode = context.tenantCode ?? cardMaster?.tenant?.code;
    return {
      ...(card && { card: detachCard(card) }),
      ...(cardMaster && { cardMaster }),
      ...(tenantCode && { tenantCode }),
    };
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

/** A command runs without what can't be read. */
async function lookUp<T>(id: string | undefined, find: () => Promise<T | null | undefined>) {
  if (!id) return undefined;
  try {
    return await find();
  } catch (cause) {
    log.warn('context.resolution.failed', { id }, cause);
    return undefined;
  }
}

const askForCheckIn = (): CommandResult => ({
  ...failed(ACTION.ACTION_CONTEXT_REQUIRED, 'Check-in required. Please scan a QR code to check in first.'),
  uiActions: [tell(translate('actions.checkInFirst.title'), translate('actions.checkInFirst.message'), 'high')],
});
