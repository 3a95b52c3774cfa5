import { getText, getValue, isObject } from '@/core/util/objects';
import { asRead, flagIn, listIn, memberIn, namesIn, numberIn, recordIn, recordsIn, sealed, textIn } from './data';

it.each([
  [numberIn, '2.5', 2.5],
  [numberIn, 0, 0],
  [numberIn, '', undefined],
  [numberIn, 'many', undefined],
  [flagIn, 'false', false],
  [flagIn, 'true', true],
  [flagIn, 'yes', undefined],
  [textIn, '{"a":1}', '{"a":1}'],
  [textIn, 3, undefined],
  [listIn, '["a"]', ['a']],
  [listIn, '{"a":1}', undefined],
  [namesIn, '["a","",3]', ['a']],
  [namesIn, 'a', []],
  [recordsIn, '[{"a":1},"b",[]]', [{ a: 1 }]],
  [recordIn, '{"placeId":"p"}', { placeId: 'p' }],
  [recordIn, '{broken', undefined],
  [recordIn, { placeId: 'p' }, { placeId: 'p' }],
  [memberIn, '{"placeId":"p"}', { placeId: 'p' }],
  [memberIn, '12', '12'],
  [memberIn, null, undefined],
])('%p takes %j for %j', (read, value, expected) => {
  expect(read(sealed({ deep: { value } }), 'deep.value')).toEqual(expected);
  expect(read(sealed({ deep: JSON.stringify({ value }) }), 'deep.value')).toEqual(expected);
});

it('reads of a record what is counted or asked, and leaves the rest as it was written', () => {
  const spot = sealed({ placeId: 'p', name: '12', ttl: '45', radius: 'far', isOpen: 'false' });
  const read = asRead(spot, { ttl: numberIn, radius: numberIn, isOpen: flagIn, position: listIn });
  expect(read).toStrictEqual({ placeId: 'p', name: '12', ttl: 45, isOpen: false });
});

it('gives a command no rights that was hidden in a text', () => {
  const buttons = [{ text: 'Go', action: { object: 'remote', action: 'api', data: {}, context: { cardId: 'c1' } } }];
  const asker = { open: 'code', page: '', isKept: true };
  const marked = [{ action: { context: { cardId: 'c1', asker } } }];
  const data = sealed({ buttons: JSON.stringify(buttons), dialog: JSON.stringify({ buttons }) });
  for (const path of ['buttons', 'dialog.buttons']) {
    expect([listIn(data, path), memberIn(data, path)]).toMatchObject([marked, marked]);
  }
});

it('leaves others no way to read them, though nothing but the compiler stops them', () => {
  const data = sealed({ isFree: 'false' });
  const ways = [
    // @ts-expect-error
    () => data.isFree,
    // @ts-expect-error
    () => getText(data, 'isFree'),
    // @ts-expect-error
    () => getValue(data, 'isFree'),
    // @ts-expect-error
    () => isObject(data) && data.isFree,
  ];
  expect(new Set(ways.map((read) => read()))).toEqual(new Set(['false']));
});
