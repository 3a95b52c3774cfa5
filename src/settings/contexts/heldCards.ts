/** What the cards that a person holds say of their tastes. */
import { type Card, CardQuery } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Database } from '@/platform/database/types';
import { type BrandGain, type CategoryTags, categoriesOf } from './affinities';
import { resolveBrandKey } from './brandKey';

/** What one card adds to its category and its brand. */
export const CARD_WEIGHT = 2;

/** Each card master once, in the order met. */
export function heldMasterIds(database: Database, personId: string): string[] {
  const cards = database.objects<Card>('Card');
  const held = cards.filtered(CardQuery.held).filtered('personId == $0', personId);
  return [...new Set(held.flatMap(({ masterId }) => masterId || []))];
}

/** The masters themselves may still be on their way from the server: `found` tells how many are here. */
export function countMasters(database: Database, masterIds: readonly string[], known: CategoryTags) {
  const categories = new Map<string, number>();
  const brands = new Map<string, BrandGain>();
  let categorised = 0;
  let found = 0;
  for (const masterId of masterIds) {
    const master = database.objectForPrimaryKey<CardMaster>('CardMaster', masterId);
    if (!master) continue;
    found += 1;
    const keys = categoriesOf(known, master.tags?.category ?? []);
    if (keys.size) categorised += 1;
    for (const key of keys) categories.set(key, (categories.get(key) ?? 0) + CARD_WEIGHT);
    const brandKey = resolveBrandKey(master.brand);
    if (!brandKey) continue;
    const { score, interactions } = brands.get(brandKey) ?? { score: 0, interactions: 0 };
    brands.set(brandKey, { score: score + CARD_WEIGHT, interactions: interactions + 1 });
  }
  return { categories, brands, categorised, found };
}
