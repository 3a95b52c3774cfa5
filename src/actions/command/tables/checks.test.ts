import type { PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { ResolvedActionContext } from '../../types';
import {
  applyRules,
  checkCommand,
  requireArray,
  requireCardAndFields,
  requireCardMasterAndFields,
  requireField,
} from './checks';
import type { RuleSet, ValidationIssue } from './verbTable';

const card = { id: 'c1', masterId: 'cafe' } as Card;
const strayCard = { id: 'c2' } as Card;
const short = ({ field, message, code }: ValidationIssue) => `${code} ${field}: ${message}`;

const CASES: readonly [string, RuleSet, PlainObject, ResolvedActionContext, readonly string[]][] = [
  [
    'all that is missing, in the order of the rules',
    {
      enums: [{ field: 'mode', values: ['a', 'b'] }],
      oneOf: [['cardId', 'masterId']],
      numbers: ['price'],
      strings: ['url'],
      arrays: ['items', 'tags'],
      data: ['url'],
      context: ['card', 'cardMasterId', 'spot'],
    },
    { items: [], price: Number.NaN, cardId: null, mode: 'c' },
    {},
    [
      'context_required card: Card context is required for bag.add',
      'context_required cardMasterId: Card must have a cardMaster reference for bag.add',
      'context_required spot: Spot context is required for bag.add',
      'missing_param url: url is required for bag.add',
      'validation_error items: items cannot be empty for bag.add',
      'validation_error tags: tags must be an array for bag.add',
      'validation_error url: url must be a non-empty string for bag.add',
      'validation_error price: price must be a valid number for bag.add',
      'missing_param general: One of cardId, masterId is required for bag.add',
      'validation_error mode: mode must be one of: a, b for bag.add',
    ],
  ],
  [
    'nothing where all is there, and no choice is made',
    {
      context: ['card', 'cardMasterId'],
      strings: ['url'],
      numbers: ['price'],
      enums: [{ field: 'mode', values: [1] }],
    },
    { url: 'u', price: 0, mode: null },
    { card },
    [],
  ],
  [
    'a blank text and a number written as one',
    { data: ['url'], strings: ['url'], enums: [{ field: 'mode', values: [1], message: 'No such mode' }] },
    { url: '  ', mode: '1' },
    {},
    ['validation_error url: url must be a non-empty string for bag.add', 'validation_error mode: No such mode'],
  ],
];

it.each(CASES)('finds %s', (_name, rules, data, context, found) => {
  expect(applyRules(rules, { object: 'bag', action: 'add', data }, context).map(short)).toEqual(found);
});

it('says it in the words of whoever checks', () => {
  const errors: ValidationIssue[] = [];
  requireCardAndFields({}, { a: 1 }, ['a', 'b'], errors, 'Which card?');
  requireCardMasterAndFields({ card: strayCard }, {}, [], errors);
  requireField({}, 'to', errors, 'Where to?');
  requireArray({ tags: [] }, 'tags', errors, undefined, true);
  expect(errors.map(short)).toEqual([
    'context_required card: Which card?',
    'missing_param b: b is required',
    'context_required cardMaster: CardMaster context is required',
    'missing_param to: Where to?',
  ]);
});

it("adds a class's own checks to the rules, and refuses other verbs only for a class that does", () => {
  const own = { field: 'data.to', message: 'Where to?', code: 'MISSING' };
  const verbs = [
    {
      action: 'go',
      description: '',
      fields: [],
      validation: { context: ['card'] },
      checks: [{ ...own, holds: ({ to }: PlainObject) => to }],
    },
  ] as const;
  const check = (action: string, table: Parameters<typeof checkCommand>[0], data = {}) =>
    checkCommand(table, { object: 'app', action, data }, { card });
  expect(check('go', { verbs })).toEqual([own]);
  expect(check('go', { verbs }, { to: 'x' })).toEqual([]);
  expect(check('fly', { verbs })).toEqual([]);
  const unsupported = { message: 'Unsupported app action', code: 'UNSUPPORTED' };
  expect(check('fly', { verbs, unsupported }).map(short)).toEqual(['UNSUPPORTED action: Unsupported app action: fly']);
});
