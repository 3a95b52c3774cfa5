import type { BlurTint } from 'expo-blur';

/** "xlight" is what older brand settings call the lightest material. */
export function toTint(blurType: string): BlurTint {
  return blurType === 'xlight' ? 'extraLight' : (blurType as BlurTint);
}

/** What a surface is filled with where the blur alone would leave text on it hard to read. */
export function frosted(blurType: string, blurAmount: number): string {
  const level = /dark/i.test(blurType) ? 50 : 250;
  return `rgba(${level}, ${level}, ${level}, ${0.5 + Math.min(100, blurAmount) / 220})`;
}
