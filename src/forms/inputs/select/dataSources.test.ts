/*
 * Registers one data source by name and checks how a field's own settings are merged with it, then
 * that formatting a value finds its label through the same source. The registry belongs to the
 * module, so the one registration serves all tests here.
 */
import { formatFieldValue } from '@/forms/values/formatValue';
import { registerSelectDataSource, resolveSelectConfig } from './dataSources';

const DATA = [{ code: 'SG', name: 'Singapore' }];
const MAPPING = { itemMapping: { label: 'name' }, valueMapping: { path: 'code' } };
registerSelectDataSource('places', { defaults: { ...MAPPING, searchKeys: ['name'] }, getData: () => DATA });

it.each([
  { what: 'all of a source', config: { dataSource: 'places' }, data: DATA, searchKeys: ['name'] },
  {
    what: 'its own before the source’s',
    config: { dataSource: 'places', data: [], searchKeys: ['code'] },
    data: [],
    searchKeys: ['code'],
  },
  { what: 'null for not said', config: { dataSource: 'places', searchKeys: null }, data: DATA, searchKeys: ['name'] },
  { what: 'nothing of an unknown source', config: { dataSource: 'moons' }, data: undefined, searchKeys: undefined },
])('takes $what', ({ config, data, searchKeys }) => {
  // An empty array counts as said and keeps the source's items out, while null lets the source's
  // search keys through. An unknown name leaves both undefined and doesn't throw.
  const resolved = resolveSelectConfig(config);
  expect([resolved.data, resolved.searchKeys]).toEqual([data, searchKeys]);
});

it('puts a value into the words of its source', () => {
  const rules = { inputConfigs: { selectConfig: { dataSource: 'places' } }, translateLabel: String };
  expect(formatFieldValue('select', 'SG', rules)).toBe('Singapore');
});
