/** What a widget keeps for one card: at most one record a card and widget key. */

import { isObject } from '@/core/util/objects';
import { BaseInstance } from '../base/baseInstance';
import { BaseModel } from '../base/baseModel';
import { partsOfList } from '../base/members';
import { type Row, withChangedMembers } from '../base/rows';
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
} from '../base/schema';
import { fieldAsText } from '../base/stringified';
import { partsOfBags } from './bagParts';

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

/** The counts that the badge really has; null when it has none. */
export function sanitizeBadgeForCreate(badge: unknown): Row | null {
  const counts = isObject(badge)
    ? Object.entries(badge).filter(([, count]) => count !== null && count !== undefined)
    : [];
  return counts.length ? Object.fromEntries(counts) : null;
}

export class WidgetDataModel extends BaseModel {
  static override readonly schema = WidgetDataSchema;
  /** A game's level is reached on one phone, say, and its name given on another. */
  static override readonly fieldsOfMembers = ['data'];

  protected static override membersIn(record: object, value: unknown): unknown {
    const key: unknown = Reflect.get(record, 'key');
    if (key === 'bag' && isObject(value)) return partsOfBags(value);
    return key === 'order' && isObject(value) ? partsOfList(value, 'orders', 'id') : value;
  }

  /** Orders the server writes, too: its word on one holds. */
  static override isSettledBy(row: Row, change: string): boolean {
    return row.key === 'order' && change.startsWith('data.') && fieldAsText(row, change) !== undefined;
  }

  /** Another phone may have begun the same document. */
  protected static override deltaOfNew(row: Row): string[] {
    const delta = super.deltaOfNew(row);
    if (!isObject(row.data)) return delta;
    const others = delta.filter((name) => name !== 'data');
    return withChangedMembers(others, 'data', {}, this.membersIn(row, row.data));
  }

  static override preProcess(data: Row): Row {
    const row = super.preProcess(data);
    return 'badge' in row ? { ...row, badge: sanitizeBadgeForCreate(row.badge) } : row;
  }

  /** When there is nothing to count, the server leaves the badge out. */
  static override fromServer(row: Row): Row {
    return { badge: null, ...row };
  }
}

/** What a badge counts: the server writes anything there. */
export const normalizeUnreadCount = (value: unknown): number => (typeof value === 'number' && value > 0 ? value : 0);

export class WidgetDataInstance extends BaseInstance<WidgetData> {
  static override readonly model = WidgetDataModel;

  get isVisible(): boolean {
    return this.instance.visible === true;
  }
  get unreadCount(): number {
    return normalizeUnreadCount(this.instance.badge?.unread);
  }
  get validCount(): number {
    return this.instance.badge?.valid ?? 0;
  }
  get hasUnread(): boolean {
    return this.unreadCount > 0;
  }
  get hasValid(): boolean {
    return this.validCount > 0;
  }
  get widgetKey(): string {
    return this.instance.key;
  }
  get isUnread(): boolean {
    return this.hasUnread;
  }
  get stats(): { valid: number; unread: number } {
    return { valid: this.validCount, unread: this.unreadCount };
  }
}
