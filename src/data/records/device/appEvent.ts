/** What happened in the app, recorded on the device until it is uploaded. */
import { BaseModel } from '../base/baseModel';
import { date, indexed, initially, json, newId, type RecordOf, recordSchema, text } from '../base/schema';

export const AppEventSchema = recordSchema(
  'AppEvent',
  {
    id: newId,
    /** The event's name up to its first dot, and the rest of it. */
    object: text,
    action: text,
    occurredAt: indexed(date),
    createdAt: date,
    _model: initially('appevent', text),
  },
  { data: json(), location: json() },
);
export interface AppEvent extends RecordOf<typeof AppEventSchema> {}

export class AppEventModel extends BaseModel {
  static override readonly schema = AppEventSchema;
}
