/**
 * The one gate before everything that actions can do. A class lists its verbs by `verb`, which asks for a
 * decision: who may run it, and what it touches. So no verb is open to all because nobody thought of it.
 */
import { ACTION } from '@/core/errors/codes';
import type { Card } from '@/data/records/cards/card';
import { type Asker, isFresh } from '../asker';
import type { CommandResult } from '../types';
import type { CommandRun } from './baseCommand';
import { type CommandData, textIn } from './data';
import { mayTouch } from './reach';
import { failed } from './results';
import type { CommandServices } from './services';

/**
 * From all to the fewest:
 * - "anyone": it only shows something, asks the person, or leads somewhere.
 * - "ownBrand": not the pages of other brands. Codes and links may, since the person has just chosen them.
 * - "brandItself": nor what anybody can have written into a code or a link. Before a verb runs for those, the
 *   person is asked.
 * - "freshCode": a sealed code, or one that the server knows, that the person has just read, and nobody else.
 */
export type Grant = 'anyone' | 'ownBrand' | 'brandItself' | 'freshCode';

/** A card, or whatever else belongs to a card program; without one it is nobody's. */
export type Subject = Partial<Pick<Card, 'masterId'>>;

type Answer = Promise<CommandResult> | CommandResult;
export type CommandHandler = (data: CommandData, run: CommandRun) => Answer;
type Found<Touched> = Promise<Touched> | Touched;

/** Known to this file alone: nobody else can make a verb. */
const GATE = Symbol('gate');

export interface Verb {
  readonly grant: Grant;
  readonly [GATE]: CommandHandler;
}

export async function isAdmitted(
  grant: Grant,
  subject: Subject | null | undefined,
  asker: Asker = {},
  services: Pick<CommandServices, 'cardMasterService'>,
): Promise<boolean> {
  if (grant === 'anyone') return true;
  if (grant === 'freshCode') return isFresh(asker);
  if (grant === 'brandItself' && asker.open) return false;
  // A page that belongs to no program has nobody to speak for, not even where no card is touched.
  if (subject?.masterId === undefined) return asker.page !== '';
  return mayTouch({ masterId: subject.masterId }, asker, services);
}

export const refuseStranger = (action: string): CommandResult =>
  failed(ACTION.ACTION_NO_PERMISSION, "Pages cannot do this on other brands' cards", { action });

export const refuseOutsider = (action: string): CommandResult =>
  failed(ACTION.ACTION_NO_PERMISSION, 'Codes and links cannot do this', { action });

export const refuseUnwanted = (action: string): CommandResult =>
  failed(ACTION.ACTION_CANCELLED, 'The person does not want this', { action });

/** For what touches nobody's card. */
export function verb(grant: 'anyone', handle: CommandHandler): Verb;
/**
 * `subjectOf` finds what the verb touches, once: the handler gets what was checked, and looks up no card of its
 * own. Where nothing is found the handler says so.
 */
export function verb<Touched extends Subject | null | undefined>(
  grant: Grant,
  subjectOf: (data: CommandData, run: CommandRun) => Found<Touched>,
  handle: (data: CommandData, run: CommandRun, subject: Touched) => Answer,
): Verb;
export function verb(
  grant: Grant,
  first: (data: CommandData, run: CommandRun) => unknown,
  handle?: (data: CommandData, run: CommandRun, subject: never) => Answer,
): Verb {
  if (!handle) return { grant, [GATE]: first as CommandHandler };
  const enter: CommandHandler = async (data, run) => {
    const subject = (await first(data, run)) as Subject | null | undefined;
    const { action } = run.command;
    if (!(await run.admit(grant, subject))) {
      if (grant !== 'brandItself' || !(await run.admit('ownBrand', subject))) return refuseStranger(action);
      if (!(await run.agree('change'))) return refuseUnwanted(action);
    }
    return handle(data, run, subject as never);
  };
  return { grant, [GATE]: enter };
}

export const runVerb = ({ [GATE]: enter }: Verb, data: CommandData, run: CommandRun): Answer => enter(data, run);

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
