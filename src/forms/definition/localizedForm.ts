/** Lays one form over another: a brand's changes over a template, a translation over a form. */
import { resolveGlobalize } from '@/core/i18n/translateEntity';
import { isObject, mergeObject, type PlainObject } from '@/core/util/objects';

const nameOf = (entry: unknown): unknown => (isObject(entry) ? entry.name : undefined);

/**
 * Entries of the same name merge where the base has them, others follow. A bare name is an entry
 * without one: it matches nothing.
 */
export function mergeByName(base: readonly unknown[] = [], patch: readonly unknown[] = []): readonly unknown[] {
  if (patch.length === 0) return base;
  if (base.length === 0) return patch;
  const patches = new Map(patch.filter(isObject).map((entry) => [entry.name, entry]));
  const known = new Set(base.map(nameOf).filter(Boolean));
  return [
    ...base.map((entry) => {
      const over = isObject(entry) && entry.name ? patches.get(entry.name) : undefined;
      return isObject(entry) && over ? mergeObject(entry, over) : entry;
    }),
    ...patch.filter((entry) => !known.has(nameOf(entry))),
  ];
}

const elementsOf = (view: unknown): readonly unknown[] | undefined =>
  isObject(view) && Array.isArray(view.elements) ? view.elements : undefined;

export function mergeForms<Form extends object>(form: Form & { readonly view?: unknown }, patch: PlainObject): Form {
  const { view, ...others } = patch;
  const merged = mergeObject(form, others);
  if (!isObject(view)) return merged;
  const elements = mergeByName(elementsOf(form.view), elementsOf(view));
  return { ...merged, view: { ...(isObject(form.view) ? form.view : {}), ...view, elements } };
}

/** The form in a language, if it was translated into it. */
export function applyLocalizedTemplate<Form extends object>(form: Form, language: string): Form {
  const { translations = {}, langKey = '' } = resolveGlobalize(form, language) ?? {};
  const entry = translations[langKey];
  if (!isObject(entry)) return form;
  const { globalize: _, ...plain } = { globalize: undefined, ...form };
  return mergeForms(plain as Form, entry);
}
