/** Whether the phone can read tags. Reading and writing them comes with the scanner. */
export interface Nfc {
  isSupported(): Promise<boolean>;
  isEnabled(): Promise<boolean>;
}
