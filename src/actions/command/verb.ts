/**
 * The one gate before everything that actions can do. A class lists its verbs by `verb`, or by `verbOn` where one
 * touches a card or what belongs to a program; who may run them and what they hear of it is in `rights.ts`.
 */
import { ACTION } from '@/core/errors/codes';
import { logger } from '@/core/log/logger';
import { isObject, type PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import { type Asker, isKeptByBrand, isScanned } from '../asker';
import { rightOf, rightsOf, type Told, toldTo } from '../rights';
import type { CommandResult, UIAction } from '../types';
import type { CommandRun } from './baseCommand';
import { mayTouch } from './cardsForPages';
import type { Question } from './consent';
import { type CommandData, textIn } from './data';
import { done, failed, isDeferred } from './results';
import type { CommandServices } from './services';

/**
 * What shows only midway:
 * - "ownBrand": whether whoever asks may touch it. Codes and links may, since the person has just chosen them.
 * - "brandItself": whether it is the brand's own word, or the product's, and not what anybody can have written.
 * - "brandHere": the same, where the person can be taken to be there, too: not where a link has led to it.
 * - "scanned": whether the person stands before it, and has just read it with the app's own scanner.
 */
export type Grant = 'ownBrand' | 'brandItself' | 'brandHere' | 'scanned';

const log = logger('BaseActionCommand');

/** A card, or whatever else belongs to a card program; without one it is nobody's. */
export type Subject = Partial<Pick<Card, 'masterId'>>;

type Awaited<Answer> = Promise<Answer> | Answer;
export type CommandHandler = (data: CommandData, run: CommandRun) => Awaited<CommandResult>;

/** The verb's own words, from records and not from its data. Without any it is closed to those who have to be asked. */
type Asking<Touched> = (data: CommandData, run: CommandRun, subject: Touched) => Awaited<Question>;
/** For verbs whose question shows only midway: they ask by `run.agree`. */
export const ASKS_ITSELF = Symbol('asks itself');

interface Gated {
  readonly subjectOf?: (data: CommandData, run: CommandRun) => Awaited<Subject | null | undefined>;
  readonly handle: (data: CommandData, run: CommandRun, subject: never) => Awaited<CommandResult>;
  readonly asking?: Asking<never> | typeof ASKS_ITSELF;
  /** May lead to any brand, so a page hears nothing where that isn't its own. */
  readonly isForAll?: true;
}

/** Known to this file alone: nobody else can make a verb, or run one past the gate. */
const GATE = Symbol('gate');

export interface Verb {
  readonly [GATE]: Gated;
}

/** For what touches nobody's card. */
export const verb = (handle: CommandHandler, asking?: Asking<undefined> | typeof ASKS_ITSELF): Verb => ({
  [GATE]: { handle, asking },
});

/**
 * `subjectOf` finds what the verb touches, once: the handler gets what was checked, and looks up no card of its own.
 * Where nothing is found the handler says so.
 */
export const verbOn = <Touched extends Subject | null | undefined>(
  subjectOf: (data: CommandData, run: CommandRun) => Awaited<Touched>,
  handle: (data: CommandData, run: CommandRun, subject: Touched) => Awaited<CommandResult>,
  asking?: Asking<Touched> | typeof ASKS_ITSELF,
): Verb => ({ [GATE]: { subjectOf, handle, asking } });

/**
 * For what leads to any brand. Of others than its own a page hears the same, at once, whatever the person has there: the
 * app tells them.
 */
export const verbToward = (
  programOf: (data: CommandData, run: CommandRun) => Awaited<Subject | null | undefined>,
  handle: CommandHandler,
): Verb => ({ [GATE]: { subjectOf: programOf, handle, isForAll: true } });

export async function isAdmitted(
  grant: Grant,
  subject: Subject | null | undefined,
  asker: Asker = {},
  services: Pick<CommandServices, 'cardMasterService'>,
): Promise<boolean> {
  if (grant === 'scanned') return isScanned(asker);
  if (grant !== 'ownBrand' && asker.open) return false;
  if (grant === 'brandHere' && asker.isLed) return false;
  // A page that belongs to no program has nobody to speak for, not even where no card is touched.
  if (subject?.masterId === undefined) return asker.page !== '';
  return mayTouch({ masterId: subject.masterId }, asker, services);
}

export const refuseStranger = (action: string): CommandResult =>
  failed(ACTION.ACTION_NO_PERMISSION, "Pages cannot do this on other brands' cards", { action });

export const refuseOutsider = (action: string): CommandResult =>
  failed(ACTION.ACTION_NO_PERMISSION, 'This is not for whoever asks', { action });

export const refuseUnwanted = (action: string): CommandResult =>
  failed(ACTION.ACTION_CANCELLED, 'The person does not want this', { action });

/** A chain has to know that a step still waits. */
const tellOnly = (given: CommandResult, told: readonly string[]): CommandResult => {
  const { data, value, ...result } = given;
  return {
    ...result,
    data: { ...(isObject(data) && pick(data, told)), ...(isDeferred(given) && { deferred: true }) },
    ...(value !== undefined && told.includes('value') && { value }),
  };
};

/** "event.id" tells of the event its id. */
function pick(data: PlainObject, names: readonly string[]): PlainObject {
  const members = Object.entries(data).flatMap(([name, value]) => {
    if (names.includes(name)) return [[name, value]];
    const inner = names.flatMap((path) => (path.startsWith(`${name}.`) ? path.slice(name.length + 1) : []));
    return inner.length > 0 && isObject(value) ? [[name, pick(value, inner)]] : [];
  });
  return Object.fromEntries(members);
}

interface Ways {
  /** The same command, as anybody could have written it. */
  runAsLink(): Promise<CommandResult>;
  /** Why nothing happens, and whether scanning the code would help. */
  explain(isForScanner: boolean): readonly UIAction[];
  show(result: CommandResult): void;
}

export async function runVerb(
  { [GATE]: { subjectOf, handle, asking, isForAll } }: Verb,
  data: CommandData,
  run: CommandRun,
  { runAsLink, explain, show }: Ways,
): Promise<CommandResult> {
  const { object, action, context } = run.command;
  const rights = rightsOf(object, action);
  const right = rightOf(rights, context?.asker);
  if (!right) {
    const uiActions = context?.asker?.open && explain(rights.codes !== undefined);
    return { ...refuseOutsider(action), ...(uiActions && { uiActions }) };
  }
  if (right === 'asked' && !asking) return refuseOutsider(action);
  const subject = (await subjectOf?.(data, run)) as never;
  if (subjectOf && !(await run.admit('ownBrand', subject))) {
    // A mall's button opens the bag of one of its shops. The brand could have put a link there instead.
    if (!isForAll) return rights.links && isKeptByBrand(context?.asker) ? runAsLink() : refuseStranger(action);
    // Not awaited: without a card the server is asked, and that takes longer.
    void Promise.resolve(handle(data, run, subject)).then(show, (cause: unknown) => log.warn('failed', {}, cause));
    return done({});
  }
  if (right === 'asked' && asking && asking !== ASKS_ITSELF) {
    if (!(await run.agree(await asking(data, run, subject)))) return refuseUnwanted(action);
  }
  const result = await handle(data, run, subject);
  const told: Told = toldTo(rights, context?.asker);
  return told === 'all' ? result : tellOnly(result, told);
}

/** The card that the command is about: the one that its data name, or else the one that it stands on. */
export const cardOf = (data: CommandData, { context: { card } }: CommandRun): Card | undefined => {
  const cardId = textIn(data, 'cardId');
  return !cardId || cardId === card?.id ? card : undefined;
};

/** The card program that the data name. */
export const programOf = (data: CommandData): { readonly masterId: string } | undefined => {
  const masterId = textIn(data, 'masterId')?.trim();
  return masterId ? { masterId } : undefined;
};
