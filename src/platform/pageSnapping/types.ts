import type { ScrollViewProps, ViewStyle } from 'react-native';

/** Lets a row of pages rest only with one of them in the middle, and go on by one page at a fling. */
export interface PageSnapping {
  /** For each page. */
  readonly page: ViewStyle;
  /** For the scroll view; the offsets are those at which it may rest. */
  readonly scrollTo: (offsets: readonly number[]) => Partial<ScrollViewProps>;
}
