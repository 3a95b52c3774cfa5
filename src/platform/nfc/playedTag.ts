/** A small writable tag as tests and the browser's console hold it to the phone: its memory and its manners. */
import type { NfcRecord, RawTag, WritableTag } from './types';

const READ = 0x30;
const WRITE = 0xa2;
const AUTHENTICATE = 0x1b;
const DONE = 0x0a;
const REFUSED = 0x00;

const PAGES = 45;
/** Its four last pages say what is guarded, and by which password. */
const SETTINGS = 41;
const UNGUARDED = 0xff;
const CAPABILITY_PAGE = 3;
/** What a tag of this size says of itself. */
const CAPABILITY = [0xe1, 0x10, 0x12, 0x00];

interface TagTraits {
  readonly records?: readonly NfcRecord[];
  /** Nobody can change its settings any more. */
  readonly isLocked?: boolean;
  /** It says that it is another kind of tag. */
  readonly capability?: readonly number[];
}

export class PlayedTag implements WritableTag, RawTag {
  readonly id = '04a2b3c4d5e680';
  records: readonly NfcRecord[];
  private readonly pages: Array<readonly number[]>;
  private readonly isLocked: boolean;
  private isOpen = false;

  constructor({ records = [], isLocked = false, capability = CAPABILITY }: TagTraits = {}) {
    this.records = records;
    this.isLocked = isLocked;
    this.pages = Array.from({ length: PAGES }, () => [0, 0, 0, 0]);
    this.pages[CAPABILITY_PAGE] = capability;
    this.pages[SETTINGS] = [0, 0, 0, UNGUARDED];
  }

  /** The first page that only a password opens for writing. */
  get guardedFrom(): number {
    return this.page(SETTINGS)[3] ?? UNGUARDED;
  }

  /** Held to the phone anew, it knows nobody. */
  present(): this {
    this.isOpen = false;
    return this;
  }

  async write(records: readonly NfcRecord[]): Promise<void> {
    if (this.isGuarded(4)) throw new Error('The tag is protected');
    this.records = records;
  }

  async exchange([command, ...rest]: readonly number[]): Promise<readonly number[]> {
    const [first = 0] = rest;
    if (command === READ) return [0, 1, 2, 3].flatMap((offset) => this.shown(first + offset));
    if (command === WRITE) {
      if (this.isGuarded(first) || (this.isLocked && first >= SETTINGS)) return [REFUSED];
      this.pages[first] = rest.slice(1);
      return [DONE];
    }
    if (command !== AUTHENTICATE) return [REFUSED];
    if (String(rest) !== String(this.page(SETTINGS + 2))) throw new Error('The tag has gone quiet');
    this.isOpen = true;
    return this.page(SETTINGS + 3).slice(0, 2);
  }

  private page(index: number): readonly number[] {
    return this.pages[index % PAGES] ?? [];
  }

  /** Password and acknowledge are never told. */
  private shown(index: number): readonly number[] {
    return index >= SETTINGS + 2 ? [0, 0, 0, 0] : this.page(index);
  }

  private isGuarded(index: number): boolean {
    return !this.isOpen && index >= this.guardedFrom;
  }
}
