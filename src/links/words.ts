/**
 * The first words of the app's links. The product's printed codes stand at the same addresses: what begins with one of
 * these is none.
 */

/** Records that lie on a card, by the names that links and widgets have for them. */
export const RECORDS_OF = {
  offer: 'Offer',
  ticket: 'Offer',
  reward: 'Reward',
  stamp: 'Reward',
  message: 'Message',
  receipt: 'Message',
} as const;

export type RecordKind = keyof typeof RECORDS_OF;

export const isRecordKind = (kind: string | undefined): kind is RecordKind =>
  kind !== undefined && Object.hasOwn(RECORDS_OF, kind);

const TABS = ['discover', 'wallet', 'profile'] as const;
export type TabWord = (typeof TABS)[number];

const OBJECTS = ['card', 'widget', 'place', 'product', 'brand', 'action', 'pay', 'order', 'scan'] as const;
export type LinkWord = (typeof OBJECTS)[number] | TabWord | RecordKind;

/** Pages of the product that only browsers open. */
const PAGES = 'messages offers rewards places start verify passkey me value welcome phone'.split(' ');

const WORDS: ReadonlySet<string> = new Set([...TABS, ...OBJECTS, ...PAGES]);

export const isLinkWord = (word: string): boolean => WORDS.has(word) || isRecordKind(word);
