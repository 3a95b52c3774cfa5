import type { SqlValue } from '../../driver';
import type { Operator } from './parse';

const SPECIAL = /[*?[]/;
/** SQLite refuses patterns of more than 50,000 bytes. What is longer than that stands in no record. */
const LONGEST = 50_000 / 3;

/**
 * A GLOB pattern, because GLOB knows sets of characters: SQLite itself folds the case of
 * plain Latin letters only, and the phone's build takes no functions of ours.
 */
export function toPattern(value: unknown, operator: Operator, ignoreCase: boolean): SqlValue {
  if (typeof value !== 'string') return null;
  const body = Array.from(value, (character) => {
    const forms = ignoreCase ? [character.toLowerCase(), character.toUpperCase()] : [character];
    // Some letters grow when they change case ("ß", "SS"): those match as they are.
    const set = [...new Set([character, ...forms.filter((form) => [...form].length === 1)])].join('');
    return set.length > character.length || SPECIAL.test(character) ? `[${set}]` : character;
  }).join('');
  if (body.length > LONGEST) return null;
  return `${operator === 'CONTAINS' ? '*' : ''}${body}${operator === 'CONTAINS' || operator === 'BEGINSWITH' ? '*' : ''}`;
}
