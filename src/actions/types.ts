/** An action on its way: what is asked for, what it runs against, and what comes of it. */
import type { ActionError } from '@/core/errors/actionErrors';
import type { PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Person } from '@/data/records/person/person';
import type { Place } from '@/data/records/places/place';
import type { Asker } from './asker';
import type { CommandData } from './command/data';

/** Ids that place a command. */
export interface ActionContext {
  personId?: string;
  cardId?: string;
  cardMasterId?: string;
  placeId?: string;
  offerId?: string;
  sessionId?: string;
  tenantCode?: string;
  /** The touch point through which the action reached the person; its `type` names the channel. */
  through?: PlainObject;
  widgetKey?: string;
  asker?: Asker;
}

export interface ActionOptions {
  /** A run that fails for want of a network or the like is kept and tried again later. */
  deferOnFailure?: boolean;
  /** Milliseconds, for what runs without a command class. */
  timeout?: number;
}

/** A command that can run. What callers hand over is looked through first, see `normalizeActionCommand`. */
export interface ActionCommand {
  /** Of the stored action that it came from. */
  id?: string;
  /** One of `ActionObject`, as far as this version knows it. */
  object: string;
  action: string;
  /** Texts in it may hold placeholders, such as "{{card.id}}". */
  data: CommandData;
  context?: ActionContext;
  options?: ActionOptions;
  /** Run in place of the command itself. */
  actions?: readonly unknown[];
  /** Names the step's answer for the later steps of its chain. */
  key?: string;
  callback?: unknown;
}

/** What the steps of a chain have told whoever wrote it, under the names and numbers that the chain gives to them. */
export type Answers = Readonly<Record<string, unknown>>;

/**
 * What a caller knows already. Of records that is an id: they are read anew by whoever acts, so nobody is asked about a
 * record that somebody has made up, or that has changed.
 */
export interface KnownContext {
  readonly card?: { readonly id: string };
  readonly place?: { readonly id: string };
  readonly spot?: ResolvedActionContext['spot'];
  readonly context?: PlainObject;
  readonly answers?: Answers;
}

/** What a command runs against, and what its texts are filled from: copies of records that stay as they are. */
export interface ResolvedActionContext {
  card?: Card;
  cardMaster?: CardMaster;
  place?: Place;
  person?: Person;
  /** Where the person is checked in. */
  spot?: { readonly id?: string; readonly placeId?: string; readonly name?: string };
  context?: PlainObject;
  tenantCode?: string;
  /** Apart from the records: no step can take the place of one. */
  answers?: Answers;
}

export const UIActionType = {
  DIALOG: 'dialog',
  MODAL: 'modal',
  NAVIGATE: 'navigate',
  PERMISSION: 'permission',
  NOTIFICATION: 'notification',
  LOADING: 'loading',
  ERROR: 'error',
} as const;
export type UIActionType = (typeof UIActionType)[keyof typeof UIActionType];

/** Something to be shown by whoever started the action. */
export interface UIAction {
  type: UIActionType;
  payload: PlainObject;
  priority: 'high' | 'normal';
}

/** How a run went, for developers. */
export interface ActionMetadata {
  readonly executionTime: number;
  readonly retryCount: number;
  /** Who has answered: a command class, the service itself, the look for a card, or a chain. */
  readonly source: 'command-registry' | 'action-service' | 'prep-card-required' | 'action-service-multiple';
  readonly version: string;
  readonly correlationId: string;
}

/** What a command class answers. */
export interface CommandResult {
  success: boolean;
  data?: unknown;
  /** The one answer that the next step of a chain wants, where that is not `data`. */
  value?: unknown;
  error?: ActionError;
  uiActions?: readonly UIAction[];
  /** It has failed, and is stored to be tried again by itself: nobody else has to. */
  isQueued?: boolean;
  /** Added to each answer on its way out. */
  metadata?: ActionMetadata;
}

export interface ActionResult extends CommandResult {
  uiActions: readonly UIAction[];
}

/** Runs commands. Everything that happens in the app goes this way. */
export interface ActionRunner {
  execute(command: object, context?: KnownContext): Promise<ActionResult>;
  /** Runs them one after the other; each finds the answers of those before it. */
  executeMultiple(commands: readonly unknown[], options?: ChainOptions): Promise<ActionResult>;
}

export interface ChainOptions {
  /** True unless said otherwise. */
  stopOnError?: boolean;
  context?: KnownContext;
}
