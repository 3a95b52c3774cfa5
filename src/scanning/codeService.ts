/** What others ask of scanned codes. Whoever reads them hands the service in. */
import type { PlainObject } from '@/core/util/objects';
import type { ScannedCode } from '@/forms/codeScanner';

/** Where a code was scanned, for whatever it asks for. */
interface ScanContext {
  /** The widget that opened the scanner. */
  readonly widgetId?: string;
  readonly cardContext?: { readonly id: string; readonly masterId: string };
  readonly spotContext?: { readonly id: string; readonly name: string };
}

export interface CodeService {
  /** Opens the scanner and does what the code is for. */
  scanAnything(): Promise<unknown>;
  /** Runs what a code of our own asks for; opens or shows any other. Fails with the reason. */
  handleCode(code: ScannedCode, context: ScanContext): Promise<void>;
  /** What a code of our own asks for, without doing it. */
  readCommand(code: ScannedCode): PlainObject | undefined;
}

declare module '@/core/services' {
  interface PartyServices {
    orvikCodeService: CodeService;
  }
}
