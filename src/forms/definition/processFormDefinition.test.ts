import { THEMES } from '@/shared/ui/theme/theme';
import { findFieldSchema } from './fieldSchema';
import type { FormDefinition } from './formDefinition';
import { flattenFormElements, isArrayElement, processFormDefinition } from './processFormDefinition';
import { extractSchemaDefaults } from './schemaDefaults';
import { resolveThemeStyles } from './themeReferences';
import type { ViewElement } from './viewElements';

const elementsOf = (elements: ViewElement[], schema: FormDefinition['schema'] = {}) =>
  processFormDefinition({ schema, view: { elements } }).view.elements;

it('completes a schema from the catalogue, and leaves the definition as it was', () => {
  const definition = {
    schema: { required: ['email'], properties: { email: { maxLength: 40 }, own: { title: 'Own' } } },
  };
  const { schema } = processFormDefinition(definition);
  expect(schema).toMatchObject({
    required: ['email'],
    properties: {
      email: { maxLength: 40, format: 'email', default: '', title: 'i18n:form.email' },
      own: { title: 'Own' },
    },
  });
  expect(definition.schema.properties.email).toEqual({ maxLength: 40 });
  expect(() => processFormDefinition(null)).toThrow('Form definition is required');
});

it.each<[string, ViewElement, object]>([
  ['a known field', 'email', { type: 'email', label: 'i18n:form.email', required: true, autoCapitalize: 'none' }],
  ['a known field with a label of its own', 'policy', { type: 'agreement', label: 'i18n:legal.terms' }],
  ['settings over it', { name: 'policy', label: 'Ours', labelLayout: 'top' }, { label: 'Ours', labelLayout: 'top' }],
  ['the title of the schema', { name: 'policy' }, { label: 'House rules' }],
  ['an older way to name it', { field: 'email' }, { name: 'email', type: 'email' }],
  ['an unknown field', 'doorCode', { type: 'text', label: 'Door Code', required: false }],
  ['a field without a name', { type: 'select' }, { name: 'unknown', type: 'text' }],
  ['a kind that nobody knows', { name: 'email', type: 'hologram' }, { type: 'email' }],
  ['a yes or no', 'pets', { type: 'switch' }],
  ['a day', 'arrival', { type: 'date' }],
  ['a number that may be missing', 'floors', { type: 'text' }],
])('makes a field of %s', (_, element, expected) => {
  const schema = {
    required: ['email'],
    properties: {
      email: {},
      policy: { title: 'House rules' },
      pets: { type: 'boolean' },
      arrival: { type: 'string', format: 'date' },
      floors: { type: ['number', 'null'] },
    },
  };
  expect(elementsOf([element], schema)[0]).toMatchObject(expected);
});

it('offers the values that a schema allows, unless the field has choices of its own', () => {
  const properties = { size: { enum: ['s', 'l', null], titleMap: { s: 'Small' } }, gender: { enum: ['x'] } };
  const [size, gender] = elementsOf(['size', 'gender'], { properties });
  const data = [
    { label: 'Small', value: 's' },
    { label: 'l', value: 'l' },
  ];
  expect(size).toMatchObject({ type: 'select', inputConfigs: { selectConfig: { data } } });
  expect(gender).toMatchObject({ inputConfigs: { selectConfig: { data: [{ value: 'f' }, { value: 'm' }] } } });
});

it('makes rows of single values from a list that holds names of fields', () => {
  const [phones, contacts] = elementsOf([
    { renderType: 'array', name: 'phones', elements: ['phone'] },
    { renderType: 'array', name: 'contacts', elements: [{ name: 'phone' }] },
  ]);
  if (!isArrayElement(phones) || !isArrayElement(contacts)) throw new Error('No lists');
  expect(phones.arrayConfig.template?.(2)).toEqual([expect.objectContaining({ name: 'phones.2', type: 'tel' })]);
  expect(phones.arrayConfig.defaultValue).toBe('');
  expect(contacts).toMatchObject({ elements: [{ name: 'phone', type: 'tel' }], arrayConfig: {} });
});

it('lists the named fields of a view, whatever they stand in', () => {
  const row = { renderType: 'row', elements: [{ name: 'b' }, { name: 'c' }] };
  const list = { renderType: 'array', name: 'list', elements: [{ name: 'd' }] };
  const names = flattenFormElements([{ renderType: 'section', elements: [{ name: 'a' }, row] }, 'bare', {}, list]);
  expect(names.map(({ name }) => name)).toEqual(['a', 'b', 'c', 'd']);
});

it('finds what the schema says of a field in a list', () => {
  const schema = {
    properties: { phones: { items: { required: ['number'], properties: { number: { minLength: 4 } } } } },
  };
  expect(findFieldSchema(schema, 'phones.2.number')).toEqual({ schema: { minLength: 4 }, required: true });
  expect(findFieldSchema(schema, 'phones.2.other')).toEqual({ schema: undefined, required: false });
  expect(findFieldSchema(schema, 'constructor').schema).toBeUndefined();
});

it('starts with the defaults of the schema, null among them', () => {
  const properties = { a: { default: 0 }, b: {}, c: { default: null } };
  expect(extractSchemaDefaults({ properties })).toEqual({ a: 0, c: null });
});

it('takes the colours of the theme where a definition names them', () => {
  const styles = { section: { title: [{ color: '$theme.colors.text.secondary' }], gone: '$theme.colors.none.x' } };
  expect(resolveThemeStyles(styles, THEMES.dark)).toEqual({
    section: { title: [{ color: THEMES.dark.colors.text.secondary }], gone: undefined },
  });
});
