/** Finds cards by the beginnings of the words that belong to them. */
import { getText } from '@/core/util/objects';
import { cleanStringForRegex, withoutAccents } from '@/core/util/text';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { FaceCard } from './types';

export const getCardMasterKeywordTags = (master: Partial<CardMaster> | null | undefined): string[] =>
  (master?.tags?.keyword ?? []).flatMap((keyword) => keyword || []);

/** As stored, not translated: people type the name that they know. */
export function buildCardSearchTags(card: Partial<FaceCard>, master: Partial<CardMaster>): string {
  const names = [master.name, master.brand?.long, master.brand?.short, card.displayName, card.number];
  return [...getCardMasterKeywordTags(master), ...names, getText(card.formData, 'cardName')].filter(Boolean).join(',');
}

/**
 * Letters may stand doubled in the text. A run of one letter becomes one part of the pattern: as
 * many parts as letters would try all ways to share the text's run among them.
 */
const patternOf = (word: string): string =>
  word.replace(/(.)\1*/gsu, (run, letter: string) => `${letter}{${run.length / letter.length},}`);

/** Each word of the query begins a word of the text, in any order. Without either there is nothing to sort out. */
export function matchesSearchQuery(text: string | null | undefined, query: string | null | undefined): boolean {
  if (!text || !query) return true;
  const words = cleanStringForRegex(withoutAccents(query).trim()).toLowerCase().split(' ').filter(Boolean);
  const plain = withoutAccents(text);
  return words.every((word) => new RegExp(`(?:^|[^a-z])${patternOf(word)}`, 'iu').test(plain));
}
