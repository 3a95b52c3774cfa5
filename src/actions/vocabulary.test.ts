import * as vocabulary from './vocabulary';

const { getValidActionsForObject, isValidActionType, isValidFileAction, isValidObjectActionPair } = vocabulary;

it.each([
  ['engage', 'update.required', true],
  ['Engage', 'update.required', false],
  ['engage', 'UPDATE.REQUIRED', false],
  ['widget', 'to', false],
  ['shop', 'whatever comes', true],
  ['shop', '', false],
  ['file', 'share', true],
])('tells whether %s.%s can be an action: %s', (object, action, isValid) => {
  expect(isValidObjectActionPair(object, action)).toBe(isValid);
});

it('lists the verbs of objects that have no others', () => {
  expect(getValidActionsForObject('offer')).toEqual(Object.values(vocabulary.OfferAction));
  expect(['file', 'app', 'toString'].map(getValidActionsForObject)).toEqual([[], [], []]);
  expect(['share', 'navto'].map(isValidActionType)).toEqual([true, false]);
  expect(['share', 'redeem'].map(isValidFileAction)).toEqual([true, false]);
});
