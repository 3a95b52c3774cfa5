import { displayOf, valueOfResult, valueOfText } from './extendedValue';

const held = Object.freeze({ name: 'Mira', place: Object.freeze({ city: 'Ipoh', unit: '1' }) });

it.each([
  { value: 12, config: {}, shown: '12' },
  { value: held, config: {}, shown: '' },
  { value: held, config: { inputMapping: { path: 'place.city' } }, shown: 'Ipoh' },
  { value: 'a', config: { inputMapping: { formatter: () => 'A' } }, shown: 'A' },
  {
    value: 'a',
    config: {
      inputMapping: {
        formatter: () => {
          throw new Error('no');
        },
      },
    },
    shown: 'a',
  },
])('shows "$shown"', ({ value, config, shown }) => {
  expect(displayOf(value, config).formattedValue).toBe(shown);
});

it('changes a copy of stored values, also deep in them', () => {
  expect(valueOfText('Kuala', held, { inputMapping: { path: 'place.city' } })).toEqual({
    name: 'Mira',
    place: { city: 'Kuala', unit: '1' },
  });
  expect(valueOfResult({ lat: 1 }, null, { valueMapping: { mappings: { 'at.lat': 'lat' } } })).toEqual({
    at: { lat: 1 },
  });
});

it.each([undefined, {}, { outbound: () => undefined }])(
  'takes what a scanned code says for a mapping of %j',
  (valueMapping) => {
    const config = { source: { type: 'scanner' }, valueMapping } as const;
    expect(valueOfResult({ type: 'QRCODE', value: 'A1' }, null, config)).toBe('A1');
  },
);

it('leaves alone what all objects share', () => {
  valueOfResult({ a: 1 }, {}, { valueMapping: { mappings: { '__proto__.a': 'a' } } });
  expect(Reflect.get({}, 'a')).toBeUndefined();
});
