/**
 * What the classes have in common that carry out actions, one class for each object.
 *
 * A class names its object and lists its verbs: who may run each, and what does it. Expected failures are answers;
 * a handler may also throw, best a `CommandError`. One instance serves all runs of a sign-in, also
 * several at a time, so it keeps nothing of a run.
 */
import { ACTION } from '@/core/errors/codes';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import type { PlainObject } from '@/core/util/objects';
import { withoutPlaceholders } from '@/core/util/templates';
import { isOrvikID } from '@/data/records/cards/cardMaster';
import type { Spoken } from '@/shared/ui/primitives/Speaker';
import { type Asker, isAnybodys, isOutsider } from '../asker';
import {
  type ActionCommand,
  type ActionRunner,
  type CommandResult,
  type ResolvedActionContext,
  type UIAction,
  UIActionType,
} from '../types';
import { showUIActions, tell } from '../uiActions';
import type { ActionObject } from '../vocabulary';
import { validateSpotContext } from './commandContext';
import { brandNameOf, isWanted, type Question, speakerNameOf } from './consent';
import { type CommandData, flagIn, memberIn } from './data';
import { type Filling, LATER, NO_FILLING } from './filling';
import { findNeededMasterIds } from './neededCards';
import { OutOfReach, type Reach, reachFor } from './reach';
import { failed, keepKind } from './results';
import type { CommandServices, ServicesOf } from './services';
import { checkCommand, verdictOf } from './tables/checks';
import { type CheckedCommand, type Draft, dryCheck } from './tables/dryCheck';
import type { ValidationResult, VerbDescriptor, VerbTable } from './tables/verbTable';
import { type Grant, isAdmitted, refuseOutsider, runVerb, type Subject, type Verb } from './verb';

/** Stands for all verbs of an object. */
export const ANY_VERB = '*';

const EMITTER = 'BaseActionCommand';

/** Copies of the records that a command is about, as far as they were found. */
export type CommandContext = ResolvedActionContext;

export const OWN_WORDS: Spoken = {};

/** The requests that show words. */
type Speech =
  | typeof Events.UI_DIALOG_SHOW
  | typeof Events.UI_OPTIONS_DIALOG_SHOW
  | typeof Events.UI_MODAL_SHOW
  | typeof Events.UI_TOAST_SHOW
  | typeof Events.UI_LOADING_SHOW;

export interface CommandRun extends Spoken {
  /** With its texts filled. */
  command: ActionCommand;
  context: CommandContext;
  /**
   * For a command that runs others and waits for them. What it starts and leaves goes through the
   * action service: a chain that this command belongs to would take its late end for the command's.
   */
  actions: ActionRunner;
  /** For what shows only midway: whether whoever asked may do this, and to this. */
  admit(grant: Grant, subject?: Subject | null): Promise<boolean>;
  /** Asks the person, unless the product itself does it, and no link has led there. */
  agree(question: Question): Promise<boolean>;
  /** For what leaves the phone. */
  readonly reach: Reach;
  /** The data as people read them, on the phone or before they send them: there more is filled for codes and links. */
  readonly shown: CommandData;
  /** For commands in the data that run later: filled as the data are. */
  readonly fill: Filling['fill'];
}

type Asked = Pick<CommandRun, 'command' | 'context'>;

export type CommandHandlers = Readonly<Record<string, Verb>>;

export abstract class BaseActionCommand<Services extends CommandServices = CommandServices> {
  abstract readonly object: ActionObject;
  abstract readonly handlers: CommandHandlers;

  constructor(private readonly servicesOf: ServicesOf<Services>) {}

  protected get services(): Services {
    return this.servicesOf();
  }

  /** The command comes placed: nobody looks for its card again, and nobody fills its texts. */
  async execute(
    command: ActionCommand,
    context: CommandContext,
    actions: ActionRunner,
    filling: Filling = NO_FILLING,
  ): Promise<CommandResult> {
    const { fill, confide } = filling;
    const { action, data } = command;
    const isPresenceRequired = flagIn(data, 'contextRequired') ?? Boolean(memberIn(data, 'contextRequired'));
    if (isPresenceRequired && !(await this.isCheckedIn(data, context))) return this.askForCheckIn(context);
    const verb = Object.hasOwn(this.handlers, action) ? this.handlers[action] : undefined;
    if (!verb) return this.refuse(action);
    const admit: CommandRun['admit'] = (grant, subject) =>
      isAdmitted(grant, subject, command.context?.asker, this.services);
    const agree: CommandRun['agree'] = async (question) =>
      !(isOutsider(command.context?.asker) || command.context?.asker?.isLed) ||
      isWanted(question, (event, request) => this.ask(event, request, OWN_WORDS));
    try {
      const { asker } = command.context ?? {};
      const shown = confide(data);
      const reach = reachFor({ data, confided: shown, asker, cardMaster: context.cardMaster });
      const speaker = await this.findSpeaker({ command, context });
      const run = { command, context, actions, admit, agree, reach, shown, fill, speaker };
      return await runVerb(verb, data, run, {
        runAsLink: () => {
          const byLink = { ...command, context: { ...command.context, asker: { open: 'link' } as const } };
          return this.execute(byLink, context, actions, filling);
        },
        explain: (isForScanner) => this.explainRefusal(isForScanner, asker),
        show: ({ uiActions = [] }) => showUIActions(uiActions, this.services.eventEmitter, EMITTER),
      });
    } catch (cause) {
      if (cause instanceof OutOfReach) return this.refuseUnknownHost(command);
      return keepKind(this.fail(action, cause), cause);
    }
  }

  /**
   * What an action asks of the app was written elsewhere: whoever carries it out takes of it what it knows.
   * People may read it, so it holds no placeholder any more, but for the commands in it that run later.
   *
   * What shows words needs the run, too, which knows whose they are, or else `OWN_WORDS`.
   */
  protected publish(event: Speech, request: PlainObject, spoken: Spoken): void;
  protected publish<Event extends string>(event: Event extends Speech ? never : Event, request: PlainObject): void;
  protected publish(event: string, request: PlainObject, { speaker }: Spoken = OWN_WORDS): void {
    const whole = speaker ? { ...request, speaker } : request;
    this.services.eventEmitter.emit(event, withoutPlaceholders(whole, LATER), EMITTER);
  }

  /** Waits for the person. */
  protected ask(event: Speech, request: PlainObject, spoken: Spoken): Promise<PlainObject> {
    return new Promise((onResult) => this.publish(event, { ...request, onResult }, spoken));
  }

  private async findSpeaker(run: Asked): Promise<string | undefined> {
    const { asker } = run.command.context ?? {};
    if (isAnybodys(asker)) return translate(`actions.saidBy.${asker?.open ?? 'page'}`);
    return isOutsider(asker) ? this.nameAsker(run) : undefined;
  }

  /** The brand that speaks: a page may name any program in its data, and goes by its own name all the same. */
  protected async nameAsker({ command, context: { cardMaster } }: Asked): Promise<string> {
    const page = command.context?.asker?.page;
    if (page === undefined) return brandNameOf(cardMaster);
    const program = (await this.services.cardMasterService.findById(page)) ?? undefined;
    return isOrvikID(page) ? brandNameOf(program) : speakerNameOf(program);
  }

  /** A verb that the class has no handler for. */
  protected refuse(action: string): CommandResult {
    return failed('UNSUPPORTED_ACTION', `Unsupported ${this.object} action: ${action}`, { action });
  }

  /** For classes that have an answer of their own to what a handler throws. Who throws anew hands the cause on. */
  protected fail(_action: string, cause: unknown): CommandResult {
    throw cause;
  }

  private askForCheckIn({ card }: CommandContext): CommandResult {
    return {
      ...failed(ACTION.ACTION_CONTEXT_REQUIRED, 'Check-in required. Please scan a QR code to check in first.'),
      uiActions: [this.offerScanner('actions.checkInFirst', card?.id)],
    };
  }

  /** For what a link can't do, and the code could before which the person stands. */
  protected askToScan(action: string): CommandResult {
    return { ...refuseOutsider(action), uiActions: this.explainRefusal(true) };
  }

  /** Codes and links get no further than the card's brand and the product. */
  protected refuseUnknownHost({ action, context }: ActionCommand): CommandResult {
    const { asker } = context ?? {};
    return { ...refuseOutsider(action), ...(asker?.open && { uiActions: this.explainRefusal(false, asker) }) };
  }

  /** To those whom a code, a link or a notification has promised something. */
  private explainRefusal(isForScanner: boolean, { open }: Asker = {}): readonly UIAction[] {
    const isPressed = open === 'notification';
    if (isForScanner && !isPressed) return [this.offerScanner('actions.toBeScanned')];
    const title = translate(isPressed ? 'actions.notByNotifications' : 'actions.notByCodes.title');
    return [tell(title, translate('actions.notByCodes.message'), 'high')];
  }

  private offerScanner(why: 'actions.checkInFirst' | 'actions.toBeScanned', cardId?: string): UIAction {
    const openScanner = () => void this.services.eventEmitter.emit(Events.UI_SCANNER_OPEN, { cardId }, EMITTER);
    const buttons = [
      { text: translate('buttons.cancel'), style: 'cancel' },
      { text: translate('card.list.scan'), onPress: openScanner },
    ];
    const payload = { title: translate(`${why}.title`), message: translate(`${why}.message`), buttons };
    return { type: UIActionType.DIALOG, payload, priority: 'high' };
  }

  private async isCheckedIn(data: CommandData, { card }: CommandContext): Promise<boolean> {
    const masterIds = card ? [] : await findNeededMasterIds(data, this.services);
    return validateSpotContext(masterIds, card, this.services);
  }

  // --- what it says of itself

  /** Loads the file that describes its verbs. */
  protected readonly verbTable?: () => Promise<VerbTable>;

  getObjectAction(): { readonly object: ActionObject; readonly action: string } {
    return { object: this.object, action: ANY_VERB };
  }

  getDescription(): string {
    return `Handler for ${this.object}.${ANY_VERB}`;
  }

  canHandle({ object }: Pick<CheckedCommand, 'object'>): boolean {
    return object === this.object;
  }

  async getSupportedActions(): Promise<readonly VerbDescriptor[]> {
    return (await this.verbTable?.())?.verbs ?? [];
  }

  /** What speaks against the command. No run asks this: the handlers look at their data themselves. */
  async validateCommand(command: CheckedCommand, contextData: CommandContext): Promise<ValidationResult> {
    const table = await this.verbTable?.();
    return { ...verdictOf(table ? checkCommand(table, command, contextData) : []), context: {} };
  }

  /** Whether the command would do if it ran now. Nothing is run, and nothing changes. */
  validate(command: Draft): Promise<ValidationResult> {
    return dryCheck(command, this.services, (...given) => this.validateCommand(...given));
  }
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.UI_SCANNER_OPEN]: { cardId?: string };
  }
}
