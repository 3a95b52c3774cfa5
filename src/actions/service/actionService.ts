/**
 * Carries out everything that happens in the app: taps on widgets, scanned codes, links, pushes, pages,
 * answers to dialogs. Each is a command, alone or in a chain, and all go the same way.
 *
 * The service ends with the sign-in. What is still under way then starts nothing more: by the time it
 * gets there, the next person may have signed in.
 */
import { createActionError, throwActionError } from '@/core/errors/actionErrors';
import { ACTION } from '@/core/errors/codes';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { isObject, type PlainObject } from '@/core/util/objects';
import type { Action } from '@/data/records/action';
import { hideDeferral } from '../command/cardsForPages';
import type { CommandServices, ServicesOf } from '../command/services';
import { verdictOf } from '../command/tables/checks';
import type { Verdict } from '../command/tables/verbTable';
import type { ActionRepositoryService } from '../stored/actionRepository';
import { StoredActionRunner } from '../stored/runner';
import type { ActionCommand, ActionResult, ActionRunner, ChainOptions, CommandResult, KnownContext } from '../types';
import { showUIActions, withUIActions } from '../uiActions';
import type { ActionHandlers } from './actionHandlers';
import { CardHandOff } from './cardHandOff';
import { type Continuation, runChain } from './chain';
import type { CommandEntry, CommandRegistry, CommandTable } from './commandRegistry';
import { type ContextRequest, type ContextResolution, resolveActionContext } from './contextResolution';
import { Execution } from './execution';
import { normalizeActionCommand } from './normalization';
import type { PendingAction } from './pendingActions';
import { fetchDefinition, fetchIntent, type RemoteAction, sendIntent } from './remoteActions';

const EMITTER = 'ActionService';

const log = logger(EMITTER);

interface ActionServiceParts {
  eventEmitter: EventBus;
  actionRepository: ActionRepositoryService;
  commands: CommandTable;
  servicesOf: ServicesOf<CommandServices>;
}

function requireCommand(input: object): ActionCommand {
  const command = normalizeActionCommand(input);
  if (command) return command;
  return throwActionError(ACTION.ACTION_INVALID, 'Normalization failed: Invalid action command structure');
}

export class ActionService implements ActionRunner {
  private readonly handOff: CardHandOff;
  private readonly execution: Execution;
  private readonly stored: StoredActionRunner;
  private readonly stopListening: () => void;
  private isOver = false;

  constructor(private readonly parts: ActionServiceParts) {
    const { eventEmitter, actionRepository, commands, servicesOf } = parts;
    const isOver = (): boolean => this.isOver;
    this.handOff = new CardHandOff(eventEmitter, servicesOf);
    this.execution = new Execution({
      eventEmitter,
      commands,
      servicesOf,
      isOver,
      hold: (masterId, action) => this.addPendingAction(masterId, action),
      defer: this.defer,
    });
    const retry = async (command: PlainObject) => this.execution.runStored(requireCommand(command));
    this.stored = new StoredActionRunner(actionRepository, retry, isOver);
    // A sign-out uploads first, and the replies may bring the very cards that actions wait for.
    this.stopListening = eventEmitter.on(Events.AUTH_USER_LOGOUT, () => this.dispose(), EMITTER);
  }

  dispose(): void {
    this.isOver = true;
    this.stopListening();
    this.handOff.dispose();
    this.execution.handlers.clear();
  }

  // --- running

  /** Fails only for what is no command at all; every other failure is an answer. */
  async execute(given: object, context?: KnownContext): Promise<ActionResult> {
    const command = requireCommand(given);
    const result = await this.execution.run(command, { ...context }, this.show);
    return this.answer(await hideDeferral(result, command.context?.asker, this.parts.servicesOf()));
  }

  async executeMultiple(
    steps: readonly unknown[],
    { stopOnError = true, context }: ChainOptions = {},
  ): Promise<ActionResult> {
    const { runStep: run } = this.execution;
    return this.answer(await runChain({ steps, stopOnError, scope: { ...context }, run, goOn: this.show }));
  }

  /** For whoever has no use for the answer: what the action wants the person to see is shown. */
  async start(command: object, context?: KnownContext): Promise<void> {
    showUIActions((await this.execute(command, context)).uiActions, this.parts.eventEmitter, EMITTER);
  }

  resolveContext(request: ContextRequest): Promise<ContextResolution> {
    return resolveActionContext(request, this.parts.servicesOf());
  }

  /** Whether somebody would carry it out, and each step of a chain. */
  validate(input: unknown): Verdict {
    const command = isObject(input) ? normalizeActionCommand(input) : null;
    if (!command) {
      return verdictOf([{ field: 'command', message: 'Invalid command structure', code: ACTION.ACTION_INVALID }]);
    }
    if (!command.actions) return this.execution.validate(command);
    return verdictOf(command.actions.flatMap((step) => this.validate(step).errors));
  }

  /** The command classes, for whoever wants to know what one says of its verbs and of a command. */
  get commandRegistry(): CommandRegistry {
    return this.execution.registry;
  }

  getAllCommands(): Promise<readonly CommandEntry[]> {
    return this.commandRegistry.getAllCommands();
  }

  /** Takes what is to be carried out without a command class. */
  getActionRegistry(): ActionHandlers {
    return this.execution.handlers;
  }

  exists(object: string, action: string): boolean {
    return this.getActionRegistry().exists(object, action);
  }

  // --- what waits

  /** Keeps an action until the person has a card of the program. */
  addPendingAction(masterId: string, action: PendingAction): void {
    this.handOff.hold(masterId, action);
  }

  /** Answers how many of the stored actions were done. */
  processDeferredActions(): Promise<number> {
    return this.stored.run();
  }

  cleanupActions(): Promise<void> {
    return this.parts.actionRepository.purge();
  }

  // --- what the server keeps behind an id

  /** An action that is kept on the phone, perhaps past its time. */
  findById(id: string): Promise<Action | null> {
    return this.parts.actionRepository.findById(id);
  }

  /** What the server tells the person about any of their cards. */
  findNotify(personId: string): Promise<Action[]> {
    return this.parts.actionRepository.findNotify(personId);
  }

  countNotify(personId: string): Promise<number> {
    return this.parts.actionRepository.countNotify(personId);
  }

  fetchIntent(id: string, data?: PlainObject, cardId?: string): Promise<RemoteAction> {
    return fetchIntent(this.parts.actionRepository, id, data, cardId);
  }

  readonly fetchDefinition = fetchDefinition;
  readonly sendIntent = sendIntent;

  /** Callers show what comes of it. After the sign-out that would be somebody else's screen. */
  private answer(result: CommandResult): ActionResult {
    if (!this.isOver) return withUIActions(result);
    return { success: false, error: createActionError(ACTION.ACTION_CANCELLED), uiActions: [] };
  }

  private readonly show: Continuation = async (result) =>
    showUIActions(this.answer(result).uiActions, this.parts.eventEmitter, EMITTER);

  private readonly defer = async (command: ActionCommand): Promise<boolean> => {
    const { object, action, context } = command;
    try {
      const { id: actionId } = await this.parts.actionRepository.createDeferredAction({
        data: { data: { originalCommand: command, deferredAt: new Date(), retryCount: 0 } },
        personId: context?.personId,
        cardId: context?.cardId,
      });
      const reason = 'Execution failed, deferred for retry';
      this.parts.eventEmitter.emit(Events.ACTION_DEFERRED, { actionId, object, action, reason }, EMITTER);
      return true;
    } catch (cause) {
      log.error('action.deferral.failed', { object, action }, cause);
      return false;
    }
  };
}

declare module '@/core/services' {
  interface PartyServices {
    actionService: ActionService;
  }
}
