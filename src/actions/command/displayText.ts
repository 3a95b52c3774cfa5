import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { withoutPlaceholders } from '@/core/util/templates';
import { toDisplayString } from '@/core/util/text';
import { isAnybodys } from '../asker';
import type { ActionCommand } from '../types';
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

/** Below what a code, a link or a page of nobody has the app say: it looks like the app's own words. */
export function signed(text: string, { context }: Pick<ActionCommand, 'context'>): string {
  const { asker } = context ?? {};
  return isAnybodys(asker) ? `${text}\n\n${translate(`actions.saidBy.${asker?.open ?? 'page'}`)}`.trim() : text;
}
