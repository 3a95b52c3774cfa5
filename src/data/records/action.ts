/** Action commands that the server sent to be carried out later. */
import { BaseModel } from './base/baseModel';
import type { Row } from './base/rows';
import {
  date,
  indexed,
  initially,
  type JsonObject,
  json,
  newId,
  optional,
  type RecordOf,
  recordSchema,
  text,
} from './base/schema';

export const ActionSchema = recordSchema(
  'Action',
  {
    id: newId,
    minAppVersion: optional(text, ''),
    key: optional(text),
    startTime: optional(date),
    endTime: optional(date),
    /** The command's object and verb. */
    object: indexed(text),
    action: indexed(text),
    triggeredAt: optional(date),
    expiresAt: optional(date),
    purgeTime: optional(date),
    createdAt: date,
    modifiedAt: optional(date),
    deletedAt: optional(date),
    personId: indexed(optional(text)),
    cardId: indexed(optional(text)),
    _imageId: optional(text),
    _ownerId: optional(text),
    _model: initially('action', text),
  },
  {
    data: json(),
    /** Commands that follow. */
    actions: json<JsonObject[]>(),
    triggers: json<unknown>(),
    callback: json(),
  },
);
export interface Action extends RecordOf<typeof ActionSchema> {}

export class ActionModel extends BaseModel {
  static override readonly schema = ActionSchema;

  static override preProcess(data: Row): Row {
    const row = super.preProcess(data);
    // The server writes an absent person or card as text.
    for (const name of ['personId', 'cardId']) {
      if (row[name] === 'null') row[name] = null;
    }
    return row;
  }
}
