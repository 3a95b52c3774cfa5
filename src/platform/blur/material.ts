import type { BlurTint } from 'expo-blur';

/** "xlight" is what older brand settings call the lightest material. */
export function toTint(blurType: string): BlurTint {
  return blurType === 'xlight' ? 'extraLight' : (blurType as BlurTint);
}
