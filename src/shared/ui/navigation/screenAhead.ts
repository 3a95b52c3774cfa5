/**
 * Screens that are drawn out of sight before anybody asks for them, because drawing them takes so long that people
 * would have to wait (`useScreenAhead`).
 */
import { getField, getText, type PlainObject } from '@/core/util/objects';

export interface ScreenAhead {
  /** One of the root navigator's routes, with `getScreenAheadId` as its `getId`. */
  readonly name: string;
  /** Only who asks for a screen with the same `ahead` gets the one that is there. */
  readonly params: PlainObject & { readonly ahead: string };
  /** The type of its records. */
  readonly shows: string;
}

export const getScreenAheadId = ({ params }: { readonly params?: object }): string | undefined =>
  getText(params, 'ahead');

/** Asked of the navigator's state. */
export const isDrawnAhead = (state: object, routeKey: string): boolean =>
  (getField(state, 'preloadedRoutes', 'list') ?? []).some((route) => getText(route, 'key') === routeKey);
