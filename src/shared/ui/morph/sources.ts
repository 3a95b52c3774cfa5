/**
 * The views at both ends of flights, by the id of what flies: those that it starts from and lands on again, and
 * those that it goes to.
 *
 * Several may show the same card at once, say its row and a pop-up over it. The latest counts, and
 * when it goes, the one before it counts again: the card still finds its way home.
 */
import type { MorphRect, MorphView } from './context';

class Views {
  private readonly known = new Map<string, readonly MorphView[]>();

  readonly register = (id: string, view: MorphView): void => {
    this.known.set(id, [...this.without(id, view), view]);
  };

  readonly unregister = (id: string, view: MorphView): void => {
    const left = this.without(id, view);
    if (left.length > 0) this.known.set(id, left);
    else this.known.delete(id);
  };

  readonly get = (id: string): MorphView | undefined => this.known.get(id)?.at(-1);

  private readonly without = (id: string, view: MorphView): readonly MorphView[] =>
    (this.known.get(id) ?? []).filter((known) => known !== view);
}

export const { register: registerSource, unregister: unregisterSource, get: getSourceRef } = new Views();
export const { register: registerTarget, unregister: unregisterTarget, get: getTargetRef } = new Views();

let lastSource: { readonly cardId: string; readonly rect: MorphRect } | null = null;

/** Where the last flight forward began: a row that has not moved since needs no preparation for the way back. */
export function setMorphSourceRect(cardId: string, rect: MorphRect): void {
  lastSource = { cardId, rect };
}

export const getMorphSourceRect = (cardId: string): MorphRect | null =>
  lastSource?.cardId === cardId ? lastSource.rect : null;

export function clearMorphSourceRect(): void {
  lastSource = null;
}
