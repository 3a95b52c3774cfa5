/**
 * The form of a brand's cards, for registering and for editing: made from the template that the
 * card master names, else from a form that it stores whole, else the plain card form.
 */
import { resolveGlobalize } from '@/core/i18n/translateEntity';
import { logger } from '@/core/log/logger';
import { isEmptyObj, isObject, type PlainObject } from '@/core/util/objects';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { DEFAULT_CARD_FORM, MASTER_BLUEPRINT_VIEW } from '@/forms/catalogue/cardForms';
import type { FormDefinition } from '@/forms/definition/formDefinition';
import { applyLocalizedTemplate, mergeForms } from '@/forms/definition/localizedForm';
import {
  excludeFieldsFromViewElements,
  filterViewElementsByNames,
  getViewFieldName,
  mapViewElements,
} from '@/forms/definition/viewElements';
import type { CardNumberConfig } from '@/forms/inputs/kit/inputConfigs';
import { applyFieldPatches } from './forms/fieldPlacement';
import {
  buildTemplateSchema,
  type CardFormMode,
  collectHiddenFieldNames,
  type FieldPatch,
  type FormTemplate,
  getBaseTemplateConfig,
  injectPolicyUrl,
  isForMode,
  mergePatches,
  normalizeTemplateFieldPatches,
  readTemplateContext,
  type TemplateContext,
} from './forms/formTemplates';

const log = logger('cardForm');

export interface CardFormDefinition extends FormDefinition {
  readonly config?: { readonly followProfile?: boolean };
}

export type CardFormMaster = Partial<
  Pick<CardMaster, 'formTemplate' | 'forms' | 'barcodeTypes' | 'numberFormats' | 'barcodePatterns' | 'numberPatterns'>
> & { readonly globalize?: { readonly t?: unknown } | null };

/** What the brand says of its form, and what its translation changes about that. */
interface Sources {
  readonly context: TemplateContext | null;
  readonly translation: TemplateContext | null;
}

function readSources(master: CardFormMaster | null, language: string): Sources {
  const { translations = {}, langKey = '' } = resolveGlobalize(master, language) ?? {};
  const entry = translations[langKey];
  return {
    context: readTemplateContext(master?.formTemplate),
    translation: readTemplateContext(isObject(entry) ? entry.formTemplate : null),
  };
}

const policyUrlOf = ({ context, translation }: Sources): unknown =>
  translation?.params.policyUrl ?? context?.params.policyUrl;

/** The address of the terms that members agree to. */
export function getPolicyUrl(master: CardFormMaster, language: string): string | undefined {
  const url = policyUrlOf(readSources(master, language));
  return typeof url === 'string' ? url : undefined;
}

function build(base: FormTemplate, mode: CardFormMode, name: string, sources: Sources) {
  const { context, translation } = sources;
  const baseFields = normalizeTemplateFieldPatches(base.fields);
  const all = injectPolicyUrl(
    mergePatches(
      baseFields.filter((field) => Object.keys(field).length > 1),
      mergePatches([...(context?.fields ?? [])], [...(translation?.fields ?? [])]),
    ),
    policyUrlOf(sources),
  );
  const patches = all.filter((patch) => isForMode(patch, mode));
  // A field that is meant for the other form leaves this one, and does not only lose its settings.
  const left = new Set(all.filter((patch) => !isForMode(patch, mode)).map((patch) => patch.name));
  const own: FormTemplate = {
    ...base,
    fields: baseFields.filter((field) => !left.has(field.name)),
    required: base.required?.filter((field) => !left.has(field)),
  };

  const schema = buildTemplateSchema(own, patches);
  const placed = applyFieldPatches(MASTER_BLUEPRINT_VIEW.elements, patches);
  const shown = excludeFieldsFromViewElements(placed, collectHiddenFieldNames(own, patches));
  const elements = filterViewElementsByNames(shown, new Set(Object.keys(schema.properties ?? {})));
  const config = { ...base.config, ...context?.config, ...translation?.config };
  return mergeForms<CardFormDefinition>(
    { name, schema, view: { elements } },
    { ...context?.others, ...translation?.others, ...(!isEmptyObj(config) && { config }) },
  );
}

/** Tells the card-number field what the brand's codes and numbers look like. */
export function enrichFormWithBarcodeConfig(
  definition: CardFormDefinition,
  master: CardFormMaster | null,
): CardFormDefinition {
  const { barcodeTypes = [], numberFormats = [], barcodePatterns = [], numberPatterns = [] } = master ?? {};
  const settings = { barcodeTypes, numberFormats, barcodePatterns, numberPatterns };
  const elements = definition.view?.elements;
  if (!elements || Object.values(settings).every((list) => list.length === 0)) return definition;

  // Copies: the lists of a stored record change with it.
  const config: CardNumberConfig = Object.fromEntries(Object.entries(settings).map(([key, list]) => [key, [...list]]));
  const enriched = mapViewElements(elements, (element) => {
    if (getViewFieldName(element) !== 'cardNumber') return element;
    const field = isObject(element) ? element : {};
    const configs: PlainObject = isObject(field.inputConfigs) ? field.inputConfigs : {};
    const own = isObject(configs.cardNumberConfig) ? configs.cardNumberConfig : {};
    const enrichedField = {
      ...field,
      name: 'cardNumber',
      inputConfigs: { ...configs, cardNumberConfig: { ...own, ...config } },
    };
    if (!('field' in field || 'properties' in field)) return enrichedField;
    // So older definitions say it.
    const properties: PlainObject = isObject(field.properties) ? field.properties : {};
    const before = isObject(properties.config) ? properties.config : {};
    return { ...enrichedField, properties: { ...properties, config: { ...before, ...config, types: ['card'] } } };
  });
  return { ...definition, view: { ...definition.view, elements: enriched } };
}

export interface CardFormRequest {
  readonly master: CardFormMaster | null;
  readonly mode: 'add' | 'edit';
  /** An issued card may be on the way to its registration. */
  readonly needsRegistration: boolean;
  readonly language?: string;
  /** Takes the place of the template that the master names. */
  readonly templateOverride?: FormTemplate;
}

/** Null without a card master to ask. What it gives is shared: callers copy before they change it. */
export function resolveCardFormDefinition({
  master,
  mode,
  needsRegistration,
  language = 'en',
  templateOverride,
}: CardFormRequest): CardFormDefinition | null {
  const formMode: CardFormMode = mode === 'add' || needsRegistration ? 'register' : 'edit';
  const sources = readSources(master, language);
  if (templateOverride) {
    try {
      return enrichFormWithBarcodeConfig(build(templateOverride, formMode, 'merged', sources), master);
    } catch (cause) {
      log.warn('Failed to apply templateOverride', undefined, cause);
      return null;
    }
  }
  if (!master) return null;

  const { name } = sources.context ?? {};
  const template = getBaseTemplateConfig(name);
  if (name && template) {
    try {
      return enrichFormWithBarcodeConfig(build(template, formMode, name, sources), master);
    } catch (cause) {
      log.warn('Failed to apply formTemplate', undefined, cause);
    }
  }
  const stored: FormDefinition | undefined = storedForm(master, formMode);
  const form: CardFormDefinition = stored ? applyLocalizedTemplate(stored, language) : DEFAULT_CARD_FORM;
  const config = { ...sources.context?.config, ...sources.translation?.config };
  const configured = isEmptyObj(config) ? form : { ...form, config: { ...form.config, ...config } };
  return enrichFormWithBarcodeConfig(configured, master);
}

const storedForm = ({ forms }: CardFormMaster, mode: CardFormMode): PlainObject | undefined =>
  Array.isArray(forms) ? (forms.find(({ name }) => name === mode) ?? forms[0]) : undefined;

export interface CardFormFieldMeta {
  readonly required: boolean;
  /** The part of the profile that the field follows; null for none. */
  readonly profileKey: string | null;
}

/** What is known of each field of a brand's form without making the form. */
export function resolveCardFormFieldMeta(
  master: CardFormMaster | null | undefined,
  mode: CardFormMode,
): ReadonlyMap<string, CardFormFieldMeta> {
  if (!master) return new Map();
  const context = readTemplateContext(master.formTemplate);
  const followsProfile = context?.config.followProfile !== false;
  const keyOf = (name: string, bind?: FieldPatch['profileBind']): string | null => {
    if (bind === false) return null;
    return bind ?? (followsProfile ? name : null);
  };

  const template = getBaseTemplateConfig(context?.name);
  if (!template) {
    const schema = storedForm(master, mode)?.schema;
    const { properties, required }: PlainObject = isObject(schema) ? schema : {};
    const wanted: readonly unknown[] = Array.isArray(required) ? required : [];
    const names = Object.keys(isObject(properties) ? properties : {});
    return new Map(names.map((name) => [name, { required: wanted.includes(name), profileKey: keyOf(name) }]));
  }
  const patches = (context?.fields ?? []).filter((patch) => isForMode(patch, mode));
  const schema = buildTemplateSchema(template, patches);
  const binds = new Map(patches.map(({ name, profileBind }) => [name, profileBind]));
  return new Map(
    Object.keys(schema.properties ?? {}).map((name) => [
      name,
      { required: schema.required?.includes(name) ?? false, profileKey: keyOf(name, binds.get(name)) },
    ]),
  );
}
