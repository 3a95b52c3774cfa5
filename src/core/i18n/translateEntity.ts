/**
 * Server records carry translations of their own fields in `globalize`. A field is taken from the
 * asked language, then from the record's default language, then from the record itself.
 */
import { getValue, parseJson } from '@/core/util/objects';
import { globalI18nManager } from './manager';

type Translations = Readonly<Record<string, unknown>>;

interface ResolvedTranslations {
  translations: Translations;
  /** The member of the asked language, or of the nearest related one. */
  langKey?: string;
  defaultLangKey?: string;
}

type Entity = object | null | undefined;

function readTranslations(stored: unknown): Translations | undefined {
  const value = typeof stored === 'string' ? parseJson(stored) : stored;
  return typeof value === 'object' && value !== null ? { ...value } : undefined;
}

/** What a record's text was last read as: a list asks each program for several names, once for each of its cards. */
const known = new WeakMap<object, { readonly stored: string; readonly translations: Translations | undefined }>();

function translationsOf(entity: Entity): Translations | undefined {
  const stored = getValue(entity, 'globalize.t');
  if (!entity || typeof stored !== 'string') return readTranslations(stored);
  const before = known.get(entity);
  if (before?.stored === stored) return before.translations;
  const translations = readTranslations(stored);
  known.set(entity, { stored, translations });
  return translations;
}

export function resolveGlobalize(
  entity: Entity,
  language = globalI18nManager.getCurrentLanguage(),
): ResolvedTranslations | undefined {
  const translations = translationsOf(entity);
  if (!translations) return undefined;

  const target = language.toLowerCase();
  const fallback = String(getValue(entity, 'globalize.default') ?? '').toLowerCase();
  const keys = Object.keys(translations);
  const keyOf = (isWanted: (code: string) => boolean) => keys.find((key) => isWanted(key.toLowerCase()));
  return {
    translations,
    langKey:
      keyOf((code) => code === target) ??
      keyOf((code) => code.startsWith(`${target}-`) || target.startsWith(`${code}-`)),
    defaultLangKey: fallback && fallback !== target ? keyOf((code) => code === fallback) : undefined,
  };
}

/** The asked language's value at a path, else that of the record's default language. */
function findTranslation(resolved: ResolvedTranslations | undefined, path: string): unknown {
  if (!resolved) return undefined;
  const { translations, langKey, defaultLangKey } = resolved;
  const valueIn = (key: string | undefined) => (key ? getValue(translations, `${key}.${path}`) : undefined);
  return valueIn(langKey) ?? valueIn(defaultLangKey) ?? undefined;
}

/** The caller knows what kind of value the field holds. */
export function resolveField<Value = string>(
  resolved: ResolvedTranslations | undefined,
  entity: Entity,
  field: string,
): Value | undefined {
  return (findTranslation(resolved, field) ?? getValue(entity, field)) as Value | undefined;
}

/** A value inside a translated field ("levels", the level's index, "name"); the caller falls back itself. */
export function resolveNestedField<Value = string>(
  resolved: ResolvedTranslations | undefined,
  field: string,
  key1: string | number,
  key2: string,
): Value | undefined {
  return findTranslation(resolved, `${field}.${key1}.${key2}`) as Value | undefined;
}

export const translateEntity = <Value = string>(entity: Entity, field: string, language?: string): Value | undefined =>
  entity ? resolveField<Value>(resolveGlobalize(entity, language), entity, field) : undefined;

export function translateEntityFields<Field extends string>(
  entity: Entity,
  fields: readonly Field[],
  language?: string,
): Partial<Record<Field, unknown>> {
  if (!entity) return {};
  const resolved = resolveGlobalize(entity, language);
  const entries = fields.map((field) => [field, resolveField<unknown>(resolved, entity, field)]);
  return Object.fromEntries(entries) as Partial<Record<Field, unknown>>;
}
