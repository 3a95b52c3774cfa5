import { Asset } from 'expo-asset';
import type { Fonts } from './types';

/** Without a fallback a browser draws missing glyphs, and all text until the font is there, with serifs. */
const FALLBACK = 'system-ui, sans-serif';

/** What phones write in their own font. A page has no system around it that it could look like. */
const SYSTEM = 'System';
let inPlaceOfSystem = SYSTEM;

export const fonts: Fonts = {
  async load(faces) {
    if (typeof document === 'undefined' || !document.fonts) return;
    inPlaceOfSystem = faces[0]?.family ?? SYSTEM;
    const rules = faces.map(
      ({ family, weight, source }) =>
        `@font-face{font-family:"${family}";font-weight:${weight};font-display:swap;src:url("${Asset.fromModule(source).uri}")}`,
    );
    const style = document.createElement('style');
    style.textContent = rules.join('');
    document.head.append(style);
    await Promise.all(faces.map(({ family, weight }) => document.fonts.load(`${weight} 1em "${family}"`)));
  },
  pagePath: 'file:///android_asset/fonts/',
  styleName: (family) =>
    family.includes(',') ? family : `${family === SYSTEM ? inPlaceOfSystem : family}, ${FALLBACK}`,
};
