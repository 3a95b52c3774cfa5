/** The kinds of codes that readers know, by the names that scanners of phones give them. */
export const CODE_FORMATS = [
  'code-128',
  'code-39',
  'code-93',
  'codabar',
  'ean-13',
  'ean-8',
  'itf',
  'upc-a',
  'upc-e',
  'qr',
  'pdf-417',
  'aztec',
  'data-matrix',
] as const;
export type CodeFormat = (typeof CODE_FORMATS)[number];

export interface PicturePoint {
  readonly x: number;
  readonly y: number;
}

/** All measures are pixels of the picture as people see it: upright, from its upper left corner. */
export interface FoundCode {
  readonly format: CodeFormat;
  readonly text: string;
  readonly box: { readonly x: number; readonly y: number; readonly width: number; readonly height: number };
  readonly corners: readonly PicturePoint[];
}

/** Finds the codes in a picture file; codes of other formats are not seen. Fails for what is no picture. */
export type ReadImageCodes = (uri: string, formats: readonly CodeFormat[]) => Promise<readonly FoundCode[]>;
