import type { ColorMode } from './colors';

/** One shadow for either phone: a component spreads the part of the platform it runs on. */
export interface Shadow {
  readonly ios: {
    readonly shadowColor: string;
    readonly shadowOffset: { readonly width: number; readonly height: number };
    readonly shadowOpacity: number;
    readonly shadowRadius: number;
  };
  readonly android: { readonly elevation: number };
}

export type ShadowLevels = Readonly<Record<'primary' | 'secondary' | 'tertiary', Shadow>>;

function shadow(drop: number, opacity: number, radius: number, elevation: number): Shadow {
  return {
    ios: {
      shadowColor: '#000000',
      shadowOffset: { width: 0, height: drop },
      shadowOpacity: opacity,
      shadowRadius: radius,
    },
    android: { elevation },
  };
}

export const SHADOW: Readonly<Record<ColorMode, ShadowLevels>> = {
  light: { primary: shadow(4, 0.15, 12, 8), secondary: shadow(2, 0.08, 6, 4), tertiary: shadow(1, 0.05, 2, 2) },
  dark: { primary: shadow(3, 0.3, 12, 8), secondary: shadow(2, 0.25, 6, 4), tertiary: shadow(1, 0.15, 3, 2) },
};

/** Both alternatives in one style: each platform reads its own fields and ignores the rest. */
export function shadowStyle({ ios, android }: Shadow): Shadow['ios'] & Shadow['android'] {
  return { ...ios, ...android };
}
