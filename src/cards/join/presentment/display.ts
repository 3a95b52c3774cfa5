/** How a card program presents itself to people who don't have its card yet. */
import { translateEntity } from '@/core/i18n/translateEntity';
import { toPlainObject } from '@/data/records/base/stringified';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { CardMasterBrand, Highlight } from '@/data/records/cards/cardMasterParts';

export interface Display {
  readonly title: string;
  readonly description?: string;
  readonly highlights: readonly Highlight[];
  readonly heroImages: readonly string[];
}

export type Presented = Pick<CardMaster, 'name' | 'description' | 'brand' | 'discover' | 'benefits' | 'images'>;

const orNothing = <T>(list: Iterable<T> | undefined): T[] => [...(list ?? [])];

/** Copies only: the screen keeps them while the records change. */
export function extractDisplay(master: Presented): Display {
  const brand = translateEntity<CardMasterBrand>(master, 'brand') ?? master.brand;
  const preview = master.discover?.preview;
  const highlights = orNothing(preview?.highlights);
  const heroImages = orNothing(preview?.heroImages);
  return {
    title: brand?.short || brand?.long || translateEntity<string>(master, 'name') || master.name || '',
    description:
      preview?.description ||
      preview?.headline ||
      translateEntity<string>(master, 'description') ||
      master.description ||
      undefined,
    highlights: (highlights.length > 0 ? highlights : orNothing(master.benefits))
      .filter((highlight) => highlight?.benefit)
      .map(toPlainObject),
    heroImages: heroImages.length > 0 ? heroImages : orNothing(master.images).map(({ front }) => front ?? ''),
  };
}
