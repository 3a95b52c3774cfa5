/** Which brands' cards welcome a newcomer: the country's own first, then those at home everywhere. */
import { getCountry } from '@/core/locale/locale';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Database } from '@/platform/database/types';
import { imageCache } from '@/platform/imageCache';

export const WELCOME_CARD_LIMIT = 18;

const SHOWN = 'visible == true AND discover.enabled == true';
const EVERYWHERE = 'discover.regions.@count == 0';

/** Addresses of their pictures. */
export function getWelcomeCardImages(database: Database, country: string, limit = WELCOME_CARD_LIMIT): string[] {
  const find = (where: string, ...values: unknown[]) =>
    database
      .objects<CardMaster>('CardMaster')
      .filtered(SHOWN)
      .filtered(where, ...values)
      .sorted([
        ['discover.popularityScore', true],
        ['userCount', true],
        ['modifiedAt', true],
      ]);
  const images: string[] = [];
  const take = (masters: Iterable<CardMaster>, most: number): void => {
    for (const { images: faces } of masters) {
      if (images.length >= most) return;
      const image = faces[0]?.thumbnail || faces[0]?.front;
      if (image) images.push(image);
    }
  };
  take(find('ANY discover.regions.country == $0', country), Math.ceil(limit / 3));
  take(find(EVERYWHERE), limit);
  return images;
}

export const getWelcomeCardImagesForLocale = (database: Database): string[] =>
  getWelcomeCardImages(database, getCountry());

/** So that the wall of cards stands there at once. */
export function prefetchWelcomeCards(database: Database): void {
  for (const image of getWelcomeCardImagesForLocale(database)) void imageCache.prefetch(image);
}
