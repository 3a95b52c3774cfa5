/** Named lists of places, by card master and region. */
import { BaseModel } from '../base/baseModel';
import {
  date,
  indexed,
  initially,
  list,
  newId,
  one,
  optional,
  type RecordOf,
  recordSchema,
  text,
} from '../base/schema';
import { TagSchema } from '../shared';

export const PlaceListSchema = recordSchema('PlaceList', {
  id: newId,
  name: optional(text),
  modelName: optional(text),
  /** Card masters that use the list. */
  masterIds: list(text),
  /** The places. */
  ids: list(text),
  regions: list(text),
  tags: optional(one(TagSchema)),
  createdAt: date,
  modifiedAt: indexed(date),
  deletedAt: optional(date),
  _model: initially('placelist', text),
});
export interface PlaceList extends RecordOf<typeof PlaceListSchema> {}

export class PlaceListModel extends BaseModel {
  static override readonly schema = PlaceListSchema;
}

/** Whose places the lists hold: the program names one of them, as `listIds` says, or one names it. */
export const areForProgram = (
  lists: ReadonlyArray<Pick<PlaceList, 'id' | 'masterIds'>>,
  masterId: string,
  listIds: readonly string[] = [],
): boolean => lists.some(({ id, masterIds }) => listIds.includes(id) || masterIds.includes(masterId));
