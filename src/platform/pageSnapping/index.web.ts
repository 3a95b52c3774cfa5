import type { PageSnapping } from './types';

// React Native's styles don't know how a page's elements snap.
const page = { flexShrink: 0, scrollSnapAlign: 'center', scrollSnapStop: 'always' } as const;
const scroller = { flexGrow: 0, scrollSnapType: 'x mandatory' } as const;

/** For what keys lead to: the browser alone moves it no further than into view, from where its page snaps back. */
function goToFocus({ target }: FocusEvent): void {
  if (target instanceof HTMLElement && target.matches(':focus-visible')) {
    target.scrollIntoView({ inline: 'center', block: 'nearest' });
  }
}

/** The browser finds the places by itself. */
export const pageSnapping: PageSnapping = {
  page,
  scrollTo: () => ({ style: scroller, onFocus: ({ nativeEvent }) => goToFocus(nativeEvent as unknown as FocusEvent) }),
};
