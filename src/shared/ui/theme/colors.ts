/**
 * Colour arithmetic for the theme and for components that derive a colour at run time.
 *
 * Every function takes the colour texts that palettes and brand styles use (hex with six
 * or eight digits, rgb, rgba, "transparent") and never throws: a brand style comes from
 * the server, and a screen must draw whatever it holds.
 */

export type ColorMode = 'light' | 'dark';

/** Red, green and blue from 0 to 255, opacity from 0 to 1. */
interface ColorChannels {
  readonly r: number;
  readonly g: number;
  readonly b: number;
  readonly o: number;
}

export interface TonalScale {
  readonly level1: string;
  readonly level2: string;
  readonly level3: string;
  readonly level4: string;
  readonly level5: string;
  readonly level6: string;
  readonly level7: string;
}

/** The least contrast at which a text counts as readable. */
const READABLE_CONTRAST = 4.5;
/** The same for a sign, which is bigger than a letter. */
export const SIGN_CONTRAST = 3;
/** Below this it is as good as not there. */
export const VISIBLE_CONTRAST = 2;

/** Under labels laid over card pictures: dark enough for white text on a white card. */
export const COLOR_OVERLAY_HINT = 'rgba(0, 0, 0, 0.56)';

const WHITE: ColorChannels = { r: 255, g: 255, b: 255, o: 1 };
const BLACK: ColorChannels = { r: 0, g: 0, b: 0, o: 1 };
const CLEAR: ColorChannels = { ...BLACK, o: 0 };
const WARM_SHADE: ColorChannels = { r: 80, g: 12, b: 0, o: 1 };

const HEX = /^#([0-9a-f]{3,4}|[0-9a-f]{6}|[0-9a-f]{8})$/i;
const FUNCTIONAL = /^rgba?\(\s*([\d.]+)[\s,]+([\d.]+)[\s,]+([\d.]+)(?:[\s,/]+([\d.]+))?\s*\)$/i;

/** The channels of a colour text; a text that is no colour counts as black. */
export function colorToRgbo(color: string): ColorChannels {
  const text = color.trim();
  if (text.toLowerCase() === 'transparent') return CLEAR;

  const digits = HEX.exec(text)?.[1];
  if (digits) {
    const pairs = digits.length < 6 ? digits.replace(/./g, '$&$&') : digits;
    const channel = (at: number) => Number.parseInt(pairs.slice(at, at + 2), 16);
    return { r: channel(0), g: channel(2), b: channel(4), o: pairs.length === 8 ? channel(6) / 255 : 1 };
  }

  const parts = FUNCTIONAL.exec(text);
  if (!parts) return BLACK;
  const [, r, g, b, o = 1] = parts;
  return {
    r: Math.min(255, Number(r)),
    g: Math.min(255, Number(g)),
    b: Math.min(255, Number(b)),
    o: clamp01(Number(o)),
  };
}

export function rgbToHex(r: number, g: number, b: number): string {
  const digits = [r, g, b].map((channel) => Math.round(channel).toString(16).padStart(2, '0'));
  return `#${digits.join('')}`;
}

export function hslToHex(hue: number, saturation: number, lightness: number): string {
  const reach = saturation * Math.min(lightness, 1 - lightness);
  const channel = (offset: number) => {
    const sector = (offset + hue / 30) % 12;
    return 255 * (lightness - reach * Math.max(-1, Math.min(sector - 3, 9 - sector, 1)));
  };
  return rgbToHex(channel(0), channel(8), channel(4));
}

/** The colour at a share of its own opacity, so a translucent colour never becomes denser. */
export function applyOpacity(color: string, opacity: number): string {
  const channels = colorToRgbo(color);
  return toText({ ...channels, o: channels.o * clamp01(opacity) });
}

export function lighten(color: string, amount: number): string {
  return toText(mixHue(colorToRgbo(color), WHITE, amount));
}

export function darken(color: string, amount: number): string {
  return toText(mixHue(colorToRgbo(color), BLACK, amount));
}

/** White while white text is readable on the colour, else black, which then always is. */
export function getContrastColor(color: string | ColorChannels): '#FFFFFF' | '#000000' {
  const channels = typeof color === 'string' ? colorToRgbo(color) : color;
  return contrast(luminance(channels), 1) >= READABLE_CONTRAST ? '#FFFFFF' : '#000000';
}

export function getContrastMode(color: string): ColorMode {
  return getContrastColor(color) === '#FFFFFF' ? 'dark' : 'light';
}

/** Contrast of two colours from 1 to 21; a translucent first one is seen over the second. */
export function getContrastRatio(first: string, second: string): number {
  const below = colorToRgbo(second);
  return contrast(luminance(layOver(colorToRgbo(first), below)), luminance(below));
}

/**
 * The colour nearest to `color` that is readable as text on all the given surfaces: a pale
 * brand colour keeps its hue and gets darker on white, a deep one lighter on black.
 */
export function toReadable(color: string, surfaces: readonly string[], least = READABLE_CONTRAST): string {
  const leastContrast = (candidate: string) =>
    Math.min(...surfaces.map((surface) => getContrastRatio(candidate, surface)));
  if (leastContrast(color) >= least) return color;

  const start = colorToRgbo(color);
  const pole = leastContrast('#000000') > leastContrast('#FFFFFF') ? shadeOf(start) : WHITE;
  for (let share = 0.04; share < 1; share += 0.04) {
    const candidate = toText({ ...mixHue(start, pole, share), o: start.o + (1 - start.o) * share });
    if (leastContrast(candidate) >= least) return candidate;
  }
  return toText(pole);
}

/**
 * A fill and the text on it, readable: palettes and brands pair some fills with a text too like
 * them. A hue in the text gets deeper or paler. White and black stay as they are and the fill
 * gives way, so that a red button keeps its white text, unless they could hardly be seen at all.
 */
export function toReadablePair(fill: string, onFill: string): { readonly fill: string; readonly onFill: string } {
  const ratio = getContrastRatio(onFill, fill);
  if (ratio >= READABLE_CONTRAST) return { fill, onFill };
  if (!isGray(onFill)) return { fill, onFill: toReadable(onFill, [fill]) };
  if (ratio < VISIBLE_CONTRAST) return { fill, onFill: getContrastColor(fill) };
  return { fill: toReadable(fill, [onFill]), onFill };
}

/** A faint opaque tint of the colour over a background. */
export function adaptiveBlendColor(color: string, background: string, mode: ColorMode): string {
  return toText(mixHue(colorToRgbo(background), colorToRgbo(color), mode === 'dark' ? 0.2 : 0.12));
}

/** A translucent fill for a track; the nearer it is to the background, the denser it must be to show. */
export function adaptiveOpacityColor(fill: string, background: string, mode: ColorMode): string {
  const faint = mode === 'dark' ? 0.24 : 0.2;
  return applyOpacity(fill, getContrastRatio(fill, background) < 2 ? faint * 2 : faint);
}

/** Seven tones of a main colour: from pale to deep in light mode, from deep to pale in dark mode. */
export function generatePrimaryLevels(main: string, mode: ColorMode): TonalScale {
  const isDark = mode === 'dark';
  const fromBackground = isDark ? darken : lighten;
  const towardsText = isDark ? lighten : darken;
  return {
    level1: fromBackground(main, isDark ? 0.8 : 0.87),
    level2: fromBackground(main, isDark ? 0.7 : 0.8),
    level3: fromBackground(main, 0.6),
    level4: fromBackground(main, isDark ? 0.5 : 0.4),
    level5: main,
    level6: towardsText(main, isDark ? 0.2 : 0.1),
    level7: towardsText(main, isDark ? 0.4 : 0.15),
  };
}

export function blendWithBackground(color: string | ColorChannels, background: string): ColorChannels {
  return layOver(typeof color === 'string' ? colorToRgbo(color) : color, colorToRgbo(background));
}

export function isTransparent(color: string): boolean {
  return colorToRgbo(color).o === 0;
}

export function isGray(color: string): boolean {
  const { r, g, b } = colorToRgbo(color);
  return Math.max(r, g, b) - Math.min(r, g, b) <= 4;
}

/** The grey that looks as light as the colour. */
export function toGray(color: string): string {
  const channels = colorToRgbo(color);
  const light = luminance(channels);
  const level = 255 * (light <= 0.0031308 ? light * 12.92 : 1.055 * light ** (1 / 2.4) - 0.055);
  return toText({ r: level, g: level, b: level, o: channels.o });
}

/** Where a colour goes as it gets darker: yellow would end in olive, and goes by way of orange instead. */
function shadeOf({ r, g, b }: ColorChannels): ColorChannels {
  return r >= g && g - b > (r - b) / 2 ? WARM_SHADE : BLACK;
}

function clamp01(value: number): number {
  return Math.min(1, Math.max(0, value));
}

function toText({ r, g, b, o }: ColorChannels): string {
  if (o === 1) return rgbToHex(r, g, b);
  return `rgba(${Math.round(r)}, ${Math.round(g)}, ${Math.round(b)}, ${Math.round(o * 1000) / 1000})`;
}

/** Moves the hue towards another colour and keeps the opacity. */
function mixHue(from: ColorChannels, to: ColorChannels, share: number): ColorChannels {
  const mix = (start: number, end: number) => start + (end - start) * clamp01(share);
  return { r: mix(from.r, to.r), g: mix(from.g, to.g), b: mix(from.b, to.b), o: from.o };
}

function layOver(color: ColorChannels, background: ColorChannels): ColorChannels {
  return { ...mixHue(background, color, color.o), o: 1 };
}

/** Relative luminance as the accessibility guidelines define it. */
function luminance({ r, g, b }: ColorChannels): number {
  const linear = (channel: number) => {
    const share = channel / 255;
    return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
  };
  return 0.2126 * linear(r) + 0.7152 * linear(g) + 0.0722 * linear(b);
}

function contrast(first: number, second: number): number {
  return (Math.max(first, second) + 0.05) / (Math.min(first, second) + 0.05);
}
