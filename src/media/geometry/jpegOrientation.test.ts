import { parseJpegOrientation } from './jpegOrientation';

const START = [0xff, 0xd8];
const JFIF = [0xff, 0xe0, 0, 6, 1, 2, 3, 4];
const OTHER = [0xff, 0xe1, 0, 10, ...Array.from('http://x', (letter) => letter.charCodeAt(0))];
const SCAN = [0xff, 0xda, 0, 2];

/** The photo's own facts, with one about something else before that of its orientation. */
function exif(orientation: number, { isLittle = false, folder = 8 } = {}): number[] {
  const short = (value: number) => (isLittle ? [value & 255, value >> 8] : [value >> 8, value & 255]);
  const long = (value: number) => (isLittle ? [...short(value), 0, 0] : [0, 0, ...short(value)]);
  const entry = (tag: number, value: number) => [...short(tag), ...short(3), ...long(1), ...short(value), 0, 0];
  const tiff = [...(isLittle ? [0x49, 0x49] : [0x4d, 0x4d]), ...short(42), ...long(folder), ...short(2)];
  const payload = [0x45, 0x78, 0x69, 0x66, 0, 0, ...tiff, ...entry(256, 7), ...entry(274, orientation)];
  return [0xff, 0xe1, 0, payload.length + 2, ...payload];
}

it.each([
  ['large end first', [...START, ...exif(6)], 6],
  ['small end first', [...START, ...exif(8, { isLittle: true })], 8],
  ['after another block', [...START, ...JFIF, ...exif(3)], 3],
  ['no such orientation', [...START, ...exif(9)], undefined],
  ['none', [...START, ...exif(0)], undefined],
  ['facts of another kind first', [...START, ...OTHER, ...exif(6)], undefined],
  ['the picture first', [...START, ...SCAN, ...exif(6)], undefined],
  ['torn in its last entry', [...START, ...exif(6)].slice(0, -1), undefined],
  ['a place outside the file', [...START, ...exif(6, { folder: 60_000 })], undefined],
  ['another kind of file', [0x89, 0x50, ...exif(6)], undefined],
  ['nothing', [], undefined],
])('reads how a photo lies: %s', (_case, bytes, orientation) => {
  const within = new Uint8Array([7, 7, ...bytes, 0xff]).subarray(2, 2 + bytes.length);
  expect(parseJpegOrientation(within)).toBe(orientation);
});
