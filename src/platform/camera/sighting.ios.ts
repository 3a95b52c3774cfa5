import type { Barcode } from 'react-native-vision-camera-barcode-scanner';
import { toFoundCode } from '../imageCodes/phoneScanner';
import type { FoundCode, PicturePoint } from '../imageCodes/types';
import type { CodeSighting } from './types';

/** Smaller pictures wouldn't have the size that the camera tells. */
export const CODE_PICTURES = { outputResolution: 'full' } as const;

/** The scanner gives codes as the sensor lies, on its side: the app stands upright, whoever turns the phone. */
export function toSighting(
  found: readonly Barcode[],
  picture: CodeSighting['picture'],
  _isPortrait = true,
): CodeSighting {
  const turn = ({ x, y }: PicturePoint): PicturePoint => ({ x: picture.height - y, y: x });
  const turnCode = ({ box, corners, ...code }: FoundCode): FoundCode => ({
    ...code,
    box: { ...turn({ x: box.x, y: box.y + box.height }), width: box.height, height: box.width },
    corners: corners.map(turn),
  });
  return {
    codes: found.flatMap((code) => toFoundCode(code) ?? []).map(turnCode),
    picture: { width: picture.height, height: picture.width },
  };
}
