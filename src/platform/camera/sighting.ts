import type { Barcode } from 'react-native-vision-camera-barcode-scanner';
import { toFoundCode } from '../imageCodes/phoneScanner';
import type { CodeSighting } from './types';

/** What the scanner is told of the pictures that it gets. */
export const CODE_PICTURES: { readonly outputResolution?: 'full' } = {};

/** The sensor lies on its side; codes are given as people hold the phone. */
export function toSighting(
  found: readonly Barcode[],
  { width, height }: CodeSighting['picture'],
  isPortrait: boolean,
): CodeSighting {
  const [short, long] = [Math.min(width, height), Math.max(width, height)];
  return {
    codes: found.flatMap((code) => toFoundCode(code) ?? []),
    picture: isPortrait ? { width: short, height: long } : { width: long, height: short },
  };
}
