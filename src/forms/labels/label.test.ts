import { labelTranslatorOf } from './useLabelTranslator';

/** Shows what reaches the language tables. */
const translateLabel = labelTranslatorOf((key, options) =>
  options ? `<${key} ${Object.entries(options).map(String)}>` : `<${key}>`,
);

it.each([
  ['First name', 'First name'],
  ['see i18n:form.name', 'see i18n:form.name'],
  ['i18n:form.name', '<form.name>'],
  ['i18n:form.name?', '<form.name>'],
  ['i18n:form.selectRange?min=1&max=3?lost=1', '<form.selectRange min,1,max,3>'],
  ['i18n:form.max?of=two+or%20three&of=last', '<form.max of,last>'],
  ['i18n:bag.by?who=i18n:form.name', '<bag.by who,<form.name>>'],
  ['i18n:a.b?x=i18n%3Ac.d%3Fy%3D1', '<a.b x,<c.d y,1>>'],
  ["$.L('form.name')", '<form.name>'],
  ["$.L('form.line2')", "$.L('form.line2')"],
  ['i18n:', ''],
  ['i18n:?count=1', ''],
  [12, ''],
  [undefined, ''],
])('shows %p as %p', (label, text) => {
  expect(translateLabel(label)).toBe(text);
});

it('counts with a number, which is what plurals go by', () => {
  const t = jest.fn(() => '');
  labelTranslatorOf(t)('i18n:bag.itemLeft?count=3');
  expect(t).toHaveBeenCalledWith('bag.itemLeft', { count: 3 });
});
