import { getText } from '@/core/util/objects';
import type { CardMaster } from '@/data/records/cards/cardMaster';

interface PlaceWords {
  readonly category: string;
  readonly plural: string;
}

/** What the brand calls its places, wherever they are shown for one of its cards: its widget of them says it. */
export function placeWordsOf({ widgets }: Partial<Pick<CardMaster, 'widgets'>>): PlaceWords | undefined {
  const own = widgets?.find(({ kind }) => kind === 'place');
  return (
    own && { category: getText(own.param, 'category') || 'place', plural: getText(own.param, 'plural') || 'places' }
  );
}
