import type { TextStyle } from 'react-native';
import type { LineBreaks } from './types';

const balanced: TextStyle & { textWrapStyle: string } = { textWrapStyle: 'balance' };

/** The page's own styles see to what is usual. */
export const lineBreaks: LineBreaks = { usual: {}, even: { style: balanced } };
