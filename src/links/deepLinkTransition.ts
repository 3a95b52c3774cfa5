/**
 * Whether a link, a push or a launch is still on its way to its target. Meanwhile the shell keeps a
 * splash over the screens that it passes, and none of them moves. Lives as long as the process:
 * a link can come before any mode has started.
 */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';

type DirectNavTarget = 'screen' | 'widget' | 'overlay';

interface Target {
  readonly target: DirectNavTarget;
  readonly cardId?: string;
  readonly widgetKey?: string;
  readonly overlayKey?: string;
}

let isPending = false;
let current: Target | null = null;

export function setDirectNavTarget(
  target: DirectNavTarget,
  cardId?: string,
  widgetKey?: string,
  overlayKey?: string,
): void {
  current = { target, cardId, widgetKey, overlayKey };
  isPending = true;
  globalEventEmitter.emit(Events.DEEP_LINK_TRANSITION_START, current, 'RouterService');
}

/** True also while the target is still being looked up. */
export function setDeepLinkTransitionPending(pending: boolean): void {
  isPending = pending;
  if (!pending) current = null;
}

export const isDeepLinkTransitionActive = (): boolean => isPending;
export const getDirectNavTarget = (): DirectNavTarget | null => current?.target ?? null;
export const getTargetCardId = (): string | null => current?.cardId ?? null;
export const getTargetWidgetKey = (): string | null => current?.widgetKey ?? null;
export const getTargetOverlayKey = (): string | null => current?.overlayKey ?? null;
