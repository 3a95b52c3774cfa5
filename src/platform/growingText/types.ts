import type { TextStyle } from 'react-native';

/** Makes a text entry of several lines as high as what was typed into it. */
export type GrowingTextStyle = TextStyle;
