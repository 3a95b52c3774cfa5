/**
 * The record of this installation: what phone and build it is, what it can do, where it last was
 * and whether the app is in front. It stays on the device; the backend learns the facts from the
 * requests, and of changed capabilities by a call that waits for the network.
 *
 * Sign-out deletes the record; the next start makes a new one.
 */
import { ErrorCategory, ErrorHandler, ErrorSeverity } from '@/core/errors/errorHandler';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getCountry, initializeLocale } from '@/core/locale/locale';
import { getValue } from '@/core/util/objects';
import { DatabaseManager } from '@/data/database/manager';
import { type Installation, InstallationModel, InstallationState } from '@/data/records/device/installation';
import { ServiceLifecycle } from '@/data/repositoryBase/baseService';
import { FeatureError } from '@/data/repositoryBase/featureError';
import {
  ModelRepository,
  type OperationContext,
  type ValidationResult,
  type Values,
} from '@/data/repositoryBase/modelRepository';
import { appState } from '@/platform/appState';
import type { Database, Stored } from '@/platform/database/types';
import { deferOperation } from '../deferredOperations';
import { type PositionFix, readPosition } from '../positions';
import type { AppListConfig } from '../service/appList';
import type { SettingsService } from '../service/settingsService';
import {
  type CapabilityEntry,
  detectCapabilities,
  getAppInfo,
  getDeviceInfo,
  getOSInfo,
  initializePayments,
} from './facts';
import { getInstalledAppList } from './installedApps';

export const INSTALLATION_CONSTANTS = {
  ERRORS: {
    NOT_FOUND: 'INSTALLATION_NOT_FOUND',
    INVALID_DATA: 'INSTALLATION_INVALID_DATA',
    INVALID_DEVICE_UUID: 'INSTALLATION_INVALID_DEVICE_UUID',
    INVALID_STATE: 'INSTALLATION_INVALID_STATE',
  },
  DEFAULTS: { STATE: InstallationState.ACTIVE },
} as const;
const { ERRORS, DEFAULTS } = INSTALLATION_CONSTANTS;

const REQUIRED_BLOCKS = ['device', 'os', 'app', 'payments'];
const STATES: readonly string[] = Object.values(InstallationState);

export class InstallationError extends FeatureError {
  override readonly name = 'InstallationError';
}

/** Has the backend learn what the phone can do; false when the queue takes no more. */
export const deferCapabilitySync = (capabilities: readonly unknown[]): boolean =>
  deferOperation('capability_sync', { capabilities }, { priority: 'low' });

const pointOf = ({ lat, lng }: Pick<PositionFix, 'lat' | 'lng'>) => ({ type: 'Point', coordinates: [lng, lat] });

/** Order doesn't matter, except within the support of one capability: the best comes first there. */
function isSameAbility(known: Installation['capabilities'], found: readonly CapabilityEntry[]): boolean {
  const supportOf = (details: unknown): string => JSON.stringify(getValue(details, 'support') ?? []);
  const byType = new Map([...known].map((entry) => [entry.type, entry]));
  return (
    known.length === found.length &&
    found.every(({ type, available, version, details }) => {
      const entry = byType.get(type);
      return (
        entry?.available === available && entry.version === version && supportOf(entry.details) === supportOf(details)
      );
    })
  );
}

export class InstallationRepositoryService extends ModelRepository<Installation> {
  private stopWatching: (() => void) | null = null;

  constructor(
    database: Database,
    eventEmitter: EventBus,
    private readonly settingsService: Pick<SettingsService, 'getApp'>,
  ) {
    super(database, InstallationModel, 'InstallationRepositoryService', eventEmitter);
  }

  protected getCreateEventType(): string {
    return Events.INSTALLATION_CREATED;
  }
  protected getUpdateEventType(): string {
    return Events.INSTALLATION_UPDATED;
  }
  protected getDeleteEventType(): string {
    return Events.INSTALLATION_DELETED;
  }

  findByDeviceUuid(deviceUuid: string): Promise<Stored<Installation> | null> {
    return this.safeExecute(() => {
      this.validateDeviceUuid(deviceUuid);
      return this.records().filtered('deviceUuid == $0', deviceUuid)[0] ?? null;
    }, 'findByDeviceUuid');
  }

  getCurrentInstallation(): Promise<Stored<Installation> | null> {
    return this.safeExecute(() => this.records().sorted('createdAt', true)[0] ?? null, 'getCurrentInstallation');
  }

  updateState(id: string, newState: InstallationState): Promise<Stored<Installation>> {
    return this.safeExecute(async () => {
      this.validateState(newState);
      const installation = await this.findById(id);
      if (!installation) throw new InstallationError('Installation not found', ERRORS.NOT_FOUND);
      const { state: oldState } = installation;
      const now = new Date();
      const updated = await this.update(id, { state: newState, stateSince: now, lastSeenAt: now });
      this.emitEvent(Events.INSTALLATION_STATE_CHANGED, { id, oldState, newState });
      return updated;
    }, 'updateState');
  }

  /** Makes the record when there is none, for whoever is signed in. Never fails: the app starts without one, too. */
  async initializeRecord(personId: string | null = null): Promise<void> {
    try {
      if (await this.getCurrentInstallation()) return;
      const [device, locale, capabilities, payments, appList] = await Promise.all([
        getDeviceInfo(),
        initializeLocale(),
        detectCapabilities(),
        initializePayments(),
        this.findInstalledApps(),
      ]);
      await this.create({
        loggedIn: personId !== null,
        personId,
        deviceUuid: device.uuid,
        device,
        os: getOSInfo(),
        app: getAppInfo(),
        locale,
        capabilities,
        payments,
        appList,
      });
      void this.locate();
      deferCapabilitySync(capabilities);
    } catch (cause) {
      this.logger.error('Failed to initialize installation record', cause);
    }
  }

  /** Follows the app's state and the phone's moves until it is stopped. Never fails. */
  async startAppStateMonitoring(): Promise<void> {
    try {
      if (this.stopWatching) return;
      const installation = await this.getCurrentInstallation();
      // Meanwhile it may have been started a second time, or the mode may have ended.
      if (this.stopWatching || this.lifecycle === ServiceLifecycle.DISPOSED) return;
      if (!installation) {
        this.logger.warn('No installation found, skipping AppState monitoring');
        return;
      }
      const { id } = installation;
      const endings = [
        appState.watch((phase) => void this.handleAppStateChange(id, phase)),
        this.eventEmitter.on(Events.LOCATION_SIGNIFICANT_CHANGE, this.followMove, this.name),
      ];
      this.stopWatching = () => {
        for (const end of endings) end();
      };
    } catch (cause) {
      this.logger.warn('Failed to start AppState monitoring', {}, cause);
    }
  }

  stopAppStateMonitoring(): void {
    this.stopWatching?.();
    this.stopWatching = null;
  }

  override dispose(): Promise<void> {
    this.stopAppStateMonitoring();
    return super.dispose();
  }

  async refreshCapabilities(): Promise<void> {
    try {
      const installation = await this.getCurrentInstallation();
      if (!installation) return;
      const capabilities = await detectCapabilities();
      const { id, capabilities: known } = installation;
      if (isSameAbility(known, capabilities)) return;
      const previous = known.length;
      await this.update(id, { capabilities });
      if (!deferCapabilitySync(capabilities)) {
        this.logger.warn('capabilities sync could not be queued (deferred queue cap reached)');
      }
      this.logger.debug('capabilities refreshed', { previous, next: capabilities.length });
    } catch (cause) {
      this.logger.warn('capabilities refresh failed', {}, cause);
    }
  }

  async refreshAppList(): Promise<void> {
    try {
      const installation = await this.getCurrentInstallation();
      if (!installation) return;
      const appList = await this.findInstalledApps();
      const known = [...installation.appList];
      if (appList.length === known.length && appList.every((app) => known.includes(app))) return;
      await this.update(installation.id, { appList });
      this.logger.debug('appList refreshed', { previous: known.length, next: appList.length });
    } catch (cause) {
      this.logger.warn('appList refresh failed', {}, cause);
    }
  }

  async handleAppStateChange(id: string, phase: string): Promise<void> {
    try {
      await this.updateState(id, this.mapAppStateToInstallationState(phase));
    } catch (cause) {
      await ErrorHandler.handleError(cause, ErrorCategory.INSTALLATION, ErrorSeverity.MEDIUM, {
        feature: 'appStateMonitoring',
        action: 'handleAppStateChange',
      });
    }
  }

  mapAppStateToInstallationState(phase: string): InstallationState {
    return Object.values(InstallationState).find((state) => state === phase) ?? InstallationState.UNKNOWN;
  }

  validateDeviceUuid(deviceUuid: unknown): void {
    if (typeof deviceUuid === 'string' && deviceUuid.trim()) return;
    throw new InstallationError('Invalid device UUID', ERRORS.INVALID_DEVICE_UUID);
  }

  validateState(state: unknown): void {
    if (STATES.some((known) => known === state)) return;
    throw new InstallationError(`Invalid state: ${state}. Must be one of: ${STATES.join(', ')}`, ERRORS.INVALID_STATE);
  }

  protected override beforeCreate(data: Values, context: OperationContext): Promise<Values> | Values {
    const now = new Date();
    const defaults = {
      state: DEFAULTS.STATE,
      stateSince: now,
      lastSeenAt: now,
      loggedIn: false,
      capabilities: [],
      appList: [],
    };
    return super.beforeCreate({ ...defaults, ...data }, context);
  }

  protected override validateForCreate(data: Values): ValidationResult {
    this.validateDeviceUuid(data.deviceUuid);
    const missing = REQUIRED_BLOCKS.find((block) => !data[block]);
    if (missing) throw new InstallationError(`${missing} info is required`, ERRORS.INVALID_DATA);
    return { isValid: true, errors: [], warnings: [] };
  }

  protected override validateForUpdate(_id: string, changes: Values): ValidationResult {
    const code = ERRORS.INVALID_DATA;
    if (!Object.keys(changes).length) {
      const nothing = { field: 'changes', message: 'Update data is required', code };
      return { isValid: false, errors: [nothing], warnings: [] };
    }
    const checks = { deviceUuid: this.validateDeviceUuid, state: this.validateState };
    const errors = Object.entries(checks).flatMap(([field, check]) => {
      if (!(field in changes)) return [];
      try {
        check(changes[field]);
        return [];
      } catch (cause) {
        return { field, message: cause instanceof Error ? cause.message : `Invalid ${field}`, code };
      }
    });
    return { isValid: !errors.length, errors, warnings: [] };
  }

  private findInstalledApps(): Promise<string[]> {
    return getInstalledAppList(getCountry(), this.settingsService.getApp<AppListConfig>('apps'));
  }

  private async writePosition(position: Pick<PositionFix, 'lat' | 'lng'>): Promise<void> {
    const installation = await this.getCurrentInstallation();
    if (installation) await this.update(installation.id, { geo: pointOf(position) });
  }

  private async locate(): Promise<void> {
    const request = { enableHighAccuracy: false, timeout: 5000, maximumAge: 30_000 };
    // Many phones don't tell: the person has not allowed it yet.
    const position = await readPosition(request).catch(() => null);
    if (!position) return;
    await this.writePosition(position).catch((cause) => this.logger.warn('Background GPS update failed', {}, cause));
  }

  private readonly followMove = async ({ position }: { position: PositionFix }): Promise<void> => {
    await this.writePosition(position).catch((cause) =>
      this.logger.warn('Failed to write installation.geo on location change', {}, cause),
    );
  };
}

export const createInstallationRepositoryService = (
  eventEmitter: EventBus,
  settingsService: Pick<SettingsService, 'getApp'>,
): InstallationRepositoryService =>
  new InstallationRepositoryService(DatabaseManager.getInstance(), eventEmitter, settingsService);

declare module '@/core/services' {
  interface PartyServices {
    installationRepository: InstallationRepositoryService;
  }
}
