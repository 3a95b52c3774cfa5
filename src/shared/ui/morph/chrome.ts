/**
 * The card list's header and the floating tab bar during flights. A card that lies partly under
 * them would jump in front of them when its ghost takes off, and behind them when it lands. So they
 * leave with such a card, and come back once it is home.
 */

import { makeMutable, withSpring } from 'react-native-reanimated';
import { tabBarRegistry } from '@/shared/ui/tabBar/tabBarRegistry';
import { ESSENTIAL_MOTION, SPRING_CHROME_HIDE, SPRING_CHROME_SHOW } from '@/shared/ui/theme/motion';
import type { MorphRect } from './context';

/** The header's offset at which it counts as fully hidden. */
export const CHROME_HIDE_OFFSET = 108;
/** Scroll positions up to here count as the top of the list. */
export const CHROME_TOP_DEAD_ZONE = 10;

/** The header's offset by flights and by scrolling, 0 to `CHROME_HIDE_OFFSET`; the larger one is drawn. */
export const headerSuppress = makeMutable(0);
export const scrollHeaderOffset = makeMutable(0);

const SUPPRESSOR = 'morph';

/** Window coordinates of the edges between which cards are seen whole. */
export interface ChromeBounds {
  readonly headerBottom: number;
  readonly tabBarTop: number;
  readonly tabBarHiddenByScroll?: boolean;
}

export interface MorphChromeActions {
  readonly hideHeader: boolean;
  readonly hideTabBar: boolean;
  /** There was no bar to be seen, and none may come up before the element is home. */
  readonly markNoTabBar: boolean;
}

const NOTHING: MorphChromeActions = { hideHeader: false, hideTabBar: false, markNoTabBar: false };
/** A bar of which no more than this looks over the edge is out of sight. */
const EDGE = 5;

export function decideMorphChromeActions(
  rect: MorphRect | null,
  bounds: ChromeBounds | undefined,
  screenHeight: number,
): MorphChromeActions {
  if (!rect || !bounds) return NOTHING;
  const { headerBottom, tabBarTop, tabBarHiddenByScroll = false } = bounds;
  return {
    hideHeader: rect.y < headerBottom,
    hideTabBar: tabBarHiddenByScroll || rect.y + rect.height > tabBarTop,
    markNoTabBar: tabBarHiddenByScroll || tabBarTop >= screenHeight - EDGE,
  };
}

let hidden = NOTHING;

const essential = <Spring extends object>(spring: Spring) => ({ ...spring, reduceMotion: ESSENTIAL_MOTION });

function showHeader(): void {
  if (hidden.hideHeader) headerSuppress.value = withSpring(0, essential(SPRING_CHROME_SHOW));
}

/** The card takes off from the list. */
export function hideChrome(actions: MorphChromeActions): void {
  if (actions.hideHeader) headerSuppress.value = withSpring(CHROME_HIDE_OFFSET, essential(SPRING_CHROME_HIDE));
  else showHeader();
  hidden = actions;
  keepTabBarAway();
}

/** The card is on its way back: the list gets the focus, and with it the bar, before the card has landed. */
export function keepTabBarAway(): void {
  if (hidden.hideTabBar || hidden.markNoTabBar) tabBarRegistry.suppress(SUPPRESSOR);
}

/** The opened screen has no bar anyway, and whoever leaves it for another tab must find one there. */
export const giveTabBarBack = (): void => tabBarRegistry.unsuppress(SUPPRESSOR);

/** Shows what flights have hidden. The list calls it when it is in front again, however that came about. */
export function releaseMorphSuppression(): void {
  showHeader();
  hidden = NOTHING;
  giveTabBarBack();
}
