import { useRef, useState } from 'react';
import { indexOfPage, type Page, reconcilePages } from '../lists/pages';

interface Shown<Item extends Page> {
  /** What the pages were made of. */
  readonly source: readonly Item[];
  readonly pages: readonly Item[];
  readonly index: number;
  /** Asked for, and not here yet. */
  readonly target?: string;
  readonly asked?: string;
}

interface PagesOptions {
  /** The route's own wish. */
  readonly asked?: string;
  /** Somebody uses what is on the page: nothing moves until that is over. */
  readonly isBusy: boolean;
}

/** The pages in the order in which the person found them, whatever happens to the offers meanwhile. */
export function usePages<Item extends Page>(source: readonly Item[], { asked, isBusy }: PagesOptions) {
  const [shown, setShown] = useState<Shown<Item>>({ source: [], pages: [], index: 0, target: asked, asked });
  let next = shown;
  if (asked !== next.asked) next = { ...next, asked, target: asked };
  if (!isBusy) {
    if (source !== next.source) {
      // Keeps the order in which pages are shown; the first ones come in the order of `source`.
      const { pages, index } = reconcilePages(next.pages, source, next.index);
      next = { ...next, source, pages, index };
    }
    const found = indexOfPage(next.pages, next.target);
    if (found >= 0) next = { ...next, index: found, target: undefined };
  }
  if (next !== shown) setShown(next);
  const { pages, index } = next;
  return {
    pages,
    index,
    /** By its place among these pages. One that has gone since is not gone to. */
    select: (place: number) =>
      setShown((current) => {
        const found = current.pages.findIndex(({ key }) => key === pages[place]?.key);
        return found < 0 ? current : { ...current, index: found };
      }),
    /** As soon as it is here. */
    ask: (target: string) => setShown((current) => ({ ...current, target })),
  };
}

/** Where a list begins that opens at an offer, alone or in a pile; with the first one where there is none such. */
export function useOfferNavigation<List>(pages: readonly Page[], { offerId }: { readonly offerId?: string }) {
  const listRef = useRef<List>(null);
  return { initialIndex: Math.max(0, indexOfPage(pages, offerId)), listRef };
}
