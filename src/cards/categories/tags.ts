/** Brands tag their card masters with categories, from broad to narrow; people tag the cards that they make. */
import { logger } from '@/core/log/logger';
import type { Card } from '@/data/records/cards/card';
import { type CardMaster, isCustomCard } from '@/data/records/cards/cardMaster';
import type { Tag } from '@/data/records/shared';

const log = logger('categoryTags');

export type TaggedCard = Pick<Card, 'id' | 'masterId'> & { tags?: Pick<Tag, 'category'> | null };
export type TaggedMaster = Pick<CardMaster, 'id'> & { tags?: Pick<Tag, 'category'> | null };

/** Cards whose surplus tags are in the log already. */
const reported = new Set<string>();

function categoriesOf(tagged: { tags?: Pick<Tag, 'category'> | null } | null | undefined): string[] {
  return (tagged?.tags?.category ?? []).flatMap((tag) => tag?.trim().toLowerCase() || []);
}

function reportSurplus(card: TaggedCard, instanceTags: string[], masterTags: string[]): void {
  const extraneous = instanceTags.filter((tag) => !masterTags.includes(tag));
  if (extraneous.length === 0 || reported.has(card.id)) return;
  reported.add(card.id);
  const facts = { cardId: card.id, masterId: card.masterId, extraneous, instanceTags, masterTags };
  log.warn('non-Custom card has category tags not present on its master', facts);
}

/** In lower case, each once. Only a card that the person made counts with tags of its own. */
export function getCategoryTagsForCard(card?: TaggedCard | null, master?: TaggedMaster | null): string[] {
  const masterTags = categoriesOf(master);
  const ownTags = categoriesOf(card);
  if (isCustomCard(card?.masterId)) return [...new Set([...masterTags, ...ownTags])];
  if (card) reportSurplus(card, ownTags, masterTags);
  return [...new Set(masterTags)];
}
