import { flagIn, listIn, namesIn, numberIn, recordIn } from './data';

it.each([
  [numberIn, '2.5', 2.5],
  [numberIn, 0, 0],
  [numberIn, '', undefined],
  [numberIn, 'many', undefined],
  [flagIn, 'false', false],
  [flagIn, 'true', true],
  [flagIn, 'yes', undefined],
  [listIn, '["a"]', ['a']],
  [listIn, '{"a":1}', undefined],
  [namesIn, '["a","",3]', ['a']],
  [namesIn, 'a', []],
  [recordIn, '{"placeId":"p"}', { placeId: 'p' }],
  [recordIn, '{broken', undefined],
  [recordIn, { placeId: 'p' }, { placeId: 'p' }],
])('%p takes %j for %j', (read, value, expected) => {
  expect(read({ deep: { value } }, 'deep.value')).toEqual(expected);
});

it('gives a command no rights that was hidden in a text', () => {
  const buttons = [{ text: 'Go', action: { object: 'remote', action: 'api', data: {}, context: { cardId: 'c1' } } }];
  const asker = { open: 'code', page: '', isKept: true, isFilled: true };
  expect(listIn({ buttons: JSON.stringify(buttons) }, 'buttons')).toMatchObject([
    { action: { context: { cardId: 'c1', asker } } },
  ]);
});
