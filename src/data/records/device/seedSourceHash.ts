/** Notes in the shipped database from what its rows were built, one record a record type. */
import { date, integer, type RecordOf, recordSchema, text } from '../base/schema';

export const SeedSourceHashSchema = recordSchema('SeedSourceHash', {
  model: text,
  sourceSha256: text,
  rowCount: integer,
  seededAt: date,
});
export interface SeedSourceHash extends RecordOf<typeof SeedSourceHashSchema> {}
