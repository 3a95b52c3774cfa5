/**
 * The pages of a pager that shows piles of like things. They hold ids alone, because an offer can be
 * deleted while it is on the screen.
 */
export interface Page {
  /** The one on top. */
  readonly id: string;
  /** All of them, the one on top first. */
  readonly ids: readonly string[];
  /** Stays the same while a pile gets smaller, so that the person sees it happen. */
  readonly key: string;
}

export function pageOf(members: ReadonlyArray<{ readonly id: string }>): Page {
  const ids = members.map(({ id }) => id);
  return { id: ids[0] ?? '', ids, key: ids.join('+') };
}

export const indexOfPage = (pages: readonly Page[], id: string | undefined): number =>
  pages.findIndex(({ ids }) => id !== undefined && ids.includes(id));

interface Reconciled<Item extends Page> {
  readonly pages: readonly Item[];
  readonly index: number;
}

/**
 * The pages as they are now, in the order in which the person sees them: what a pile has lost
 * follows it, what is new comes last, and the page in front stays in front.
 */
export function reconcilePages<Item extends Page>(
  shown: readonly Item[],
  next: readonly Item[],
  current: number,
): Reconciled<Item> {
  const pageWith = new Map(next.flatMap((page) => page.ids.map((id) => [id, page] as const)));
  const left = new Set(next);
  const pages: Item[] = [];
  let index = 0;
  for (const [position, { id, ids, key }] of shown.entries()) {
    if (position === current) {
      const joined = indexOfPage(pages, id);
      index = joined >= 0 ? joined : pages.length;
    }
    const parts = [...new Set(ids.flatMap((id) => pageWith.get(id) ?? []))]
      .filter((page) => left.delete(page))
      .sort((one, other) => next.indexOf(one) - next.indexOf(other));
    pages.push(...parts.map((page, place) => (place === 0 ? { ...page, key } : page)));
  }
  pages.push(...left);
  const isSame = JSON.stringify(pages) === JSON.stringify(shown);
  return { pages: isSame ? shown : pages, index: Math.max(0, Math.min(index, pages.length - 1)) };
}
