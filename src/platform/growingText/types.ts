import type { RefObject } from 'react';
import type { TextInput, TextStyle } from 'react-native';

/** Makes a text entry of several lines as high as what was typed into it, by the style that it gives. */
export type UseGrowingText = (entry: RefObject<TextInput | null>, isGrowing: boolean) => TextStyle | undefined;
