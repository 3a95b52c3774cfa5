import type { ViewStyle } from 'react-native';

interface TransitionEnd {
  /** The screen has gone, or another one covers it now. */
  readonly closing: boolean;
}

/** Listeners for the screens of a native stack that tell when one has come to rest. */
export type FollowStackTransitions = (
  onEnd: (end: TransitionEnd) => void,
) => Readonly<Record<string, (event?: { readonly data?: unknown }) => void>>;

/**
 * How screens that are out of sight stay laid out, so that a card can be told its place on them
 * before they are shown.
 */
export interface HiddenScreens {
  /** Options of every screen that covers such a one in its stack. Its content needs a background. */
  readonly covering: { readonly presentation: 'card' | 'transparentModal' };
  /** Whether tabs may take their hidden screens out of the layout. */
  readonly detachTabs: boolean;
  /** Keeps a hidden screen out of reach of keys and screen readers. */
  readonly hidden: ViewStyle;
}

/** What has long been on a screen doesn't fade in again when the screen is uncovered. */
export type PlayAnimationsOnce = () => void;
