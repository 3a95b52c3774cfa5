import type { UnderLayers } from './types';

/** The screens that others may lie over and still see through. */
const seeThrough = new Set<string>();

const isOver = (key: string, routes: readonly { readonly key: string }[]): boolean => {
  const place = routes.findIndex((route) => route.key === key);
  return routes.slice(0, place < 0 ? undefined : place).some((route) => seeThrough.has(route.key));
};

/**
 * The system shows a modal screen over all else, also over the app's own dialogs, unless it is a contained one; and a
 * card under any modal, also one that was there before.
 */
export const underLayers: UnderLayers = (options) => (given) => {
  const { presentation = 'card', ...others } = typeof options === 'function' ? options(given) : options;
  const { key } = given.route;
  if (/transparent/i.test(presentation)) {
    seeThrough.add(key);
    return { ...others, presentation: 'containedTransparentModal' };
  }
  return { ...others, presentation: isOver(key, given.navigation.getState().routes) ? 'containedModal' : 'card' };
};
