/** Keeps the splash over the screens that a launch passes through, until its target can be seen. */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getText } from '@/core/util/objects';
import { extractCardDetailParams } from './cardTarget';
import { isDeepLinkTransitionActive, setDeepLinkTransitionPending, setDirectNavTarget } from './deepLinkTransition';
import { findHeldCard, hasWidget, isOnPhone } from './heldCards';
import type { NavigationRequest } from './navigationRequest';

/** They open nothing over their card. */
const ON_THE_CARD: ReadonlySet<string> = new Set(['wifi', 'checkin', 'action']);

export function holdSplashFor(request: NavigationRequest): void {
  const { route, params } = request;
  const card = extractCardDetailParams(request);
  const cardId = card && findHeldCard(card);
  if (cardId) {
    const widget = card.widgetKey ?? card.widgetKind;
    // What is still on its way may take seconds: the card can be used meanwhile.
    const opens = widget && !ON_THE_CARD.has(widget) && hasWidget(cardId, widget) && isOnPhone(card);
    if (opens) setDirectNavTarget('widget', cardId, widget);
    else setDirectNavTarget('screen', cardId);
    return;
  }
  // The tabs are what lies under the splash anyway.
  const isTab = route === 'MainApp' && getText(params, 'screen') !== 'Library';
  if (!card && !isTab) setDirectNavTarget('screen');
}

/** Whatever has come of it, nobody waits any longer. */
export function endSplashHold(): void {
  if (!isDeepLinkTransitionActive()) return;
  setDeepLinkTransitionPending(false);
  globalEventEmitter.emit(Events.DEEP_LINK_TARGET_READY, { screen: 'none' }, 'splashHold');
}
