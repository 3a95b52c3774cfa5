/** What tells one card from others that look the same: the initials of their holders, where those differ. */
import { getText } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import { isCustomCard } from '@/data/records/cards/cardMaster';
import { createInitialsFromDisplays } from '@/settings/person/initials';

interface Grouped {
  readonly id: string;
  /** Cards of one group look the same; one without a group looks like no other. */
  readonly group: string | undefined;
  readonly holder: string;
}

interface Sign {
  readonly initials: string | undefined;
  /** In its group, from 0. */
  readonly place: number;
}

/** A sign for each card that is not alone in its group. */
export function tellApart(cards: readonly Grouped[]): ReadonlyMap<string, Sign> {
  const groups = new Map<string, Grouped[]>();
  for (const card of cards) {
    if (card.group !== undefined) groups.set(card.group, [...(groups.get(card.group) ?? []), card]);
  }
  return new Map(
    [...groups.values()].flatMap((group) => {
      if (group.length < 2) return [];
      const initials = createInitialsFromDisplays(group.map(({ holder }) => holder));
      return group.map(({ id }, place) => [id, { initials: initials[place], place }] as const);
    }),
  );
}

type InitialledCard = Pick<Card, 'id' | 'masterId' | 'displayName' | 'formData'>;

/** A person's own cards are alike when they have the same name. */
function groupOf({ masterId, formData }: InitialledCard): string | undefined {
  if (!isCustomCard(masterId)) return masterId;
  const name = getText(formData, 'cardName');
  return name && `${masterId} ${name}`;
}

export function getCardsInitials(cards: readonly InitialledCard[]): ReadonlyMap<string, string | null> {
  const signs = tellApart(cards.map((card) => ({ id: card.id, group: groupOf(card), holder: card.displayName ?? '' })));
  return new Map(cards.map(({ id }) => [id, signs.get(id)?.initials ?? null]));
}
