import type { TextProps } from 'react-native';

/** What a text is given so that its lines end where people would end them. */
export interface LineBreaks {
  /** Leaves no short word alone on the last line. */
  readonly usual: TextProps;
  /** Lines about equally long, as a centred text wants them. */
  readonly even: TextProps;
}
