import {
  excludeFieldsFromViewElements,
  filterViewElements,
  filterViewElementsByNames,
  findInViewElements,
  getViewFieldName,
  mapViewElements,
  type ViewElement,
} from './viewElements';

const section = (...elements: ViewElement[]): ViewElement => ({ renderType: 'section', name: 'email', elements });
const FIELD = { renderType: 'field', name: 'email' };
const VIEW = [section(section('email'), { field: 'phone' }), section(), FIELD, { name: 'email', label: 'Second' }];

it('reads the name of a field, never that of a section', () => {
  expect(['a', { name: 'a' }, { name: 7, field: 'a' }, { name: 7 }, FIELD].map(getViewFieldName)).toEqual([
    'a',
    'a',
    'a',
    undefined,
    undefined,
  ]);
});

it('finds the first field in the order of the document', () => {
  expect(findInViewElements(VIEW, (element) => getViewFieldName(element) === 'email')).toBe('email');
  expect(findInViewElements(VIEW, (element) => typeof element === 'object')).toEqual({ field: 'phone' });
});

it('leaves out fields, and the sections that this empties', () => {
  expect(excludeFieldsFromViewElements(VIEW, new Set(['email']))).toEqual([section({ field: 'phone' }), FIELD]);
  expect(filterViewElementsByNames(VIEW, new Set(['phone']))).toEqual([section({ field: 'phone' }), FIELD]);
  expect(filterViewElements([section('a')], () => false, { pruneEmptyLayouts: false })).toEqual([section()]);
});

it('changes fields at any depth, and nothing of the view that it was given', () => {
  expect(mapViewElements(VIEW, () => null)).toEqual(VIEW);
  const mapped = mapViewElements(VIEW, (element) => (element === 'email' ? { name: 'email', readOnly: true } : null));
  expect(mapped[0]).toEqual(section(section({ name: 'email', readOnly: true }), { field: 'phone' }));
  expect(VIEW[0]).toEqual(section(section('email'), { field: 'phone' }));
});
