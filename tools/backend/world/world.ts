import type { Row } from '../records';

export type World = readonly { row: Row; owner: string | null }[];

export function buildWorld(): World {
  return [];
}
