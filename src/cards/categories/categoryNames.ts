/** Names of categories: card masters carry the translations of their own tags. */
import { globalI18nManager } from '@/core/i18n/manager';
import { resolveGlobalize } from '@/core/i18n/translateEntity';
import { logger } from '@/core/log/logger';
import { getValue, isObject } from '@/core/util/objects';
import { formatSnakeKebabToTitle } from '@/core/util/text';
import type { TaggedMaster } from './tags';

const log = logger('clustering');

export type NamingMaster = TaggedMaster & { globalize?: object | null };
/** Card masters of any brand that carry at least one of the tags. */
export type FindMastersBySlugs = (slugs: string[]) => Iterable<NamingMaster>;

/** Languages and slugs whose lack is in the log already. */
const reported = new Set<string>();

function readNames(names: Map<string, string>, slugs: readonly string[], masters: Iterable<NamingMaster>): void {
  for (const master of masters) {
    const unnamed = slugs.filter((slug) => !names.has(slug) && master.tags?.category.includes(slug));
    if (unnamed.length === 0) continue;
    const { translations, langKey } = resolveGlobalize(master) ?? {};
    const translated = getValue(translations, `${langKey}.tags.category`);
    for (const slug of unnamed) {
      const name = isObject(translated) ? translated[slug] : undefined;
      if (typeof name === 'string' && name && name !== slug) names.set(slug, name);
    }
  }
}

function spelledOut(slug: string): string {
  const lang = globalI18nManager.getCurrentLanguage();
  const key = `${lang} ${slug}`;
  if (!reported.has(key)) log.warn('no globalize for slug — corpus/backend contract violation', { tag: slug, lang });
  reported.add(key);
  return formatSnakeKebabToTitle(slug);
}

/** Asks for other masters only when the person's own don't name a slug. */
export function nameCategories(
  slugs: readonly string[],
  masters: Iterable<NamingMaster>,
  findMastersBySlugs?: FindMastersBySlugs,
): (slug: string) => string {
  const names = new Map<string, string>();
  readNames(names, slugs, masters);
  const unnamed = slugs.filter((slug) => !names.has(slug));
  if (unnamed.length > 0 && findMastersBySlugs) readNames(names, unnamed, findMastersBySlugs(unnamed));
  return (slug) => names.get(slug) ?? spelledOut(slug);
}
