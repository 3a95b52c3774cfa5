import {
  evalEnablement,
  evaluateCondition,
  evaluateFormRules,
  evalVisibility,
  extractFieldName,
  isRuleFulfilled,
  resolveScope,
} from './evaluateRules';
import type { FieldRule, RuleCondition } from './rule';

const VALUES = { on: true, text: 'true', name: '', address: { city: 'Singapore' }, items: [{ name: 'A' }] };
const leaf = (scope: string, expectedValue?: unknown): RuleCondition => ({ type: 'LEAF', scope, expectedValue });
const YES = leaf('on', true);
const NO = leaf('on', false);
const BROKEN: RuleCondition = { type: 'SCHEMA', scope: 'text', schema: { type: 'string', pattern: '(' } };

it.each([
  ['#/properties/address/properties/city', 'address.city', 'Singapore'],
  ['#/properties/items/0/properties/name', 'items.0.name', 'A'],
  ['address.city', 'address.city', 'Singapore'],
  ['on', 'on', true],
  ['#/properties/none/properties/city', 'none.city', undefined],
])('%s names the field %s', (scope, name, value) => {
  expect(extractFieldName(scope)).toBe(name);
  expect(resolveScope(scope, VALUES)).toBe(value);
});

it.each<[string, RuleCondition, boolean]>([
  ['the value itself', YES, true],
  ['its text', leaf('text', true), false],
  ['null for a value that is missing', leaf('none', null), false],
  ['nothing for a value that is missing', leaf('none'), true],
  ['all of none', { type: 'AND', conditions: [] }, true],
  ['any of none', { type: 'OR', conditions: [] }, false],
  ['all, with one that fails', { type: 'AND', conditions: [YES, NO] }, false],
  ['any, with one that holds', { type: 'OR', conditions: [NO, YES] }, true],
  ['a schema', { type: 'SCHEMA', scope: 'text', schema: { type: 'string', minLength: 1 } }, true],
  ['a schema, for an empty text', { type: 'SCHEMA', scope: 'name', schema: { type: 'string', minLength: 1 } }, false],
  ['a schema, for a missing value', { type: 'SCHEMA', scope: 'none', schema: {} }, false],
  ['what cannot be judged', BROKEN, true],
  ['all, with one that cannot be judged', { type: 'AND', conditions: [BROKEN, NO] }, false],
])('judges %s', (_, condition, isMet) => {
  expect(evaluateCondition(condition, VALUES)).toBe(isMet);
});

it.each([
  ['SHOW', false, true],
  ['HIDE', true, true],
  ['ENABLE', true, false],
  ['DISABLE', true, true],
] as const)('%s with a condition that fails: shown %p, enabled %p', (effect, isShown, isEnabled) => {
  const rule = { effect, condition: NO };
  expect([evalVisibility(rule, VALUES), evalEnablement(rule, VALUES)]).toEqual([isShown, isEnabled]);
});

it('says of a rule without a condition that it could not be judged', () => {
  const rule: FieldRule = JSON.parse('{ "effect": "HIDE" }');
  expect(isRuleFulfilled(rule, VALUES)).toEqual({ fulfilled: true, errors: ['Unknown evaluation error'] });
});

it('lets the last rule of a kind decide, and others beside it', () => {
  const rule = (effect: FieldRule['effect'], condition = YES) => ({
    scope: '#/properties/a',
    rule: { effect, condition },
  });
  expect(evaluateFormRules([rule('HIDE'), rule('SHOW'), rule('DISABLE'), { scope: 'b' }], VALUES)).toEqual({
    visibility: { a: true },
    enablement: { a: false },
  });
});

it('lets the fields of a row follow their own row', () => {
  const condition = leaf('type', 'other');
  const rules = [{ scope: 'label', array: 'phones', rule: { effect: 'SHOW', condition } as const }];
  const state = evaluateFormRules(rules, { type: 'other', phones: [{ type: 'home' }, { type: 'other' }, {}] });
  expect(state.visibility).toEqual({ 'phones.0.label': false, 'phones.1.label': true, 'phones.2.label': true });
});
