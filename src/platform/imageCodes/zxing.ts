/** Reads codes where there is no phone to do it: in a page and in tests. The reader is loaded with the first picture. */
import type { ReadResult } from 'zxing-wasm/reader';
import { inBrowser, nodeFileSystem } from '../host';
import { CODE_FORMATS, type CodeFormat, type FoundCode } from './types';

const NAMES = {
  'code-128': 'Code128',
  'code-39': 'Code39',
  'code-93': 'Code93',
  codabar: 'Codabar',
  'ean-13': 'EAN13',
  'ean-8': 'EAN8',
  itf: 'ITF',
  'upc-a': 'UPCA',
  'upc-e': 'UPCE',
  qr: 'QRCode',
  'pdf-417': 'PDF417',
  aztec: 'Aztec',
  'data-matrix': 'DataMatrix',
} as const satisfies Record<CodeFormat, string>;

/** Pixels as a canvas hands them out. */
export type PicturePixels = Pick<ImageData, 'width' | 'height' | 'data'>;

async function startReader() {
  const { prepareZXingModule, readBarcodes } = await import('zxing-wasm/reader');
  const fs = inBrowser ? undefined : nodeFileSystem();
  if (fs) {
    const program = fs.readFileSync(require.resolve('zxing-wasm/reader/zxing_reader.wasm'));
    prepareZXingModule({ overrides: { wasmBinary: new Uint8Array(program).buffer } });
  } else {
    const { Asset } = await import('expo-asset');
    const program = Asset.fromModule(require('zxing-wasm/reader/zxing_reader.wasm')).uri;
    prepareZXingModule({ overrides: { locateFile: () => program } });
  }
  return readBarcodes;
}

let reader: ReturnType<typeof startReader> | undefined;

/** The library writes the short article numbers in full. What was left out of one says its last digit but one. */
const SHORTENED: ReadonlyArray<readonly [long: RegExp, short: string]> = [
  [/^0([01]\d\d)([0-2])0000(\d{3})(\d)$/, '$1$3$2$4'],
  [/^0([01]\d{3})00000(\d\d)(\d)$/, '$1$23$3'],
  [/^0([01]\d{4})00000(\d)(\d)$/, '$1$24$3'],
  [/^0([01]\d{5})0000([5-9]\d)$/, '$1$2'],
];

const shorten = (text: string): string => {
  const [long, short] = SHORTENED.find(([pattern]) => pattern.test(text)) ?? [];
  return long && short ? text.replace(long, short) : text;
};

/** Phones tell the American numbers from the others, which differ by a zero in front. */
function nameAsPhonesDo(format: CodeFormat, text: string, formats: readonly CodeFormat[]) {
  if (format === 'upc-e') return { format, text: shorten(text) };
  const isAmerican =
    /^0\d{12}$/.test(text) && (format === 'upc-a' || (format === 'ean-13' && formats.includes('upc-a')));
  return isAmerican ? { format: 'upc-a' as const, text: text.slice(1) } : { format, text };
}

function describe({ format: name, text, position }: ReadResult, formats: readonly CodeFormat[]): FoundCode | null {
  const format = CODE_FORMATS.find((known) => NAMES[known] === name);
  if (!format || !text) return null;
  const { topLeft, topRight, bottomRight, bottomLeft } = position;
  const corners = [topLeft, topRight, bottomRight, bottomLeft].map(({ x, y }) => ({ x, y }));
  const [xs, ys] = [corners.map(({ x }) => x), corners.map(({ y }) => y)];
  const [x, y] = [Math.min(...xs), Math.min(...ys)];
  const box = { x, y, width: Math.max(...xs) - x, height: Math.max(...ys) - y };
  return { ...nameAsPhonesDo(format, text, formats), box, corners };
}

const SQUARE: ReadonlySet<CodeFormat> = new Set(['qr', 'aztec', 'data-matrix']);

/** In one of a thousand square codes the reader also finds stripes, sometimes with a check digit that fits. */
function withoutMisread(codes: readonly FoundCode[]): readonly FoundCode[] {
  const squares = codes.filter(({ format }) => SQUARE.has(format));
  const isInSquare = ({ box }: FoundCode): boolean => {
    const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
    return squares.some(({ box: { x: left, y: top, width, height } }) => {
      return x > left && x < left + width && y > top && y < top + height;
    });
  };
  return codes.filter((code) => SQUARE.has(code.format) || !isInSquare(code));
}

export async function findCodes(
  picture: Blob | PicturePixels,
  formats: readonly CodeFormat[],
): Promise<readonly FoundCode[]> {
  if (formats.length === 0) return [];
  reader ??= startReader().catch((cause: unknown) => {
    // Without a network it did not arrive, and may the next time.
    reader = undefined;
    throw cause;
  });
  const readBarcodes = await reader;
  const options = { formats: formats.map((format) => NAMES[format]), textMode: 'Plain' as const };
  const found = await readBarcodes(picture as Blob | ImageData, options);
  return withoutMisread(found.flatMap((code) => describe(code, formats) ?? []));
}
