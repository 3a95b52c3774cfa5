/** Expressions that brands write, at every door by which they come: none of them stops the app. */
import { extractCardNumber, isValidNumber } from '@/core/barcodes/extraction';
import { matchesCondition } from '@/core/util/conditions';
import type { JsonSchema } from '@/forms/definition/jsonSchema';
import { findSchemaFaults } from '@/forms/validation/schemaValidator';
import { validateInput } from '@/forms/validation/validateInput';
import { matchCardMasters } from './scanner/cardMatching';

const RUNAWAY = String.raw`^(\d+)+$`;
const TEXT = `${'1'.repeat(40)}x`;

it.each<[string, () => unknown, unknown]>([
  [
    'the program of a card',
    () => matchCardMasters(TEXT, [{ id: 'm', barcodePatterns: [{ regex: RUNAWAY }], numberPatterns: [] }]),
    [],
  ],
  [
    'what a number begins with',
    () =>
      matchCardMasters(TEXT, [{ id: 'm', barcodePatterns: [{ regex: '.+', prefix: '(\\d+)+$' }], numberPatterns: [] }]),
    [],
  ],
  ['the number in a code', () => extractCardNumber(TEXT, [RUNAWAY]), TEXT],
  ['a number that is typed', () => isValidNumber(TEXT, [RUNAWAY]), true],
  ['a field', () => validateInput(TEXT, { pattern: RUNAWAY }).isValid, true],
  ['a form', () => findSchemaFaults({ type: 'string', pattern: RUNAWAY }, TEXT), []],
  [
    'names in a form',
    () => findSchemaFaults({ patternProperties: { [RUNAWAY]: { type: 'number' } } } as JsonSchema, { [TEXT]: 'a' }),
    [],
  ],
])('of %s', (_, run, expected) => {
  expect(run()).toEqual(expected);
});

it('of a condition, which then counts as none', () => {
  expect(() => matchesCondition({ postCode: { $regex: RUNAWAY } }, { postCode: TEXT })).toThrow();
});
