/** The colours of a field by its state; a disabled field says nothing else, and a mistake outshines the focus. */
import type { Palette } from '@/shared/ui/theme/palettes';
import { readableOnTheme } from '@/shared/ui/theme/roles';
import type { FieldStyleState } from '../fieldProps';

export interface FieldColors {
  readonly background: string;
  readonly border: string;
  readonly text: string;
  readonly label: string;
  readonly validation: string;
}

type State = Omit<FieldStyleState, 'hasValue' | 'isExpanded'>;

/** Of what only accompanies: labels at rest, hints and tips. */
export const getQuietColor = (colors: Palette): string => readableOnTheme(colors, colors.text.tertiary);

export function getFieldColors(colors: Palette, state: State): FieldColors {
  const { semantic, text, border, background } = colors;
  const readable = (color: string): string => readableOnTheme(colors, color);
  const quiet = getQuietColor(colors);
  if (state.isDisabled) {
    const faint = { text: text.disabled, label: text.disabled, validation: text.disabled };
    return { background: background.tertiary, border: border.secondary, ...faint };
  }
  const told = state.showValidation && (state.isInvalid ? 'error' : state.severity === 'warning' && 'warning');
  if (told) {
    const { main, subtle, text: words } = semantic[told];
    const loud = readable(words);
    return { background: subtle, border: main, text: loud, label: loud, validation: loud };
  }
  const base = { background: 'transparent', text: text.primary, validation: quiet };
  return state.isFocused
    ? { ...base, border: semantic.info.main, label: readable(semantic.info.text) }
    : { ...base, border: border.primary, label: quiet };
}
