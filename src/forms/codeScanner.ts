/** The scanner for fields that take a number from a code; its own floor hands it over at the start. */

export interface ScannedCode {
  /** A `BarcodeType`. */
  readonly type: string;
  readonly value: string;
  /** With the start and stop characters that some codes have. */
  readonly rawValue?: string;
}

interface CodeScanner {
  /** Asks for the camera where needed, and tells the person why when the answer is no. */
  mayOpen(): Promise<boolean>;
  /** Null when it was closed without a code. */
  scan(options: {
    /** No other type counts. */
    readonly barcodeTypes?: readonly string[];
    /** They win where several codes are in sight. */
    readonly preferredTypes?: readonly string[];
    /** What the person should do, under the picture. */
    readonly description?: string;
    /** A code waits for a tap before it counts. */
    readonly enablePreview?: boolean;
  }): Promise<ScannedCode | null>;
  /** The best code in a still picture; null for a picture without one. Absent where none can be read. */
  readPicture?(uri: string, preferredTypes: readonly string[]): Promise<ScannedCode | null>;
}

/** Set by the signed-in mode before it shows any form. */
let codeScanner: CodeScanner = { mayOpen: async () => false, scan: async () => null };

export const setCodeScanner = (scanner: CodeScanner): void => {
  codeScanner = scanner;
};

export const getCodeScanner = (): CodeScanner => codeScanner;
