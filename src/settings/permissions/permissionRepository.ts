/**
 * What the person allows this app: one record a feature with the last status that the system
 * reported. The system decides, so its answer is read again whenever the app comes to the front;
 * changes are announced here and reported to the server.
 */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import {
  NATIVE_STATUS_MAP,
  PERMISSION_FEATURES,
  PermissionFeature,
  PermissionStatus,
  PermissionStatusUtils,
  PLATFORM_PERMISSION_MAP,
} from '@/core/permissions/vocabulary';
import { DatabaseManager } from '@/data/database/manager';
import { type Permission, PermissionModel } from '@/data/records/device/permission';
import { FeatureError } from '@/data/repositoryBase/featureError';
import { ModelRepository, type ValidationResult, type Values } from '@/data/repositoryBase/modelRepository';
import { DND_ALL, lock, release } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { appState } from '@/platform/appState';
import { backgroundFetch } from '@/platform/backgroundFetch';
import type { Database, Stored } from '@/platform/database/types';
import { permissions } from '@/platform/permissions';
import type { NotificationPermission, SystemPermissionStatus } from '@/platform/permissions/types';
import { registerInstallation } from '@/settings/installation/facts';
import { eventBuffer } from './eventBuffer';

export const PERMISSION_CONSTANTS = {
  ERRORS: {
    NOT_FOUND: 'PERMISSION_NOT_FOUND',
    CREATION_FAILED: 'PERMISSION_CREATION_FAILED',
    UPDATE_FAILED: 'PERMISSION_UPDATE_FAILED',
    DELETE_FAILED: 'PERMISSION_DELETE_FAILED',
    QUERY_FAILED: 'PERMISSION_QUERY_FAILED',
    CHECK_FAILED: 'PERMISSION_CHECK_FAILED',
    REFRESH_FAILED: 'PERMISSION_REFRESH_FAILED',
    REQUEST_FAILED: 'PERMISSION_REQUEST_FAILED',
    INVALID_DATA: 'PERMISSION_INVALID_DATA',
    VALIDATION_FAILED: 'PERMISSION_VALIDATION_FAILED',
    APP_BACKGROUNDED: 'PERMISSION_APP_BACKGROUNDED',
  },
  DEFAULTS: { STATUS: PermissionStatus.UNKNOWN, OPTIONS: [] as readonly string[] },
} as const;
const { ERRORS } = PERMISSION_CONSTANTS;

export class PermissionError extends FeatureError {
  override readonly name = 'PermissionError';
}

/** Read again at the start and whenever the app comes to the front. */
const CRITICAL_REFRESH: readonly PermissionFeature[] = [
  PermissionFeature.NOTIFICATIONS,
  PermissionFeature.BIOMETRICS,
  PermissionFeature.CAMERA,
  PermissionFeature.PHOTOS,
  PermissionFeature.LOCATION,
  PermissionFeature.CONTACTS,
  PermissionFeature.BACKGROUND_FETCH,
];

const PERMISSION_SYNC = 'permission_sync';
const MAX_WAIT_MS = 1500;

const { ALLOWED, BLOCKED, DENIED, UNKNOWN } = PermissionStatus;
const { BACKGROUND_FETCH, LOCATION, NOTIFICATIONS } = PermissionFeature;
const { isGranted } = PermissionStatusUtils;

interface Answer {
  status: PermissionStatus;
  options: readonly string[];
}
interface RequestAnswer extends Answer {
  granted: boolean;
}

const settingsThatAreOn = ({ settings }: NotificationPermission): string[] =>
  Object.keys(settings).filter((name) => settings[name]);

const sameTexts = (one: readonly string[], other: readonly string[]): boolean =>
  one.length === other.length && one.every((text, index) => text === other[index]);

const isMember = (table: Readonly<Record<string, string>>, value: unknown): boolean =>
  Object.values(table).some((member) => member === value);

export class PermissionRepositoryService extends ModelRepository<Permission> {
  private isDisposed = false;
  private readonly pendingBackgroundTasks = new Set<Promise<void>>();
  private readonly unsubscribe: Array<() => void> = [];

  constructor(database: Database, eventEmitter: EventBus) {
    super(database, PermissionModel, 'PermissionRepositoryService', eventEmitter);
    this.unsubscribe.push(
      appState.watch((phase) => {
        if (phase !== 'active') return;
        this.runInBackground(() => this.refreshCriticalPermissions(), 'app foreground permission refresh');
      }),
      eventEmitter.on(Events.NOTIFICATION_TOKEN_UPDATED, this.handleTokenUpdated, this.name),
    );
    this.runInBackground(() => this.refreshCriticalPermissions(), 'initial permission sync');
  }

  protected getCreateEventType(): string {
    return Events.PERMISSION_CREATED;
  }
  protected getUpdateEventType(): string {
    return Events.PERMISSION_UPDATED;
  }
  protected getDeleteEventType(): string {
    return Events.PERMISSION_DELETED;
  }

  async findByFeature(feature: PermissionFeature): Promise<Stored<Permission> | null> {
    try {
      return await this.safeExecute(() => this.storedOf(feature), 'findByFeature');
    } catch (cause) {
      throw new PermissionError('Failed to find permission by feature', ERRORS.NOT_FOUND, cause);
    }
  }

  /** Reads the system's status and stores what changed. Without a database, the record answered is a passing one. */
  async checkPermission(feature: PermissionFeature): Promise<Permission> {
    const answer = await this.askForStatus(feature);
    // Until a request was blocked, the system's "denied" only says that it may still ask.
    const status = answer.status === DENIED ? UNKNOWN : answer.status;
    const { options } = answer;
    if (this.isDisposed) return passingRecord(feature, status, options);
    try {
      const known = await this.findByFeature(feature);
      if (!known) return await this.create(firstRecord(feature, status, options));
      if (known.status === status && sameTexts(known.options, options)) return known;
      return await this.storeChange(known, status, options);
    } catch (cause) {
      this.logger.warn('DB operation failed for feature', { feature }, cause);
      return passingRecord(feature, status, options);
    }
  }

  /** Shows the system's prompt where it still may. True when the feature may be used afterwards. */
  async requestPermission(feature: PermissionFeature): Promise<boolean> {
    // No engagement may pop up over the system's prompt.
    store.dispatch(lock(DND_ALL));
    try {
      if (feature === BACKGROUND_FETCH) return (await backgroundFetch.status()) === 'available';
      const given = await this.quickCheck(feature);
      const { granted, status, options } = given ?? (await this.ask(feature));
      const isNews = given !== null || (await this.findByFeature(feature))?.status !== status;
      // The person may have signed out while the prompt was up.
      if (isNews && !this.isDisposed) await this.updatePermissionStatus(feature, status, options);
      return this.announceRequest(feature, granted, status);
    } catch (cause) {
      this.logger.error('Request permission failed', { feature }, cause);
      if (cause instanceof PermissionError) throw cause;
      throw new PermissionError('Failed to request permission', ERRORS.REQUEST_FAILED, cause);
    } finally {
      store.dispatch(release(DND_ALL));
    }
  }

  async updatePermissionStatus(
    feature: PermissionFeature,
    status: PermissionStatus,
    options: readonly string[] = PERMISSION_CONSTANTS.DEFAULTS.OPTIONS,
  ): Promise<Stored<Permission>> {
    try {
      const known = this.storedOf(feature);
      const now = new Date().toISOString();
      const record = known
        ? await this.update(known.id, {
            status,
            options,
            grantedAt: isGranted(status) ? now : known.grantedAt,
            revokedAt: status === BLOCKED ? now : null,
            lastChecked: now,
          })
        : this.realm.write(() => PermissionModel.createPermission(this.realm, feature, status, options));
      const change = { feature, status, options, permissionId: record.id };
      this.emitEvent(Events.PERMISSION_STATUS_CHANGED, change);
      eventBuffer.addEvent(Events.PERMISSION_STATUS_CHANGED, change);
      if (feature === LOCATION) this.announceLocation(status, [DENIED, BLOCKED]);
      this.runInBackground(() => this.syncPermissionsToBackend(), 'permission backend sync');
      return record;
    } catch (cause) {
      throw new PermissionError('Failed to update permission status', ERRORS.UPDATE_FAILED, cause);
    }
  }

  async refreshPermissions(features: readonly PermissionFeature[] = PERMISSION_FEATURES): Promise<Permission[]> {
    try {
      const records: Permission[] = [];
      for (const feature of features) records.push(await this.checkPermission(feature));
      this.emitEvent(Events.PERMISSIONS_REFRESHED, { features, count: records.length });
      return records;
    } catch (cause) {
      throw new PermissionError('Failed to refresh permissions', ERRORS.REFRESH_FAILED, cause);
    }
  }

  async refreshCriticalPermissions(): Promise<void> {
    for (const feature of CRITICAL_REFRESH) {
      if (this.isDisposed) return;
      try {
        await this.checkPermission(feature);
      } catch (cause) {
        this.logger.warn('Failed to check permission', { feature }, cause);
      }
    }
  }

  async describeForBackend() {
    const stored = await this.find();
    return stored.map(({ feature, status, options, grantedAt, revokedAt }) => ({
      feature,
      status,
      options: [...options],
      grantedAt,
      revokedAt,
    }));
  }

  /** All statuses at once; offline, the queue sends those of the moment when the network is back. */
  async syncPermissionsToBackend(): Promise<void> {
    if (this.isDisposed) return;
    await registerInstallation({ permissions: await this.describeForBackend() }, PERMISSION_SYNC);
  }

  runInBackground(task: () => Promise<unknown>, context: string): void {
    if (this.isDisposed) return;
    const running = task()
      .then(
        () => undefined,
        (cause: unknown) => {
          if (!this.isDisposed) this.logger.warn('Background task failed', { context }, cause);
        },
      )
      .finally(() => this.pendingBackgroundTasks.delete(running));
    this.pendingBackgroundTasks.add(running);
  }

  async waitForPendingBackgroundTasks(timeout = MAX_WAIT_MS): Promise<void> {
    if (!this.pendingBackgroundTasks.size) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const timeUp = new Promise<void>((resolve) => {
      timer = setTimeout(resolve, timeout);
    });
    await Promise.race([Promise.all(this.pendingBackgroundTasks), timeUp]);
    clearTimeout(timer);
  }

  getPlatformPermission(feature: PermissionFeature) {
    return PLATFORM_PERMISSION_MAP[feature];
  }

  mapNativeStatus(answer: SystemPermissionStatus): PermissionStatus {
    return NATIVE_STATUS_MAP[answer] ?? UNKNOWN;
  }

  protected override async onDispose(): Promise<void> {
    this.isDisposed = true;
    for (const end of this.unsubscribe.splice(0)) end();
    await this.waitForPendingBackgroundTasks();
  }

  /** Overlapping checks may each have found no record: the later one takes over that of the earlier. */
  protected override performCreate(data: Values): Stored<Permission> {
    return super.performCreate({ ...data, id: this.storedOf(data.feature)?.id ?? data.id });
  }

  protected override validateForCreate({ feature, status }: Values): ValidationResult {
    if (!isMember(PermissionFeature, feature)) {
      throw new PermissionError('Invalid permission feature', ERRORS.INVALID_DATA);
    }
    if (!isMember(PermissionStatus, status)) {
      throw new PermissionError('Invalid permission status', ERRORS.INVALID_DATA);
    }
    return { isValid: true, errors: [], warnings: [] };
  }

  protected override validateForUpdate(_id: string, changes: Values): ValidationResult {
    // What the changes leave alone is valid already.
    return this.validateForCreate({ feature: PermissionFeature.CAMERA, status: UNKNOWN, ...changes });
  }

  private readonly handleTokenUpdated = (): void =>
    this.runInBackground(async () => {
      await this.refreshPermissions([NOTIFICATIONS]);
      await this.syncPermissionsToBackend();
    }, 'notification token permission refresh');

  private storedOf(feature: unknown): Stored<Permission> | null {
    return this.records(true).filtered('feature == $0', feature)[0] ?? null;
  }

  private async askForStatus(feature: PermissionFeature): Promise<Answer> {
    if (feature === BACKGROUND_FETCH) return this.readBackgroundFetch();
    const permission = this.getPlatformPermission(feature);
    if (!permission) return { status: ALLOWED, options: [] };
    try {
      if (permission !== NOTIFICATIONS) {
        return { status: this.mapNativeStatus(await permissions.check(permission)), options: [] };
      }
      const answer = await permissions.checkNotifications();
      return { status: this.mapNativeStatus(answer.status), options: settingsThatAreOn(answer) };
    } catch (cause) {
      throw new PermissionError('Failed to check permission', ERRORS.CHECK_FAILED, cause);
    }
  }

  private async readBackgroundFetch(): Promise<Answer> {
    try {
      const status = await backgroundFetch.status();
      if (status === 'available') return { status: ALLOWED, options: ['enabled'] };
      return { status: status === 'denied' || status === 'restricted' ? BLOCKED : UNKNOWN, options: [] };
    } catch (cause) {
      this.logger.warn('Background fetch status check failed', {}, cause);
      return { status: ALLOWED, options: [] };
    }
  }

  private async storeChange(
    known: Stored<Permission>,
    status: PermissionStatus,
    options: readonly string[],
  ): Promise<Stored<Permission>> {
    const { feature, status: previousStatus, grantedAt, revokedAt } = known;
    const now = new Date().toISOString();
    const revoked = status === BLOCKED ? (revokedAt ?? now) : revokedAt;
    const record = await this.update(known.id, {
      status,
      options,
      grantedAt: status === ALLOWED ? (grantedAt ?? now) : grantedAt,
      revokedAt: status === UNKNOWN ? null : revoked,
      lastChecked: now,
    });
    this.emitEvent(Events.PERMISSION_STATUS_CHANGED, {
      feature,
      status,
      previousStatus,
      options,
      permissionId: record.id,
    });
    if (feature === LOCATION) this.announceLocation(status, [BLOCKED]);
    this.runInBackground(() => this.syncPermissionsToBackend(), 'permission status change sync');
    return record;
  }

  /** The answer for a permission that was given before: no prompt is needed then. */
  private async quickCheck(feature: PermissionFeature): Promise<RequestAnswer | null> {
    const permission = this.getPlatformPermission(feature);
    if (!permission || permission === NOTIFICATIONS) return null;
    try {
      const status = this.mapNativeStatus(await permissions.check(permission));
      return isGranted(status) ? { granted: true, status, options: [] } : null;
    } catch (cause) {
      this.logger.warn('Quick permission check failed, continuing with request', { feature }, cause);
      return null;
    }
  }

  private async ask(feature: PermissionFeature): Promise<RequestAnswer> {
    const permission = this.getPlatformPermission(feature);
    if (!permission) return { granted: true, status: ALLOWED, options: [] };
    if (permission === NOTIFICATIONS) {
      const answer = await permissions.requestNotifications(['alert', 'badge', 'sound']);
      const granted = answer.status === 'granted';
      return { granted, status: granted ? ALLOWED : DENIED, options: settingsThatAreOn(answer) };
    }
    const status = this.mapNativeStatus(await permissions.request(permission));
    return { granted: isGranted(status), status, options: [] };
  }

  private announceRequest(feature: PermissionFeature, granted: boolean, status: PermissionStatus): boolean {
    const request = { feature, granted, status };
    this.emitEvent(Events.PERMISSION_REQUESTED, request);
    eventBuffer.addEvent(Events.PERMISSION_REQUESTED, request);
    return granted;
  }

  private announceLocation(status: PermissionStatus, refusals: readonly PermissionStatus[]): void {
    if (isGranted(status)) {
      const permission = { granted: true, status, precise: status === ALLOWED };
      this.emitEvent(Events.LOCATION_PERMISSION_GRANTED, { permission });
    } else if (refusals.includes(status)) {
      this.emitEvent(Events.LOCATION_PERMISSION_DENIED, { permission: { granted: false, status } });
    }
  }
}

function firstRecord(feature: PermissionFeature, status: PermissionStatus, options: readonly string[]) {
  const now = new Date().toISOString();
  return {
    feature,
    status,
    options: [...options],
    grantedAt: status === ALLOWED ? now : null,
    revokedAt: status === BLOCKED ? now : null,
    lastChecked: now,
  };
}

function passingRecord(feature: PermissionFeature, status: PermissionStatus, options: readonly string[]): Permission {
  const now = new Date();
  return {
    ...firstRecord(feature, status, options),
    id: `temp_${feature}_${now.getTime()}`,
    grantedAt: null,
    revokedAt: null,
    createdAt: now,
    modifiedAt: now,
    deletedAt: null,
  };
}

export const createPermissionRepositoryService = (eventEmitter: EventBus): PermissionRepositoryService =>
  new PermissionRepositoryService(DatabaseManager.getInstance(), eventEmitter);

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.PERMISSION_STATUS_CHANGED]: {
      feature: PermissionFeature;
      status: PermissionStatus;
      previousStatus?: PermissionStatus;
      options?: readonly string[];
      permissionId?: string;
    };
  }
}

declare module '@/core/services' {
  interface PartyServices {
    permissionRepository: PermissionRepositoryService;
  }
}
