import type { PageSnapping } from './types';

// React Native's styles don't know how a page's elements snap.
const page = { flexShrink: 0, scrollSnapAlign: 'center', scrollSnapStop: 'always' } as const;
const scroller = { flexGrow: 0, scrollSnapType: 'x mandatory' } as const;

/** The browser finds the places by itself. */
export const pageSnapping: PageSnapping = { page, scrollTo: () => ({ style: scroller }) };
