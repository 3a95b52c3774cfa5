import { resolveGlobalize, resolveNestedField, translateEntity, translateEntityFields } from './translateEntity';

const card = {
  name: 'Own',
  color: 'red',
  globalize: { t: { EN: { name: 'Card', note: '' }, 'zh-Hant': { name: '卡' } }, default: 'en' },
};

it.each([
  { language: 'zh-Hant-HK', name: '卡', why: 'a related language' },
  { language: 'zh', name: '卡', why: 'a more exact one' },
  { language: 'ja', name: 'Card', why: "the record's default language" },
  { language: 'en', name: 'Card', why: 'codes are compared without case' },
])('takes a name for $language from $why', ({ language, name }) => {
  expect(translateEntity(card, 'name', language)).toBe(name);
});

it('reads translations that are stored as text, and the own field when they cannot be read', () => {
  const stored = { ...card, globalize: { t: JSON.stringify(card.globalize.t) } };
  expect(translateEntity(stored, 'name', 'zh-Hant')).toBe('卡');
  expect(translateEntity({ name: 'Own', globalize: { t: '{bad json' } }, 'name', 'en')).toBe('Own');
  expect(translateEntity(null, 'name')).toBeUndefined();
});

it('keeps an empty translation and falls back to the record for the rest', () => {
  expect(translateEntityFields(card, ['name', 'note', 'color', 'none'], 'en')).toEqual({
    name: 'Card',
    note: '',
    color: 'red',
    none: undefined,
  });
});

it('finds values inside a translated field', () => {
  const reward = {
    globalize: { t: { ja: { levels: { 0: { name: '金' } } }, en: { levels: [{ name: 'Gold' }] } }, default: 'en' },
  };
  const name = (language: string) => resolveNestedField(resolveGlobalize(reward, language), 'levels', 0, 'name');
  expect([name('ja'), name('ko')]).toEqual(['金', 'Gold']);
  expect(resolveNestedField(undefined, 'levels', 0, 'name')).toBeUndefined();
});
