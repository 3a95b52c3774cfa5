import { logger } from '@/core/log/logger';
import { isFilled, type PlainObject } from '@/core/util/objects';
import { withoutPlaceholders } from '@/core/util/templates';
import { toDisplayString } from '@/core/util/text';
import type { Spoken } from '@/shared/ui/primitives/Speaker';
import { isAnybodys } from '../asker';
import type { CommandRun } from './baseCommand';
import { type CommandData, memberIn, textIn } from './data';

const log = logger('BaseActionCommand');
const MAX_LOGGED = 200;

/** A text that a command shows or hands on. Whoever sent something else hears of it, since people will read it. */
export function coerceStringField(
  scope: string,
  field: string,
  value: unknown,
  mode: 'display' | 'write' = 'display',
): string {
  const text = withoutPlaceholders(toDisplayString(value));
  if (typeof value === 'string' || value === undefined || value === null) return text;
  const kind = Array.isArray(value) ? 'array' : typeof value;
  const message = `${scope}: non-string '${field}' (${kind}) coerced to string`;
  const context = { field, coerced: text.slice(0, MAX_LOGGED) };
  if (mode === 'write') log.error(message, context);
  else log.warn(message, context);
  return text;
}

/** A text of the data as `coerceStringField` gives it. */
export const shownTextIn = (scope: string, data: CommandData, field: string, mode?: 'display' | 'write'): string =>
  coerceStringField(scope, field, textIn(data, field) ?? memberIn(data, field), mode);

/**
 * What others have written for a sheet of the app's own, where it would pass for the app's word: codes and links write
 * nothing there, and a brand's page does so under its name.
 */
export function lentWords<Words extends PlainObject>(words: Words, run: CommandRun): Partial<Words> & Spoken {
  const isGiven = Object.values(words).some(isFilled) && !isAnybodys(run.command.context?.asker);
  return isGiven ? { ...words, speaker: run.speaker } : {};
}
