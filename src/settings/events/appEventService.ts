/**
 * Records how the app is used: the events of the enrichment table become records, which go to the
 * server in batches and are then gone from the phone. What fails here is logged and never reaches
 * whoever announced the event.
 */
import { NETWORK, UNKNOWN } from '@/core/errors/codes';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { PermissionFeature, PermissionStatus } from '@/core/permissions/vocabulary';
import { getPartyServices, type PartyServices } from '@/core/services';
import { getValue, isEmptyObj, isObject, type PlainObject } from '@/core/util/objects';
import type { AppEvent } from '@/data/records/device/appEvent';
import type { AppEventRepositoryService } from './appEventRepository';
import {
  ENRICHMENT_CONFIGS,
  type EnrichmentConfig,
  getEnrichmentConfig,
  shouldSkipEvent,
  shouldSyncImmediately,
} from './enrichment';
import { pick, RelatedRecords } from './relatedRecords';

/**
 * Only "threshold" asks for a full batch of stored records; the others are content with one. Past
 * that check the reason serves the log lines alone.
 */
type UploadReason = 'threshold' | 'network_reconnect' | 'app_background' | 'immediate';

/** What the log asks of the synchronisation above it. */
export interface AppEventSync {
  /**
   * One call is one batch. Uploaded records must be gone from the table when it resolves, since
   * progress is measured by counting what is left.
   */
  sync(model: 'AppEvent'): Promise<{ success: boolean; appError?: { code: string; message: string } }>;
}

interface LocationContexts {
  /** From what is known already; never a new fix. */
  getLocationContext(): { position?: LocationFix | null; country?: string | null } | null;
}
interface LocationFix {
  lat: number;
  lng: number;
  accuracy?: number | null;
}

/**
 * The location service is optional here: without it, events are recorded with no location.
 */
type ReadServices = Pick<PartyServices, 'permissionRepository'> & { locationService?: LocationContexts };

const SERVICE_NAME = 'AppEventService';
const BATCH_SIZE = 50;
/** Two components announce the same change of country. */
const SAME_CHANGE_MS = 60_000;
/** The log's own error records: they wait for company. */
const ERROR_OBJECT = 'system';

/**
 * These two share one guard flag, so an error of either kind is dropped while one of the other is
 * being recorded.
 */
const ERROR_EVENTS: readonly string[] = [Events.APP_ERROR, Events.SYSTEM_ERROR];
/** The server is out of reach for now: no reason for a warning. */
const PAUSING_CODES: readonly unknown[] = [
  NETWORK.NETWORK_OFFLINE,
  NETWORK.NETWORK_TIMEOUT,
  NETWORK.REQUEST_CIRCUIT_OPEN,
  UNKNOWN.UNKNOWN_GENERIC,
];

const log = logger(SERVICE_NAME);

/** "widget.long.pressed" happened to a widget: it was "long.pressed". */
function splitName(event: string): { object: string; action: string } {
  // Cuts at the first dot only. A name without a dot keeps its whole text as the action, under the
  // object "unknown".
  const dot = event.indexOf('.');
  return dot < 0 ? { object: 'unknown', action: event } : { object: event.slice(0, dot), action: event.slice(dot + 1) };
}

/**
 * Accepts a Date, a date string or milliseconds. A missing path, another type or an unreadable
 * date such as "soon" falls back to the present time, so a record always has a valid one.
 */
function timeOf({ occurredAt }: EnrichmentConfig, payload: PlainObject): Date {
  const value = occurredAt === undefined ? null : getValue(payload, occurredAt);
  const time = value instanceof Date || typeof value === 'string' || typeof value === 'number' ? new Date(value) : null;
  return time && !Number.isNaN(time.getTime()) ? time : new Date();
}

/**
 * Drops null and undefined at the top level only; false, 0 and empty text are facts and stay.
 */
const withoutMissing = (values: PlainObject = {}): PlainObject =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => value !== undefined && value !== null));

/**
 * Gives "SG->MY", or "->MY" when the previous country is unknown. Null means that the event is not
 * subject to the check for repeats.
 */
function countryChangeOf(event: string, { country, previousCountry }: PlainObject): string | null {
  return event === Events.LOCATION_COUNTRY_CHANGED && country ? `${previousCountry ?? ''}->${country}` : null;
}

/**
 * An announced event passes through handleEvent to record, which stores it; the announcement of
 * the stored record comes back to countRecord, which starts an upload at fifty. The service can be
 * initialised again after dispose.
 */
export class AppEventService {
  private started = false;
  /**
   * Not simply the opposite of started: it is false before the first initialize too, so
   * handleEvent records when called directly on a new service.
   */
  private isDisposed = false;
  private isSyncing = false;
  /** Records made since the last upload. */
  private pendingEventCount = 0;
  private handlingErrorEvent = false;
  /**
   * Set only after the record is stored, so a change whose storing failed is not taken for a
   * repeat.
   */
  private lastCountryChangeKey: string | null = null;
  private lastCountryChangeAt = 0;
  private unsubscribe: Array<() => void> = [];
  private readonly relatedRecords = new RelatedRecords();

  /**
   * The engine comes as a function that is called for each batch, so it need not exist yet when
   * the service is built.
   */
  constructor(
    private readonly repository: AppEventRepositoryService,
    private readonly eventEmitter: EventBus,
    private readonly getSyncEngine: () => AppEventSync,
  ) {}

  initialize(): void {
    if (this.started) {
      log.warn('AppEventService already initialized');
      return;
    }
    this.started = true;
    this.isDisposed = false;
    const follow = (event: string, handler: (payload: unknown) => unknown): void => {
      this.unsubscribe.push(this.eventEmitter.on(event, handler, SERVICE_NAME));
    };
    for (const event of Object.keys(ENRICHMENT_CONFIGS)) follow(event, (payload) => this.handleEvent(event, payload));
    follow(Events.APPEVENT_CREATED, (payload) => this.countRecord(payload));
    follow(Events.NETWORK_ONLINE, () => this.checkAndTriggerSync('network_reconnect'));
    // The counter starts at zero and knows nothing of records left from an earlier run, so the
    // table itself is counted once here.
    void this.checkAndTriggerSync('threshold');
  }

  dispose(): void {
    if (!this.started) return;
    // Emptying the list while walking it means that a later initialize starts without old
    // subscriptions.
    for (const end of this.unsubscribe.splice(0)) end();
    this.relatedRecords.clear();
    this.started = false;
    this.isDisposed = true;
  }

  /** Never fails. */
  async handleEvent(event: string, payload?: unknown): Promise<void> {
    const isError = ERROR_EVENTS.includes(event);
    if (isError && this.handlingErrorEvent) {
      // Recording an error must not feed itself.
      log.warn('Dropping nested error event during error-event handling', { event });
      return;
    }
    // Set before anything is awaited, so an error announced during the recording finds it.
    if (isError) this.handlingErrorEvent = true;
    try {
      await this.record(event, isObject(payload) ? payload : {});
    } catch (cause) {
      log.warn('Failed to handle event', { event }, cause);
    } finally {
      // A dropped error returned before the try, so only the call that set the flag clears it.
      if (isError) this.handlingErrorEvent = false;
    }
  }

  /** Starts an upload when there is reason for one, and does not wait for it. */
  async checkAndTriggerSync(reason: UploadReason): Promise<void> {
    try {
      const count = await this.repository.count();
      // With 49 records "threshold" does nothing, while "app_background" starts with a single one.
      // Leaving the promise alone is possible because triggerSync catches its own failures.
      if (count >= (reason === 'threshold' ? BATCH_SIZE : 1)) void this.triggerSync(reason);
    } catch (cause) {
      log.warn('Failed to check sync trigger', { reason }, cause);
    }
  }

  /** One run at a time; a second one is dropped, for the first takes its records along. */
  async triggerSync(reason: UploadReason): Promise<void> {
    if (this.isSyncing) return;
    // No wait lies between the check and this line, so two callers cannot both get through.
    this.isSyncing = true;
    try {
      const left = await this.uploadBatches(reason);
      log.info('AppEvent sync fully completed', { reason, count: left });
    } catch (cause) {
      log.warn('AppEvent sync failed', { reason }, cause);
    } finally {
      this.isSyncing = false;
      // Reset after a failure as well: the next upload by count then takes fifty further records,
      // unless another reason comes first.
      this.pendingEventCount = 0;
    }
  }

  private async record(event: string, payload: PlainObject): Promise<void> {
    const config = getEnrichmentConfig(event);
    if (!config) {
      log.warn('No enrichment config for event', { event });
      return;
    }
    if (shouldSkipEvent(config, payload)) return;
    const countryChange = countryChangeOf(event, payload);
    // Stands before the lookups, so a repeat costs no reading.
    if (countryChange && this.isRepeated(countryChange)) return;

    const data = await this.enrich(config, payload);
    const location = await this.getLocationData();
    // The person may have signed out meanwhile.
    if (this.isDisposed) return;
    const occurredAt = timeOf(config, payload);
    await this.repository.create({ ...splitName(event), data, location, occurredAt });
    if (countryChange) {
      this.lastCountryChangeKey = countryChange;
      this.lastCountryChangeAt = Date.now();
    }
    // Makes handleEvent last until the upload has ended, or return at once if another one is
    // running.
    if (shouldSyncImmediately(config)) await this.triggerSync('immediate');
  }

  private isRepeated(countryChange: string): boolean {
    // The limit is strict: after exactly 60,000 ms the same change counts as new.
    return countryChange === this.lastCountryChangeKey && Date.now() - this.lastCountryChangeAt < SAME_CHANGE_MS;
  }

  private async enrich(config: EnrichmentConfig, payload: PlainObject): Promise<PlainObject> {
    // Cleaned on its own first, so that a widget with neither key nor kind is left out instead of
    // stored as an empty object.
    const widget = withoutMissing(pick(payload, config.widget));
    return withoutMissing({
      context: pick(payload, config.context),
      method: pick(payload, config.method),
      tags: config.tags === undefined ? null : getValue(payload, config.tags),
      ...(await this.relatedRecords.describe(config, payload)),
      widget: isEmptyObj(widget) ? null : widget,
    });
  }

  /** Only with the permission for the exact position. */
  private async getLocationData(): Promise<PlainObject | null> {
    // Any failure in here costs only the location; the event is still recorded, with null in its
    // place.
    try {
      const services: ReadServices = getPartyServices();
      const { permissionRepository, locationService } = services;
      const permission = await permissionRepository.findByFeature(PermissionFeature.LOCATION);
      if (permission?.status !== PermissionStatus.ALLOWED) return null;
      // The empty object covers both a missing service and a context that is null.
      const { position, country } = locationService?.getLocationContext() ?? {};
      // Copied field by field, so nothing else the position carries gets into the record. Without
      // a position the country is left out too.
      return position ? { lat: position.lat, lng: position.lng, accuracy: position.accuracy, country } : null;
    } catch (cause) {
      log.debug('Failed to get location data', {}, cause);
      return null;
    }
  }

  private countRecord(payload: unknown): void {
    const { data } = (payload ?? {}) as { data?: Pick<AppEvent, 'object'> };
    // Otherwise errors logged about failing uploads could by themselves bring about the next
    // upload.
    if (data?.object === ERROR_OBJECT) return;
    this.pendingEventCount += 1;
    if (this.pendingEventCount < BATCH_SIZE) return;
    this.pendingEventCount = 0;
    void this.triggerSync('threshold');
  }

  /** Goes on as long as each batch leaves fewer records; answers how many are left. */
  private async uploadBatches(reason: UploadReason): Promise<number> {
    // Counts of 45, 25, 5 and 0 take three calls; an empty table takes none.
    let before = await this.repository.count();
    while (before > 0) {
      const { success, appError } = await this.getSyncEngine().sync('AppEvent');
      if (!success) {
        // A failure may come without an error. Its code is then undefined and it is logged as a
        // warning.
        const { code, message } = appError ?? {};
        if (PAUSING_CODES.includes(code)) log.info('AppEvent sync paused (service unavailable)', { reason, code });
        else log.warn('AppEvent sync batch failed', { reason, code, message });
        return before;
      }
      const after = await this.repository.count();
      // Records made during the batch count as well, so equal numbers need not mean that nothing
      // was sent. Stopping here keeps the loop from running on without end; what is left waits for
      // the next reason.
      if (after >= before) {
        log.info(
          after > before
            ? 'AppEvent sync batch completed but count increased (high influx)'
            : 'AppEvent sync batch completed but count logic was static (stuck loop prevention)',
        );
        return after;
      }
      before = after;
    }
    return 0;
  }
}

export const createAppEventService = (
  repository: AppEventRepositoryService,
  eventEmitter: EventBus,
  getSyncEngine: () => AppEventSync,
): AppEventService => new AppEventService(repository, eventEmitter, getSyncEngine);

/**
 * Adds the service to the shared type only; putting an instance there at run time is a separate
 * step.
 */
declare module '@/core/services' {
  interface PartyServices {
    appEventService: AppEventService;
  }
}
