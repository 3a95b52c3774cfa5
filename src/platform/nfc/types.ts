export interface NfcRecord {
  /** Type name format: 1 for the forum's own types, 2 for a media type, … */
  tnf: number;
  type: number[];
  payload: number[];
}

export interface NfcTag {
  /** Serial number in hexadecimal digits. */
  id: string;
  records: NfcRecord[];
}

export interface Nfc {
  isSupported(): Promise<boolean>;
  isEnabled(): Promise<boolean>;
  /** Waits for the next tag held to the phone. One wait at a time; `cancelRead` makes it fail. */
  readTag(): Promise<NfcTag>;
  cancelRead(): Promise<void>;
}
