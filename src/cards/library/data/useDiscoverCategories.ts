import { useMemo } from 'react';
import { translateEntity } from '@/core/i18n/translateEntity';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getPartyServices } from '@/core/services';
import { isObject } from '@/core/util/objects';
import type { Affinities } from '@/settings/installation/context';
import type { DiscoverCategory } from '../ranking/affinity';

const isText = (value: unknown): value is string => typeof value === 'string' && value !== '';

function readCategory(value: unknown): DiscoverCategory[] {
  if (!isObject(value) || !isText(value.key)) return [];
  const title = [translateEntity<unknown>(value, 'title'), value.title].find(isText) ?? value.key;
  return [{ key: value.key, title, tags: Array.isArray(value.tags) ? value.tags.filter(isText) : [] }];
}

/** As the settings have them now, with their titles in the language of the app. */
export function readDiscoverCategories(): DiscoverCategory[] {
  const categories = getPartyServices().settingsService.getDiscover('categories');
  return Array.isArray(categories) ? categories.flatMap(readCategory) : [];
}

/** Whether people may add cards of their own. */
export const isCustomCardOffered = (): boolean =>
  getPartyServices().settingsService.getDiscover('enableCustom') === true;

/** What the person cares for most comes first. */
export function useDiscoverCategories(affinities: Affinities): readonly DiscoverCategory[] {
  const { currentLanguage } = useTranslation();
  return useMemo(() => {
    const { compare } = new Intl.Collator(currentLanguage);
    const affinityOf = ({ key }: DiscoverCategory) => affinities[key] ?? 0;
    return readDiscoverCategories().sort(
      (one, other) => affinityOf(other) - affinityOf(one) || compare(one.title, other.title),
    );
  }, [currentLanguage, affinities]);
}
