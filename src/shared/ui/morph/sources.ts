/**
 * The views that flights start from and land on again, by the id of what flies.
 *
 * Several may show the same card at once, say its row and a pop-up over it. The latest counts, and
 * when it goes, the one before it counts again: the card still finds its way home.
 */
import type { MorphRect, MorphView } from './context';

const sources = new Map<string, readonly MorphView[]>();
let lastSource: { readonly cardId: string; readonly rect: MorphRect } | null = null;

export function registerSource(id: string, view: MorphView): void {
  sources.set(id, [...(sources.get(id) ?? []).filter((known) => known !== view), view]);
}

export function unregisterSource(id: string, view: MorphView): void {
  const left = (sources.get(id) ?? []).filter((known) => known !== view);
  if (left.length > 0) sources.set(id, left);
  else sources.delete(id);
}

export const getSourceRef = (id: string): MorphView | undefined => sources.get(id)?.at(-1);

/** Where the last flight forward began: a row that has not moved since needs no preparation for the way back. */
export function setMorphSourceRect(cardId: string, rect: MorphRect): void {
  lastSource = { cardId, rect };
}

export const getMorphSourceRect = (cardId: string): MorphRect | null =>
  lastSource?.cardId === cardId ? lastSource.rect : null;
