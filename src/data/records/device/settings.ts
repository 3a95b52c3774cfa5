/** The settings documents that the server sends, one record a kind. They are never uploaded. */
import { BaseModel } from '../base/baseModel';
import { date, indexed, initially, json, newId, optional, type RecordOf, recordSchema, text } from '../base/schema';

export const SettingsKind = {
  APP: 'App',
  APIS: 'APIs',
  DISCOVER: 'Discover',
  PAYMENTS: 'Payments',
  DEVELOPER: 'Developer',
} as const;
export type SettingsKind = (typeof SettingsKind)[keyof typeof SettingsKind];

export const SettingsSchema = recordSchema(
  'Settings',
  {
    id: newId,
    /** A SettingsKind; the server may send others. */
    kind: indexed(text),
    createdAt: date,
    modifiedAt: optional(date),
    deletedAt: optional(date),
    _model: initially('settings', text),
  },
  { data: json() },
);
export interface Settings extends RecordOf<typeof SettingsSchema> {}

export class SettingsModel extends BaseModel {
  static override readonly schema = SettingsSchema;
}
