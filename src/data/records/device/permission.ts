/** The last known status of each device permission. Its event times are ISO texts, not dates. */
import { PermissionFeature, PermissionStatus, PermissionUtils } from '@/core/permissions/vocabulary';
import type { Database, Stored } from '@/platform/database/types';
import { BaseModel } from '../base/baseModel';
import { date, list, newId, oneOf, optional, type RecordOf, recordSchema, text } from '../base/schema';

export const PermissionSchema = recordSchema('Permission', {
  id: newId,
  feature: oneOf(PermissionFeature),
  status: oneOf(PermissionStatus),
  options: list(text),
  grantedAt: optional(text),
  revokedAt: optional(text),
  lastChecked: text,
  createdAt: date,
  modifiedAt: optional(date),
  deletedAt: optional(date),
});
export interface Permission extends RecordOf<typeof PermissionSchema> {}

export class PermissionModel extends BaseModel {
  static override readonly schema = PermissionSchema;

  static createPermission(
    database: Database,
    feature: PermissionFeature,
    status: PermissionStatus,
    options: readonly string[] = [],
  ): Stored<Permission> {
    const permission = PermissionUtils.create(feature, status, [...options]);
    const now = new Date(permission.lastChecked);
    return database.create<Permission>('Permission', {
      ...permission,
      id: BaseModel.generateId(),
      createdAt: now,
      modifiedAt: now,
    });
  }
}
