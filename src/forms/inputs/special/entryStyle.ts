import type { TextStyle } from 'react-native';
import type { InputStyles, StylePart } from '@/forms/inputs/kit/contract';

const FILLS_ROW: TextStyle = { flexGrow: 1, flexShrink: 1 };

/** Of a text entry that takes the room which its frame leaves. */
export const entryStyle = (parts?: InputStyles): StylePart => [FILLS_ROW, parts?.inputContainer, parts?.inputText];
