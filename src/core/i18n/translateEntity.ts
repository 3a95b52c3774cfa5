/**
 * Server records carry translations of their own fields in `globalize`. A field is taken from the
 * asked language, then from the record's default language, then from the record itself.
 */
import { globalI18nManager } from './manager';

export interface ResolvedTranslations {
  translations: Readonly<Record<string, unknown>>;
  /** The member of the asked language, or of the nearest related one. */
  langKey?: string;
  defaultLangKey?: string;
}

type Entity = object | null | undefined;

const member = (source: unknown, key: string | undefined): unknown =>
  typeof source === 'object' && source !== null && key !== undefined ? Reflect.get(source, key) : undefined;

const isPresent = (value: unknown): boolean => value !== undefined && value !== null;

function readTranslations(stored: unknown): Readonly<Record<string, unknown>> | undefined {
  try {
    const value: unknown = typeof stored === 'string' ? JSON.parse(stored) : stored;
    return typeof value === 'object' && value !== null ? { ...value } : undefined;
  } catch {
    return undefined;
  }
}

export function resolveGlobalize(
  entity: Entity,
  language = globalI18nManager.getCurrentLanguage(),
): ResolvedTranslations | undefined {
  const globalize = member(entity, 'globalize');
  const translations = readTranslations(member(globalize, 't'));
  if (!translations) return undefined;

  const target = language.toLowerCase();
  const fallback = String(member(globalize, 'default') ?? '').toLowerCase();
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

/** The caller knows what kind of value the field holds. */
export function resolveField<Value = string>(
  resolved: ResolvedTranslations | undefined,
  entity: Entity,
  field: string,
): Value | undefined {
  const { translations, langKey, defaultLangKey } = resolved ?? {};
  const value = [langKey, defaultLangKey].map((key) => member(member(translations, key), field)).find(isPresent);
  return (value ?? member(entity, field)) as Value | undefined;
}

/** A value inside a translated field ("levels", the level's index, "name"); the caller falls back itself. */
export function resolveNestedField<Value = string>(
  resolved: ResolvedTranslations | undefined,
  field: string,
  key1: string | number,
  key2: string,
): Value | undefined {
  const { translations, langKey, defaultLangKey } = resolved ?? {};
  return [langKey, defaultLangKey]
    .map((key) => member(member(member(member(translations, key), field), String(key1)), key2))
    .find(isPresent) as Value | undefined;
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
