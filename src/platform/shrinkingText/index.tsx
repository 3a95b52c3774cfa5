/** Phones draw a text with `adjustsFontSizeToFit` smaller by themselves where it is too long. */
export { Text as ShrinkingText } from 'react-native';
