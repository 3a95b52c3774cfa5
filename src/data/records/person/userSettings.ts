/** The person's preferences in the app. */
import { isObject } from '@/core/util/objects';
import { BaseModel } from '../base/baseModel';
import { partsOfList } from '../base/members';
import {
  boolean,
  date,
  embeddedSchema,
  initially,
  integer,
  json,
  list,
  newId,
  one,
  optional,
  type RecordOf,
  recordSchema,
  text,
} from '../base/schema';

export const UserSettingsRemindersSchema = embeddedSchema(
  'UserSettingsReminders',
  {},
  { card: json<unknown>(), offer: json<unknown>() },
);
export interface UserSettingsReminders extends RecordOf<typeof UserSettingsRemindersSchema> {}
export const UserSettingsRemindersStringifyObjects = UserSettingsRemindersSchema.stringified;

export const UserSettingsDiscoverRegionSchema = embeddedSchema('UserSettingsDiscoverRegion', {
  type: text,
  name: text,
  country: text,
});
export interface UserSettingsDiscoverRegion extends RecordOf<typeof UserSettingsDiscoverRegionSchema> {}

export const UserSettingsDiscoverSchema = embeddedSchema('UserSettingsDiscover', {
  cards: initially(true, boolean),
  regions: list(UserSettingsDiscoverRegionSchema),
});
export interface UserSettingsDiscover extends RecordOf<typeof UserSettingsDiscoverSchema> {}

export const UserSettingsLogsSchema = embeddedSchema('UserSettingsLogs', { severity: optional(integer) });
export interface UserSettingsLogs extends RecordOf<typeof UserSettingsLogsSchema> {}

export const UserSettingsCardSchema = embeddedSchema('UserSettingsCard', {
  view: optional(text, 'big'),
  displayName: optional(text),
});
export interface UserSettingsCard extends RecordOf<typeof UserSettingsCardSchema> {}

export const UserSettingsSchema = recordSchema(
  'UserSettings',
  {
    id: newId,
    reminders: one(UserSettingsRemindersSchema),
    discover: one(UserSettingsDiscoverSchema),
    logs: one(UserSettingsLogsSchema),
    card: one(UserSettingsCardSchema),
    /** Payments ask for the fingerprint or face. */
    bioAuth: optional(boolean, true),
    scan: optional(boolean),
    createdAt: date,
    modifiedAt: optional(date),
    deletedAt: optional(date),
    _delta: list(text),
    _model: initially('usersettings', text),
  },
  { payments: json(), social: json(), settings: json(), tax: json() },
);
export interface UserSettings extends RecordOf<typeof UserSettingsSchema> {}

export class UserSettingsModel extends BaseModel {
  static override readonly schema = UserSettingsSchema;
  /** A country is added on one phone, say, and another one on the other. */
  static override readonly fieldsOfMembers = ['discover'];

  protected static override membersIn(_record: object, value: unknown): unknown {
    return isObject(value) ? partsOfList(value, 'regions', 'country') : value;
  }
}
