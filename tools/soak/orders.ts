/** What the soak and its phones say to each other. */
import type { PlainObject } from '@/core/util/objects';

/** The key of a brand's page that keeps something on a card. */
export const PAGE = 'soak';

export interface Order {
  readonly id: number;
  readonly deed: string;
  readonly [argument: string]: unknown;
}

/** What the person was told: it is done, it was refused, or nobody knows. */
export type Told = 'yes' | 'no' | 'unsure';

export interface Answer {
  readonly id: number;
  readonly told: Told;
  readonly reason?: string;
  readonly result?: PlainObject;
}

export interface PhoneState {
  readonly cards: Readonly<Record<string, { readonly balance: number | null; readonly answers: PlainObject }>>;
  readonly offers: Readonly<Record<string, { readonly state: string | null; readonly remain: number | null }>>;
  /** What lies in the bags. */
  readonly bags: readonly string[];
  readonly unsent: { readonly records: number; readonly operations: readonly string[]; readonly orders: number };
}
