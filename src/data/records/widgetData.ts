/** What a widget keeps for one card: at most one record a card and widget key. */
import {
  boolean,
  date,
  embeddedSchema,
  indexed,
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
} from './base/schema';

export const WidgetDataBadgeSchema = embeddedSchema('WidgetDataBadge', {
  /** 0 is the server's mark for unread items without a number. */
  unread: optional(integer),
  valid: optional(integer),
});
export interface WidgetDataBadge extends RecordOf<typeof WidgetDataBadgeSchema> {}

export const WidgetDataSchema = recordSchema(
  'WidgetData',
  {
    id: newId,
    key: indexed(text),
    badge: optional(one(WidgetDataBadgeSchema)),
    /** How a saved document joins the stored one: "shallow" replaces top-level members, "deep" merges them. */
    merge: optional(text, 'shallow'),
    value: optional(text, ''),
    visible: optional(boolean, true),
    createdAt: date,
    modifiedAt: optional(date),
    deletedAt: indexed(optional(date)),
    personId: text,
    cardId: indexed(text),
    cardMasterId: indexed(optional(text)),
    _delta: list(text),
    // With capitals, unlike the other model names.
    _model: initially('WidgetData', text),
  },
  { data: json() },
);
export interface WidgetData extends RecordOf<typeof WidgetDataSchema> {}
