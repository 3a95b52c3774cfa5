/** Widget templates of card masters, and the widget entries that a card itself carries. */
import { BaseModel } from '../base/baseModel';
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
import { AppletSchema, WidgetGlobalizeSchema } from './cardMasterParts';

export const WidgetSchema = recordSchema(
  'Widget',
  {
    id: newId,
    kind: text,
    key: text,
    name: optional(text),
    label: optional(text),
    order: optional(integer),
    enabled: initially(true, boolean),
    visible: initially(true, boolean),
    required: optional(boolean, false),
    startTime: optional(date),
    endTime: optional(date),
    sync: optional(boolean, true),
    merge: optional(text, 'shallow'),
    /** Flow steps in which the widget shows; none: only when the flow is done. */
    steps: list(text),
    /** Regions in which the widget shows; none: everywhere. */
    regions: list(text),
    applet: optional(one(AppletSchema)),
    globalize: optional(one(WidgetGlobalizeSchema)),
    minAppVersion: optional(text),
    maxAppVersion: optional(text),
    permissions: list(text),
    createdAt: optional(date),
    modifiedAt: optional(date),
    deletedAt: optional(date),
  },
  {
    icon: json(),
    param: json(),
    qualifiers: json(),
    requires: json(),
    platform: json(),
    roaming: json(),
    tags: json(),
  },
);
export interface Widget extends RecordOf<typeof WidgetSchema> {}

export const CardWidgetSchema = embeddedSchema(
  'CardWidget',
  {
    key: optional(text),
    kind: optional(text),
    startTime: optional(date),
    endTime: optional(date),
    createdAt: optional(date),
    modifiedAt: optional(date),
    deletedAt: optional(date),
    label: optional(text),
    order: optional(integer),
    visible: optional(boolean, true),
    steps: list(text),
    regions: list(text),
    minAppVersion: optional(text),
    maxAppVersion: optional(text),
    permissions: list(text),
    globalize: optional(one(WidgetGlobalizeSchema)),
  },
  {
    icon: json(),
    applet: json(),
    param: json(),
    requires: json(),
    platform: json(),
    roaming: json(),
  },
);
export interface CardWidget extends RecordOf<typeof CardWidgetSchema> {}

export class WidgetModel extends BaseModel {
  static override readonly schema = WidgetSchema;
}

export class CardWidgetModel extends BaseModel {
  static override readonly schema = CardWidgetSchema;
}
