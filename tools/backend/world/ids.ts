import { createHash } from 'node:crypto';
import type { Row } from '../records';

/** The same id for the same name at every start, in the form of the backend's ids. */
export const worldId = (...name: readonly string[]): string =>
  createHash('sha256').update(name.join(' ')).digest('hex').slice(0, 24);

export interface WorldRow {
  row: Row;
  /** The person who alone gets the row; null for everybody. */
  owner: string | null;
}

export const HOUR = 3_600_000;
export const DAY = 24 * HOUR;

/** Begins the day that the world is built on: its offers and tickets lie around it. */
export const startOfDay = (now: number): number => now - (now % DAY);

export const iso = (time: number): string => new Date(time).toISOString();
