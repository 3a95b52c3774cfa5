import { DEFAULT_CARD_FORM } from '@/forms/catalogue/cardForms';
import { applyLocalizedTemplate } from '@/forms/definition/localizedForm';
import { flattenFormElements } from '@/forms/definition/processFormDefinition';
import { getViewFieldName, isLayoutElement, type ViewElement } from '@/forms/definition/viewElements';
import {
  type CardFormMaster,
  type CardFormRequest,
  enrichFormWithBarcodeConfig,
  resolveCardFormDefinition,
  resolveCardFormFieldMeta,
} from '../cardForm';
import { applyFieldPatches } from './fieldPlacement';
import { buildTemplateSchema, hasCardEditForm, mergeFormTemplateDefinitions } from './formTemplates';

const request = (
  formTemplate: CardFormMaster['formTemplate'],
  more: Partial<CardFormRequest> = {},
): CardFormRequest => ({
  master: { formTemplate },
  mode: 'add',
  needsRegistration: false,
  ...more,
});
/** Sections with their fields. */
const layout = (elements: readonly ViewElement[] = []): unknown[] =>
  elements.map((element) =>
    isLayoutElement(element) ? { [element.name ?? '']: layout(element.elements) } : getViewFieldName(element),
  );
const formOf = (formTemplate: CardFormMaster['formTemplate'], more?: Partial<CardFormRequest>) => {
  const form = resolveCardFormDefinition(request(formTemplate, more));
  return { ...form, layout: layout(form?.view?.elements), required: form?.schema?.required };
};

describe('a template', () => {
  it('places its fields in the order of all card forms', () => {
    expect(formOf({ name: 'contact' })).toMatchObject({
      name: 'contact',
      layout: [{ profile: ['familyName', 'givenName'] }, { communication: ['mobile', 'email'] }, { terms: ['policy'] }],
      required: ['familyName', 'givenName', 'mobile', 'policy'],
    });
  });

  it('asks for the terms once: whoever edits has agreed', () => {
    const { layout: sections, required, schema } = formOf({ name: 'contact' }, { mode: 'edit' });
    expect(JSON.stringify([sections, required, schema])).not.toContain('policy');
    expect(formOf({ name: 'contact' }, { mode: 'edit', needsRegistration: true }).required).toContain('policy');
  });

  it('takes the changes of the brand, then those of its translation', () => {
    const master: CardFormMaster = {
      formTemplate: {
        name: 'contact',
        title: 'Join us',
        params: { policyUrl: 'https://brand.example/terms' },
        fields: [
          { name: 'email', required: true, schema: { maxLength: 40 } },
          { name: 'mobile', hidden: true },
          { name: 'alias', section: 'profile', order: -1, field: { hint: 'Short' } },
          { name: 'note', editOnly: true },
        ],
      },
      globalize: {
        t: { 'zh-Hant': { formTemplate: { title: '加入', params: { policyUrl: 'https://brand.example/zh' } } } },
      },
    };
    const form = resolveCardFormDefinition({ ...request(null), master, language: 'zh-hant' });
    expect(form).toMatchObject({
      title: '加入',
      schema: { properties: { email: { format: 'email', maxLength: 40 }, mobile: {} } },
    });
    expect(layout(form?.view?.elements)).toEqual([
      { profile: ['alias', 'familyName', 'givenName'] },
      { communication: ['email'] },
      { terms: ['policy'] },
    ]);
    const policy = flattenFormElements(form?.view?.elements ?? []).find(({ name }) => name === 'policy');
    expect(policy).toMatchObject({ inputConfigs: { agreementConfig: { url: 'https://brand.example/zh' } } });
  });

  it('gives way to the one that a screen brings, also without a card', () => {
    const templateOverride = { fields: ['email'] };
    expect(formOf('basic', { master: null, templateOverride })).toMatchObject({ name: 'merged', required: ['email'] });
    expect(resolveCardFormDefinition({ ...request(null), master: null })).toBeNull();
  });
});

describe('without a known template', () => {
  const forms = [
    { name: 'edit', view: { elements: ['note'] } },
    { name: 'register', view: { elements: ['email'] } },
  ];

  it('takes the stored form for the purpose, with the settings of the brand', () => {
    const config = { followProfile: false };
    const master: CardFormMaster = { forms, formTemplate: { name: 'unheard-of', config } };
    expect(formOf(null, { master })).toMatchObject({ name: 'register', config, layout: ['email'] });
    expect(formOf(null, { master, mode: 'edit' })).toMatchObject({ layout: ['note'] });
  });

  it('takes the plain card form, and tells its number field of the codes of the brand', () => {
    expect(resolveCardFormDefinition(request(null))).toBe(DEFAULT_CARD_FORM);
    const form = resolveCardFormDefinition({ ...request(null), master: { barcodeTypes: ['EAN13'] } });
    const [number] = flattenFormElements(form?.view?.elements ?? []);
    expect(number).toMatchObject({
      name: 'cardNumber',
      inputConfigs: { cardNumberConfig: { barcodeTypes: ['EAN13'], numberPatterns: [] } },
    });
  });

  it('says it also as older definitions do', () => {
    const old = { field: 'cardNumber', properties: { config: { hint: 'x' } } };
    const definition = { view: { elements: [{ renderType: 'section', elements: [old] }] } };
    const { view } = enrichFormWithBarcodeConfig(definition, { barcodeTypes: ['EAN13'] });
    expect(flattenFormElements(view?.elements ?? [])).toMatchObject([
      { name: 'cardNumber', properties: { config: { hint: 'x', barcodeTypes: ['EAN13'], types: ['card'] } } },
    ]);
  });
});

it('moves fields between sections, and leaves none empty', () => {
  const view = [
    { renderType: 'section', name: 'profile', elements: ['email', { name: 'givenName', label: 'You' }] },
    { renderType: 'section', name: 'note', elements: ['note'] },
  ];
  const placed = applyFieldPatches(view, [
    { name: 'note', section: 'profile', order: 1 },
    { name: 'givenName', section: 'extra', order: 2, sectionTitle: 'More' },
    { name: 'alias', section: 'extra', order: 1 },
    { name: 'taxId', order: 5 },
    { name: 'email', readOnly: true },
  ]);
  expect(placed).toEqual([
    { renderType: 'section', name: 'profile', elements: [{ name: 'email', readOnly: true }, 'note'] },
    { renderType: 'section', name: 'extra', title: 'More', elements: ['alias', 'givenName'] },
    'taxId',
  ]);
});

it('requires every field of a template that does not say which', () => {
  expect(buildTemplateSchema({ fields: ['givenName', 'email'] }, []).required).toEqual(['givenName', 'email']);
  const open = buildTemplateSchema({ fields: ['givenName'], required: [] }, [
    { name: 'x' },
    { name: 'alias', required: true },
  ]);
  expect(open).toMatchObject({ required: ['alias'], properties: { x: { type: 'string' }, alias: { maxLength: 32 } } });
});

it('merges two templates by the names of their fields', () => {
  const first = { fields: ['email', { name: 'mobile', readOnly: true }] };
  const second = { fields: [{ name: 'email', hidden: true }, 'note'], required: ['note'] };
  expect(mergeFormTemplateDefinitions(first, second)).toMatchObject({
    fields: [{ name: 'email', hidden: true }, { name: 'mobile', readOnly: true }, 'note'],
    required: ['note'],
  });
});

it.each<[string, CardFormMaster | null, boolean]>([
  ['no card master', null, false],
  ['a template "none"', { formTemplate: 'none' }, false],
  ['nothing special', {}, true],
  ['an edit form without fields', { forms: [{ name: 'edit', view: { elements: [] } }] }, false],
  ['an edit form without a view', { forms: [{ name: 'edit' }] }, true],
])('knows whether cards can be edited: %s', (_, master, isEditable) => {
  expect(hasCardEditForm(master)).toBe(isEditable);
});

it('tells which part of the profile each field follows', () => {
  const fields = [
    { name: 'email', required: true, profileBind: 'workEmail' },
    { name: 'mobile', profileBind: false },
  ];
  const meta = resolveCardFormFieldMeta({ formTemplate: { name: 'contact', fields: fields } }, 'edit');
  expect(Object.fromEntries(meta)).toMatchObject({
    email: { required: true, profileKey: 'workEmail' },
    mobile: { required: true, profileKey: null },
    givenName: { required: true, profileKey: 'givenName' },
  });
  const stored = {
    forms: [{ schema: { required: ['note'], properties: { note: {} } } }],
    formTemplate: { config: { followProfile: false } },
  };
  expect([...resolveCardFormFieldMeta(stored, 'edit')]).toEqual([['note', { required: true, profileKey: null }]]);
});

it('translates a stored form where its fields stand by themselves', () => {
  const form = {
    name: 'receipt',
    view: { elements: [{ name: 'email' }, 'note'] },
    globalize: {
      t: JSON.stringify({ ja: { title: '領収書', view: { elements: [{ name: 'email', label: 'メール' }] } } }),
    },
  };
  expect(applyLocalizedTemplate(form, 'JA')).toEqual({
    name: 'receipt',
    title: '領収書',
    view: { elements: [{ name: 'email', label: 'メール' }, 'note'] },
  });
  expect(applyLocalizedTemplate(form, 'ko')).toBe(form);
});
