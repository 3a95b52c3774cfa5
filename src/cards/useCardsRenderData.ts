/**
 * No screen uses this yet: the wallet makes the faces of its cards in `list/data/projection.ts`, and counts in
 * `list/data/useCardBadges.ts`.
 * Many cards at once, as their faces draw them, and what tells them apart or finds them.
 */
import { useMemo, useRef } from 'react';
import type { CardImageSources, CardRenderData } from '@/cards/face/types';
import { computeNeedsAttention } from '@/cards/flow/steps';
import type { CardBadgeCounts } from '@/cards/presentation/cardBadges';
import { getCardsInitials } from '@/cards/presentation/initials';
import { useCardMastersForCards } from '@/data/hooks/cardMasters';
import { useEffectiveCards } from '@/data/hooks/cards';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { getRegions } from '@/settings/installation/context';
import { getCardRenderData } from './face/renderData';
import { searchCards } from './list/data/order';
import { projectCard } from './list/data/projection';
import { findCardImageSources } from './useCardRenderData';

type Masters = ReadonlyMap<string, CardMaster>;
type Source = CardImageSources['source'];

function findImageSources(cards: readonly Card[], mastersById: Masters): ReadonlyMap<string, CardImageSources> {
  const known = new Map<string, Source>();
  /** Cards that show the same picture share its source, so that nobody takes it for another one. */
  const shared = (source: Source): Source => {
    if (!source) return undefined;
    if (!known.has(source.uri)) known.set(source.uri, source);
    return known.get(source.uri);
  };
  return new Map(
    cards.flatMap((card) => {
      const master = mastersById.get(card.masterId);
      if (!master) return [];
      const { source, preview, ...rest } = findCardImageSources(card, master);
      return [[card.id, { ...rest, source: shared(source), preview: shared(preview) }] as const];
    }),
  );
}

export const useCardImageSources = (cards: readonly Card[], mastersById: Masters) =>
  useMemo(() => findImageSources(cards, mastersById), [cards, mastersById]);

/** Null for a card that needs none. */
export const useCardsInitials = (cards: readonly Card[]) => useMemo(() => getCardsInitials(cards), [cards]);

interface Drawn {
  readonly version: string;
  readonly data: CardRenderData;
}

/** Fronts with their counts and initials. A card that looks as before keeps the very same object. */
export function useCardsRenderData(
  cards: readonly Card[],
  mastersById: Masters,
  initialsById: ReadonlyMap<string, string | null>,
  badgesById?: ReadonlyMap<string, CardBadgeCounts>,
): ReadonlyMap<string, CardRenderData> {
  const sources = useCardImageSources(cards, mastersById);
  const drawn = useRef<ReadonlyMap<string, Drawn>>(new Map());
  return useMemo(() => {
    const next = new Map<string, Drawn>();
    for (const card of cards) {
      const [master, image] = [mastersById.get(card.masterId), sources.get(card.id)];
      if (!master || !image) continue;
      const { unread, valid } = badgesById?.get(card.id)?.total ?? { unread: 0, valid: 0 };
      const userInitials = initialsById.get(card.id) ?? undefined;
      const links = [image.source?.uri, image.preview?.uri];
      const version = [card.modifiedAt?.getTime(), ...links, userInitials, unread, valid].join('|');
      const before = drawn.current.get(card.id);
      if (before?.version === version) {
        next.set(card.id, before);
        continue;
      }
      const face = getCardRenderData(card, master, image, false);
      const badge = { attention: computeNeedsAttention(card, master), unread, valid };
      next.set(card.id, { version, data: { ...face, front: { ...face.front, badge, userInitials } } });
    }
    drawn.current = next;
    return new Map([...next].map(([id, { data }]) => [id, data]));
  }, [cards, mastersById, sources, initialsById, badgesById]);
}

/** The cards that the words fit, as the wallet finds and orders them; all of them for no words. */
export const useCardSearch = (cards: readonly Card[], mastersById: Masters, query: string): readonly Card[] =>
  useMemo(() => {
    if (!query.trim()) return cards;
    const listed = cards.map((card) => projectCard(card, mastersById.get(card.masterId)));
    const found = searchCards(listed, query.trim(), getRegions());
    return found.flatMap(({ id }) => cards.find((card) => card.id === id) ?? []);
  }, [cards, mastersById, query]);

/** Of all that the wallet shows. */
export function useSearchCards(text: string): readonly Card[] {
  const cards = useEffectiveCards();
  const masters = useCardMastersForCards(cards);
  const [all, mastersById] = useMemo(
    () => [[...cards], new Map(masters.map((master) => [master.id, master]))] as const,
    [cards, masters],
  );
  return useCardSearch(all, mastersById, text);
}
