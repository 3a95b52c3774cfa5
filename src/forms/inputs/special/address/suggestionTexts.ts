/** What a list of suggestions says of each: its name, and where that is, without what all of them have in common. */
import type { AddressSuggestion } from '@/location/geocoding/types';

export interface ShownSuggestion extends AddressSuggestion {
  readonly display: string;
  readonly area: string;
}

/** "10, Hill Street, Singapore" has two: a number says nothing without its street. */
function termsOf(description: string): readonly string[] {
  const terms = description
    .split(',')
    .map((term) => term.trim())
    .filter(Boolean);
  const [first = '', second, ...rest] = terms;
  return second === undefined || /\p{L}/u.test(first) ? terms : [`${first}, ${second}`, ...rest];
}

function countCommonEnd(lists: ReadonlyArray<readonly string[]>): number {
  const [first = [], ...others] = lists;
  // What is said of one alone can't be left out for being said of all.
  if (others.length === 0) return 0;
  const fromEnd = (terms: readonly string[], place: number) => terms.at(-1 - place)?.toLowerCase();
  const isShared = (place: number) => others.every((terms) => fromEnd(terms, place) === fromEnd(first, place));
  const end = first.findIndex((_, place) => !isShared(place));
  return end < 0 ? first.length : end;
}

export function withTexts(suggestions: readonly AddressSuggestion[]): readonly ShownSuggestion[] {
  const lists = suggestions.map(({ description }) => termsOf(description));
  const common = countCommonEnd(lists);
  return suggestions.map((suggestion, index) => {
    const { structuredFormatting, description } = suggestion;
    if (structuredFormatting?.mainText) {
      return { ...suggestion, display: structuredFormatting.mainText, area: structuredFormatting.secondaryText ?? '' };
    }
    const terms = lists[index] ?? [];
    const own = terms.slice(0, Math.max(1, terms.length - common));
    const area = own.length > 1 ? own.at(-1) : '';
    return { ...suggestion, display: own.slice(0, area ? -1 : undefined).join(', ') || description, area: area ?? '' };
  });
}
