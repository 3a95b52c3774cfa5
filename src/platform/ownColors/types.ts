import type { ViewStyle } from 'react-native';

/** For what says something by its colours alone, where people have the system replace all others. */
export type OwnColors = ViewStyle;

/** A line around what only its ground tells from the rest. Nobody sees it as long as the app's colours count. */
export type Edge = ViewStyle;

/** Whether those then stand on a light or a dark ground, whatever the app's own is; null where that is seen. */
export type UseForcedGround = () => 'light' | 'dark' | null;
