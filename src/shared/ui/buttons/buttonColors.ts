import {
  applyOpacity,
  colorToRgbo,
  getContrastRatio,
  isGray,
  isTransparent,
  toGray,
  toReadablePair,
} from '@/shared/ui/theme/colors';
import { type ControlColor, readableOnTheme, resolveColorVariant } from '@/shared/ui/theme/roles';
import type { Theme } from '@/shared/ui/theme/theme';

export type ButtonVariant = 'solid' | 'outline' | 'glow' | 'blur' | 'clear';

export interface ButtonColors {
  readonly background: string;
  readonly border: string;
  readonly text: string;
}

const LEAST_RELIEF = 1.15;

const DISABLED_OPACITY = {
  dark: { background: 0.4, border: 0.3, text: 0.5 },
  light: { background: 0.3, border: 0.2, text: 0.4 },
} as const;

export function determineButtonColors(theme: Theme, variant: ButtonVariant, color: ControlColor): ButtonColors {
  const { colors, mode } = theme;
  const { fill, onFill, foreground } = resolveColorVariant(colors, color);
  switch (variant) {
    case 'solid':
      return { background: fill, border: fill, text: onFill };
    case 'outline':
      return { background: 'transparent', border: foreground, text: foreground };
    case 'glow':
      return {
        background: applyOpacity(colors.background.secondary, 0.3),
        border: applyOpacity(foreground, 0.2),
        text: foreground,
      };
    case 'blur':
      return {
        background: 'transparent',
        border: 'transparent',
        text: mode === 'dark' ? colors.neutral.level6 : colors.neutral.level1,
      };
    default:
      return { background: 'transparent', border: 'transparent', text: foreground };
  }
}

/** The same colours with a text that can be read, on the button's own fill or on the screen. */
export function toReadableColors(theme: Theme, colors: ButtonColors): ButtonColors {
  const { background, border, text } = colors;
  if (colorToRgbo(background).o < 0.5) {
    const readable = readableOnTheme(theme.colors, text);
    return { ...colors, text: readable, border: border === text ? readable : border };
  }
  const { fill, onFill } = toReadablePair(background, text);
  const edge = isLostOnTheme(theme, fill) ? theme.colors.border.secondary : fill;
  return { background: fill, border: border === background ? edge : border, text: onFill };
}

/** Too like a surface that buttons lie on to be seen as one without an edge. */
function isLostOnTheme({ colors: { background } }: Theme, fill: string): boolean {
  return [background.primary, background.elevated].some((surface) => getContrastRatio(fill, surface) < LEAST_RELIEF);
}

export function applyDisabledColors(colors: ButtonColors, isDark: boolean): ButtonColors {
  const opacity = DISABLED_OPACITY[isDark ? 'dark' : 'light'];
  const fade = (part: keyof ButtonColors) => {
    const color = colors[part];
    if (isTransparent(color)) return 'transparent';
    return applyOpacity(isGray(color) ? color : toGray(color), opacity[part]);
  };
  return { background: fade('background'), border: fade('border'), text: fade('text') };
}
