/**
 * Form templates: a brand names one of a few lists of fields for its cards, and changes single
 * fields of it. What a brand stores comes from the server: whatever is no patch is left out.
 */
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { asText, isObject, mergeObject, type PlainObject } from '@/core/util/objects';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { getFieldUI } from '@/forms/catalogue/fieldInputs';
import { getFieldSchema } from '@/forms/catalogue/fieldSchemas';
import type { JsonSchema } from '@/forms/definition/jsonSchema';
import { mergeByName } from '@/forms/definition/localizedForm';

/** A change to one field of a form. */
export interface FieldPatch extends PlainObject {
  readonly name: string;
  /** Moves the field, as `order` does; a negative one to the front. */
  readonly section?: string | null;
  readonly order?: number;
  /** For a section that this makes. */
  readonly sectionTitle?: string;
  /** Out of sight, but still among what is sent. */
  readonly hidden?: boolean;
  readonly required?: boolean;
  readonly readOnly?: boolean;
  /** The part of the profile that the field starts with; false for none. */
  readonly profileBind?: false | string;
  readonly field?: PlainObject;
  readonly schema?: JsonSchema;
  readonly editOnly?: boolean;
  readonly registerOnly?: boolean;
}

export interface FormTemplate {
  readonly fields?: readonly unknown[];
  /** All fields, where nothing is said. */
  readonly required?: readonly string[];
  /** `policyUrl` is the address of the terms. */
  readonly params?: PlainObject;
  /** `followProfile` false: no field starts with a part of the profile. */
  readonly config?: PlainObject;
}

/** "register" also stands for adding a card. */
export type CardFormMode = 'register' | 'edit';

/** The fields of a form that hold a consent. */
export const AGREEMENTS: ReadonlySet<unknown> = new Set(['policy', 'agreement']);

const namedTemplates: Readonly<Partial<Record<string, FormTemplate>>> = BASE_SETTINGS.App.card.formTemplates;

export const getBaseTemplateConfig = (name: string | undefined): FormTemplate | undefined =>
  name && Object.hasOwn(namedTemplates, name) ? namedTemplates[name] : undefined;

/** Who has registered has agreed already. */
const toPatch = (entry: unknown): FieldPatch[] => {
  const patch = typeof entry === 'string' ? { name: entry } : entry;
  if (!isObject(patch) || typeof patch.name !== 'string') return [];
  const { name } = patch;
  return [AGREEMENTS.has(name) ? { registerOnly: true, ...patch, name } : { ...patch, name }];
};

export const normalizeTemplateFieldPatches = (list: unknown): FieldPatch[] =>
  Array.isArray(list) ? list.flatMap(toPatch) : [];

export const isForMode = ({ editOnly, registerOnly }: FieldPatch, mode: CardFormMode): boolean =>
  !(mode === 'register' ? editOnly : registerOnly);

export const mergePatches = (...lists: readonly FieldPatch[][]): FieldPatch[] =>
  normalizeTemplateFieldPatches(lists.reduce<readonly unknown[]>(mergeByName, []));

export function buildTemplateSchema({ fields, required }: FormTemplate, patches: readonly FieldPatch[]): JsonSchema {
  const names = [...new Set(normalizeTemplateFieldPatches(fields).map(({ name }) => name))];
  const wanted = new Set(required ?? names);
  const properties = new Map<string, JsonSchema>(
    names.map((name) => [name, getFieldSchema(name) ?? { type: 'string', default: '' }]),
  );
  for (const patch of patches) {
    if (patch.required === true) wanted.add(patch.name);
    if (patch.required === false) wanted.delete(patch.name);
    const property = properties.get(patch.name) ?? getFieldSchema(patch.name) ?? { type: 'string' };
    properties.set(patch.name, patch.schema ? mergeObject(property, patch.schema) : property);
  }
  return { type: 'object', required: [...wanted], properties: Object.fromEntries(properties) };
}

export function collectHiddenFieldNames({ fields }: FormTemplate, patches: readonly FieldPatch[]): Set<string> {
  const all = [...normalizeTemplateFieldPatches(fields), ...patches];
  const hidden = new Map(
    all.flatMap(({ name, hidden: isHidden }) => (typeof isHidden === 'boolean' ? [[name, isHidden]] : [])),
  );
  return new Set([...hidden].flatMap(([name, isHidden]) => (isHidden ? [name] : [])));
}

/** The first agreement of the form leads to the brand's terms; a form without one gets it. */
export function injectPolicyUrl(patches: readonly FieldPatch[], url: unknown): readonly FieldPatch[] {
  if (typeof url !== 'string' || !url) return patches;
  const link = { inputConfigs: { agreementConfig: { url } } };
  const index = patches.findIndex(({ name }) => AGREEMENTS.has(name));
  if (index >= 0) {
    return patches.map((patch, at) =>
      at === index ? { ...patch, field: { ...mergeObject(patch.field, link) } } : patch,
    );
  }
  const field: PlainObject = { ...mergeObject(getFieldUI('policy'), link) };
  return [...patches, { name: 'policy', registerOnly: true, required: true, field }];
}

/** One template of two; the second's word counts where both speak of a field. */
export function mergeFormTemplateDefinitions(first: FormTemplate, second: FormTemplate): FormTemplate {
  const entriesOf = ({ fields = [] }: FormTemplate) =>
    new Map(fields.flatMap((entry) => toPatch(entry).map(({ name }) => [name, entry] as const)));
  const merged = entriesOf(first);
  for (const [name, entry] of entriesOf(second)) {
    const below = merged.get(name);
    const asObject = (value: unknown) => (isObject(value) ? value : { name });
    merged.set(name, below === undefined ? entry : mergeObject(asObject(below), asObject(entry)));
  }
  return {
    fields: [...merged.values()],
    required: [...new Set([...(first.required ?? []), ...(second.required ?? [])])],
    params: mergeObject(first.params, second.params),
    config: mergeObject(first.config, second.config),
  };
}

/** What a card master says of its form: the name of a template, with or without changes to it. */
export interface TemplateContext {
  readonly name?: string;
  readonly fields: readonly FieldPatch[];
  readonly params: PlainObject;
  readonly config: PlainObject;
  /** Anything else that it wants to be different about the form. */
  readonly others: PlainObject;
}

const objectOr = (value: unknown): PlainObject => (isObject(value) ? value : {});

/** The settings may stand by themselves or inside a member `formTemplate`. */
export function readTemplateContext(stored: unknown): TemplateContext | null {
  if (!isObject(stored)) return null;
  const { formTemplate, fields, params, config, view: _, ...others } = stored;
  const inner = objectOr(formTemplate);
  return {
    name: asText(stored.name) ?? asText(inner.name),
    fields: normalizeTemplateFieldPatches(inner.fields ?? fields),
    params: { ...objectOr(params), ...objectOr(inner.params) },
    config: isObject(inner.config) ? inner.config : objectOr(config),
    others,
  };
}

type FormMaster = Partial<Pick<CardMaster, 'formTemplate' | 'forms'>>;

export const getFormTemplateName = (master: FormMaster | null | undefined): string | undefined =>
  asText(master?.formTemplate) ?? readTemplateContext(master?.formTemplate)?.name;

/** False where the brand wants nothing of its cards to be changed. */
export function hasCardEditForm(master: FormMaster | null | undefined): boolean {
  if (!master || getFormTemplateName(master) === 'none') return false;
  const view = master.forms?.find(({ name }) => name === 'edit')?.view;
  return !isObject(view) || !Array.isArray(view.elements) || view.elements.length > 0;
}
