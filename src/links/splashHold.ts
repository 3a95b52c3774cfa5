/** Keeps the splash over the screens that a launch passes through, until its target can be seen. */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getText } from '@/core/util/objects';
import { isDeepLinkTransitionActive, setDeepLinkTransitionPending, setDirectNavTarget } from './deepLinkTransition';
import type { NavigationRequest } from './navigationRequest';
import type { FoundTarget } from './target/findTarget';

/** They open nothing over their card. */
const ON_THE_CARD: ReadonlySet<string> = new Set(['wifi', 'checkin', 'action']);

/** The tabs are what lies under the splash anyway. */
export function holdSplashFor({ route, params }: NavigationRequest): void {
  const isTab = route === 'MainApp' && getText(params, 'screen') !== 'Library';
  if (!isTab) setDeepLinkTransitionPending(true);
}

/** To what of a card a launch leads, as soon as that is known. What is still on its way may take seconds. */
export function aimSplash({ cardId, widget, kind = '', isThere }: FoundTarget): void {
  if (!isDeepLinkTransitionActive()) return;
  if (!cardId && !isThere) endSplashHold();
  else if (isThere && widget && !ON_THE_CARD.has(kind)) setDirectNavTarget('widget', cardId, widget);
  else setDirectNavTarget('screen', cardId);
}

/** Whatever has come of it, nobody waits any longer. */
export function endSplashHold(): void {
  if (!isDeepLinkTransitionActive()) return;
  setDeepLinkTransitionPending(false);
  globalEventEmitter.emit(Events.DEEP_LINK_TARGET_READY, { screen: 'none' }, 'splashHold');
}
