import { english } from '@/core/i18n/tables/en/table';
import { getText } from '@/core/util/objects';
import { validateForm } from '@/forms/validation/validateForm';
import { formatFieldValue } from '@/forms/values/formatValue';
import { fieldUIDefinitions, getFieldUI } from './fieldInputs';
import { fieldSchemas, getFieldSchema } from './fieldSchemas';

it('knows a schema and an input for every field but one, and nothing of other names', () => {
  const inputs = Object.keys(fieldUIDefinitions);
  expect(Object.keys(fieldSchemas).filter((name) => !inputs.includes(name))).toEqual(['allDays']);
  expect(inputs.every((name) => getFieldSchema(name))).toBe(true);
  expect([getFieldUI('constructor'), getFieldSchema('toString')]).toEqual([undefined, undefined]);
});

it('has a text for every label', () => {
  const labels = JSON.stringify([fieldSchemas, fieldUIDefinitions]).matchAll(/"i18n:([\w.]+)"/g);
  const missing = [...labels].map(([, key = '']) => key).filter((key) => !getText(english, key));
  expect(missing).toEqual([]);
});

it.each([
  ['mobile', '6591234567', true],
  ['mobile', '659123456', false],
  ['mobile', '+6591234567', false],
  ['taxId', '/AB12+-.', true],
  ['taxId', 'AB12345678901234', true],
  ['taxId', '12345678', true],
  ['taxId', 'mira@example.com', true],
  ['taxId', '1234567', false],
  ['policy', false, false],
  ['agreement', null, false],
  ['displayAs', 'familyName,givenName', true],
  ['gender', null, true],
])('judges %s %p: %p', (name, value, valid) => {
  const schema = { type: 'object', properties: { [name]: getFieldSchema(name) ?? {} } };
  expect(validateForm(schema, { [name]: value }).valid).toBe(valid);
});

describe('an address', () => {
  const { inputConfigs } = getFieldUI('addressObject') ?? {};
  const config = inputConfigs?.extendedConfig;
  const textOf = (value: unknown) => formatFieldValue('extended', value, { inputConfigs });

  it('is shown by its short text, made of its parts where it has none', () => {
    expect(textOf({ short: 'Home', formatted: 'Long' })).toBe('Home');
    expect(textOf({ street: 'Orchard Road', house: '12', country: 'SG' })).toContain('Orchard Road');
    expect(textOf({ street: 12 })).toBe('');
  });

  it('comes back from its editor with its place on the map', () => {
    const transform = config?.valueMapping?.transformer;
    const geo = { type: 'Point', coordinates: [103.8, 1.3] };
    const result = { unitNo: '5', position: { lat: 1.3, lng: 103.8 } };
    expect(transform?.(result)).toMatchObject({ unit: '5', geo });
    expect(transform?.({ street: 'A', geo })).toMatchObject({ street: 'A', geo });
  });
});
