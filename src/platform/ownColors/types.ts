import type { ViewStyle } from 'react-native';

/** For what says something by its colours alone, where people have the system replace all others. */
export type OwnColors = ViewStyle;
