import { useSyncExternalStore } from 'react';
import { inBrowser } from '../host';
import type { Edge, OwnColors, UseForcedGround } from './types';

export const ownColors: OwnColors & { forcedColorAdjust: string } = { forcedColorAdjust: 'none' };
/** It takes no room, as a border would. */
export const edge: Edge = { outlineWidth: 1, outlineStyle: 'solid', outlineColor: 'transparent' };

/** By the second one browsers tell the ground that people have chosen. */
const queries = inBrowser
  ? ['(forced-colors: active)', '(prefers-color-scheme: dark)'].map((query) => matchMedia(query))
  : [];
const [forced, dark] = queries;

function follow(onChange: () => void): () => void {
  for (const query of queries) query.addEventListener('change', onChange);
  return () => {
    for (const query of queries) query.removeEventListener('change', onChange);
  };
}

const readGround = () => (forced?.matches ? (dark?.matches ? 'dark' : 'light') : null);

export const useForcedGround: UseForcedGround = () => useSyncExternalStore(follow, readGround, readGround);
