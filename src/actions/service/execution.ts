/**
 * The way of a command: it is placed on the card, place and person that it is about, waits for a card
 * that is missing, and is run by the class of its object.
 *
 * A command that waits has answered already. What was to follow it, the rest of its chain or what the
 * person is to see of it, therefore goes along as a continuation.
 */
import { type ActionError, isRetryableError, throwActionError } from '@/core/errors/actionErrors';
import { AppError, Source } from '@/core/errors/appError';
import { messageOr } from '@/core/errors/caught';
import { ACTION } from '@/core/errors/codes';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { isObject, type PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import { type Asker, askedBy, placedBy, within } from '../asker';
import { answerForPage } from '../command/cardsForPages';
import { explainRefusal } from '../command/requiredCard';
import { failed, isDeferred } from '../command/results';
import type { CommandServices, ServicesOf } from '../command/services';
import { verdictOf } from '../command/tables/checks';
import type { Verdict } from '../command/tables/verbTable';
import type { ActionCommand, ActionContext, ActionMetadata, ActionRunner, CommandResult, KnownContext } from '../types';
import { withUIActions } from '../uiActions';
import { ActionHandlers } from './actionHandlers';
import { type PreflightOutcome, prepCardRequired } from './cardPreflight';
import { type Continuation, type RunStep, runChain } from './chain';
import { CommandRegistry, type CommandTable } from './commandRegistry';
import { toActionError } from './failures';
import { buildLatchEntryId } from './latchEntryId';
import { normalizeActionCommand } from './normalization';
import { PENDING_ACTION_TTL_MS, type PendingAction } from './pendingActions';
import { type PlacedCommand, placeCommand, type Scope } from './placement';
import { beginRun } from './runMetadata';

const EMITTER = 'ActionService';
/** How far commands may run others that run others. One that leads back to itself ends here. */
const DEEPEST = 16;

interface ExecutionParts {
  eventEmitter: EventBus;
  commands: CommandTable;
  servicesOf: ServicesOf<CommandServices>;
  /** The sign-in has ended, and with it the right to start anything. */
  isOver: () => boolean;
  /** Keeps an action until there is a card of the program. */
  hold: (masterId: string, action: PendingAction) => void;
  /** Keeps a run that may succeed another time. Answers whether that worked. */
  defer: (command: ActionCommand) => Promise<boolean>;
}

/** One command under way. */
interface Run {
  readonly given: ActionCommand;
  /** What was known before the command found its own card and place. */
  readonly known: KnownContext;
  readonly goOn: Continuation;
  /** How many commands it lies in. */
  readonly depth: number;
  /** Nobody has asked for it just now, so nobody is asked anything. */
  readonly isStored?: boolean;
}

export class Execution {
  readonly handlers = new ActionHandlers();
  readonly registry: CommandRegistry;

  constructor(private readonly parts: ExecutionParts) {
    this.registry = new CommandRegistry(parts.commands);
  }

  /** Whether somebody carries it out. What its class needs, `validate` of the class tells. */
  validate(command: ActionCommand): Verdict {
    const { object, action } = command;
    try {
      const handler = this.handlers.getHandler(object, action);
      if (handler) return handler.validate(command);
    } catch (cause) {
      const message = messageOr(cause, 'Validation error');
      return verdictOf([{ field: 'validation', message, code: ACTION.ACTION_VALIDATION_ERROR }]);
    }
    if (this.registry.hasCommand(object, action)) return verdictOf([]);
    const message = `No handler found for ${object}.${action}`;
    return verdictOf([{ field: 'action', message, code: ACTION.ACTION_INVALID_ACTION }]);
  }

  /** The scope is the caller's to give away: what the command finds is added to it. */
  async run(command: ActionCommand, scope: Scope, goOn: Continuation, depth = 0): Promise<CommandResult> {
    if (depth > DEEPEST) return failed(ACTION.ACTION_EXECUTION_FAILED, 'Actions lead back to themselves');
    const { actions, context } = command;
    if (!actions) return this.runOne({ given: command, known: { ...scope }, goOn, depth }, scope);
    // A chain's own place holds for its steps, too.
    const steps = actions.map((step) => (isObject(step) ? placedBy(context, step) : step));
    return runChain({ steps, stopOnError: true, scope: { ...scope }, run: this.stepsAt(depth + 1), goOn });
  }

  private readonly stepsAt =
    (depth: number): RunStep =>
    async (step, scope, goOn) => {
      const command = typeof step === 'object' && step !== null ? normalizeActionCommand(step) : null;
      if (command) return this.run(command, scope, goOn, depth);
      return failed(ACTION.ACTION_INVALID, 'Invalid action command structure');
    };

  readonly runStep = this.stepsAt(0);

  /** Tries a run again that was kept. It neither invites the person to a card nor is it kept once more. */
  runStored(command: ActionCommand): Promise<CommandResult> {
    return this.runOne({ given: kept(command), known: {}, goOn: async () => undefined, depth: 0, isStored: true }, {});
  }

  private async runOne(run: Run, scope: Scope): Promise<CommandResult> {
    const { given, isStored } = run;
    const { object, action } = given;
    const { correlationId, elapsed, describe } = beginRun();
    const about = { actionId: given.id ?? correlationId, object, action, correlationId };
    const report = (event: string, outcome: PlainObject): void =>
      this.publish(event, { ...about, duration: elapsed(), ...outcome });
    let placed: PlacedCommand = { command: given, context: {} };
    let source: ActionMetadata['source'] = 'action-service';
    let result: CommandResult;
    try {
      this.requireOpen();
      this.publish(Events.ACTION_STARTED, about);
      const { isValid, errors } = this.validate(given);
      if (!isValid) {
        const reasons = errors.map(({ message }) => message).join(', ');
        throwActionError(ACTION.ACTION_VALIDATION_ERROR, `Validation failed: ${reasons}`);
      }
      placed = await this.place(given, scope);
      const outcome = await this.prepareCard(placed.command, run);
      placed = await this.placeOnCard(placed, outcome, given, scope);
      this.requireOpen();
      const { command, context } = placed;
      const held = resultOf(outcome);
      const hasClass = !held && this.registry.hasCommand(object, action);
      if (outcome.kind === 'deferred') source = 'prep-card-required';
      if (hasClass) source = 'command-registry';
      const answer = hasClass
        ? await this.registry.executeCommand(placed, this.nested(run, command.context?.asker))
        : (held ?? (await this.handlers.run(command)));
      result = await answerForPage(answer, context.card, command.context?.asker, this.parts.servicesOf());
    } catch (cause) {
      result = { success: false, error: toActionError(cause) };
    }
    const { success, data, error } = result;
    const event = success ? Events.ACTION_COMPLETED : Events.ACTION_FAILED;
    report(event, { success, data, error, ...(isDeferred(result) && { deferred: true }) });
    // What a command has answered may have been queued by one that it ran.
    const mayQueue = given.options?.deferOnFailure && !isStored && !success && !result.isQueued;
    const isQueued = mayQueue && isRetryableError(error) && (await this.parts.defer(placed.command));
    return describe({ ...result, ...(isQueued && { isQueued }) }, source);
  }

  private place(command: ActionCommand, scope: Scope): Promise<PlacedCommand> {
    return placeCommand(command, scope, this.parts.servicesOf());
  }

  /** A card that had to be brought back or looked for was not there when the placeholders were filled. */
  private async placeOnCard(
    placed: PlacedCommand,
    outcome: PreflightOutcome,
    given: ActionCommand,
    scope: Scope,
  ): Promise<PlacedCommand> {
    if (outcome.kind !== 'ready') return placed;
    const { id: cardId, masterId: cardMasterId } = outcome.card;
    if (placed.context.card?.id === cardId) return placed;
    return this.place({ ...given, context: { ...given.context, cardId, cardMasterId } }, scope);
  }

  private prepareCard(command: ActionCommand, run: Run): Promise<PreflightOutcome> {
    const { given, known, goOn, isStored } = run;
    const replay = async (card: Card): Promise<void> => {
      const place = { cardId: card.id, cardMasterId: card.masterId };
      const again = { ...run, given: kept(given, place), known: { ...known, card } };
      const result = await this.runOne(again, { ...again.known });
      if (!isDeferred(result)) await goOn(result, card);
    };
    const hold = (masterId: string): void => {
      const expiresAt = Date.now() + PENDING_ACTION_TTL_MS;
      this.parts.hold(masterId, { id: buildLatchEntryId(command, known), expiresAt, replay });
    };
    return prepCardRequired(command, isStored ? null : hold, this.parts.servicesOf());
  }

  /** For commands that run others: should one of those have to wait, all that follows waits with it. */
  private nested({ goOn, depth }: Run, asker: Asker | undefined): ActionRunner {
    const run = this.stepsAt(depth + 1);
    const ours = (step: unknown): unknown => (isObject(step) ? askedBy(asker, step) : step);
    return {
      execute: async (command, context) => withUIActions(await run(ours(command), { ...context }, goOn)),
      executeMultiple: async (steps, { stopOnError = true, context } = {}) =>
        withUIActions(await runChain({ steps: steps.map(ours), stopOnError, scope: { ...context }, run, goOn })),
    };
  }

  private requireOpen(): void {
    if (this.parts.isOver()) throwActionError(ACTION.ACTION_CANCELLED);
  }

  private publish(event: string, data: PlainObject): void {
    if (!this.parts.isOver()) this.parts.eventEmitter.emit(event, data, EMITTER);
  }
}

/** What has waited runs for whoever asked for it, but not as if they asked now. */
const kept = (command: ActionCommand, place?: ActionContext): ActionCommand => {
  const { context } = command;
  return { ...command, context: { ...context, ...place, asker: within(context?.asker, { isKept: true }) } };
};

/** For a run that gets no further than to the card that it needs. */
function resultOf(outcome: PreflightOutcome): CommandResult | undefined {
  const refused = (code: string, details: PlainObject): { success: false; error: ActionError } => ({
    success: false,
    error: toActionError(new AppError({ code, message: code, source: Source.VALIDATION, details })),
  });
  switch (outcome.kind) {
    case 'deferred': {
      const { masterId } = outcome;
      return { success: true, data: { deferred: true, masterId, cardAdditionTriggered: true } };
    }
    case 'refused': {
      const { masterId, refusal } = outcome;
      return { ...refused(refusal.code, { ...refusal.details, masterId }), uiActions: explainRefusal(refusal) };
    }
    case 'unrouteable':
      return refused(ACTION.ACTION_CARD_REQUIRED, outcome.details);
    default:
      return undefined;
  }
}
