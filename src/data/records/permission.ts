/** The last known status of each device permission. Its event times are ISO texts, not dates. */
import { date, list, newId, optional, type RecordOf, recordSchema, text } from './base/schema';

export const PermissionSchema = recordSchema('Permission', {
  id: newId,
  /** A PermissionFeature. */
  feature: text,
  /** A PermissionStatus. */
  status: text,
  options: list(text),
  grantedAt: optional(text),
  revokedAt: optional(text),
  lastChecked: text,
  createdAt: date,
  modifiedAt: optional(date),
  deletedAt: optional(date),
});
export interface Permission extends RecordOf<typeof PermissionSchema> {}
