export interface NfcRecord {
  /** Type name format: 1 for the forum's own types, 2 for a media type, … */
  readonly tnf: number;
  readonly type: readonly number[];
  readonly payload: readonly number[];
}

export interface NfcTag {
  /** Serial number in hexadecimal digits. */
  readonly id: string;
  readonly records: readonly NfcRecord[];
}

export interface WritableTag extends NfcTag {
  /** Replaces what the tag says. Fails for one that is protected or too small. */
  write(records: readonly NfcRecord[]): Promise<void>;
}

export interface RawTag {
  /** Sends one frame in the tag's own language, and answers what comes back. */
  exchange(frame: readonly number[]): Promise<readonly number[]>;
}

/** Nobody waits for the tag any more. */
export class NfcCancelled extends Error {
  override readonly name = 'NfcCancelled';

  /** By the phone's way back the person leaves whatever the tag was for; a button may lead on to something else. */
  constructor(readonly hasGoneBack = false) {
    super();
  }
}

/**
 * The phone has one reader. Whoever asks for a tag waits until one is held to the phone, and has it until the
 * work with it is done; a later request ends the wait of an earlier one, which fails with `NfcCancelled`.
 */
export interface Nfc {
  isSupported(): Promise<boolean>;
  isEnabled(): Promise<boolean>;
  withTag<Answer>(work: (tag: WritableTag) => Promise<Answer>): Promise<Answer>;
  withRawTag<Answer>(work: (tag: RawTag) => Promise<Answer>): Promise<Answer>;
  cancel(): Promise<void>;
  /** Says a text in the sheet that the system shows while the phone waits; null where it shows none. */
  readonly systemSheet: ((text: string) => void) | null;
}
