/** Draws a code as SVG. The library is large, and no part of the first screen waits for it. */
import { type BarcodeType, isSquareBarcode } from '@/core/barcodes/barcodeTypes';
import { formatCodabarForRendering } from '@/core/barcodes/codabar';
import { formatGS1ForRendering } from '@/core/barcodes/gs1';
import { formatISBNForRendering } from '@/core/barcodes/isbn';
import { mapBarcodeTypeToBwip } from './symbologies';

export interface Barcode {
  readonly type: BarcodeType;
  readonly value: string;
}

/** Readers see red light: whatever the theme, a code is as dark as it can be. */
const INK = '#000000';

function textOf({ type, value }: Barcode): string {
  if (type === 'ISBN10' || type === 'ISBN13') return formatISBNForRendering(value);
  return type === 'CODABAR' ? formatCodabarForRendering(value) : formatGS1ForRendering(value, type);
}

/** Square codes and stacked ones must keep their shape; all others are read across, however high they are. */
const keepsShape = (type: BarcodeType): boolean => isSquareBarcode(type) || type === 'DATABARSTACKED';

export interface Drawing {
  readonly svg: string;
  /** How many of its narrowest bars stand side by side in a code that is read across. */
  readonly columns?: number;
}

const COLUMN_WIDTH = 2;

const load = () => import('@bwip-js/generic');

/** Before the first code is wanted, so that nobody waits for it at a till. Without a network it comes with the code. */
export const prepareBarcodes = (): Promise<unknown> => load().catch(() => undefined);

/** Another ink, as #RRGGBB, is for codes that no till reads. */
export async function drawBarcode(barcode: Barcode, ink: string = INK): Promise<Drawing> {
  const { toSVG } = await load();
  const text = textOf(barcode);
  const svg = toSVG({
    bcid: mapBarcodeTypeToBwip(barcode.type),
    text,
    scale: COLUMN_WIDTH,
    barcolor: ink.replace('#', ''),
    includetext: false,
    // A picture that begins between two pixels loses one at its edge, which must not be a bar's.
    ...(!keepsShape(barcode.type) && { paddingwidth: 1 }),
    // Codabar's older names for its frame.
    ...(barcode.type === 'CODABAR' && /^[TNE*]|[TNE*]$/i.test(text) && { altstartstop: true }),
    // Optional for the writer, and for no reader.
    ...(barcode.type === 'CODE93' && { includecheck: true }),
    // The bars around it are for rough cardboard, and take room from the code.
    ...(barcode.type === 'ITF14' && { showborder: false }),
  });
  if (keepsShape(barcode.type)) return { svg };
  const width = Number(/viewBox="0 0 ([\d.]+)/.exec(svg)?.[1]);
  return { svg: svg.replace('<svg ', '<svg preserveAspectRatio="none" '), columns: width / COLUMN_WIDTH };
}
