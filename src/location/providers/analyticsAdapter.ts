/**
 * Collects analytics events and hands them on in batches.
 *
 * Nothing leaves the device yet: a batch that is sent is only logged. The application's own event
 * log is what the backend gets.
 */

import { messageOr } from '@/core/errors/caught';
import { Provider } from '@/core/providers/vocabulary';
import type { PlainObject } from '@/core/util/objects';
import type { RemoteProviderConfig } from './errors';
import type { ProviderRequest } from './http';
import { BaseRemoteProvider, type RemoteProviderCapabilities } from './remoteProvider';
import type { ProviderUtilities } from './utilities';

interface AnalyticsConfig {
  enableBuffering?: boolean;
  /** A single event that fills the buffer to this size sends it. */
  bufferSize?: number;
  /** Milliseconds. */
  flushInterval?: number;
  batchSize?: number;
  environment?: RemoteProviderConfig['environment'];
}

interface AnalyticsEvent extends PlainObject {
  name: string;
  parameters?: PlainObject;
  timestamp?: number;
  userId?: string;
}

interface AnalyticsRequest {
  type: 'track' | 'batch' | 'flush' | 'setUser';
  event?: AnalyticsEvent;
  events?: readonly AnalyticsEvent[];
  userId?: string;
  userProperties?: PlainObject;
}

interface AnalyticsResult {
  success: boolean;
  eventsProcessed?: number;
  bufferedEvents?: number;
  error?: string;
}

const COLLECT_URL = 'https://www.google-analytics.com/mp/collect';

const DEFAULTS = { enableBuffering: true, bufferSize: 50, flushInterval: 30_000, batchSize: 25 };

export class AnalyticsRemoteAdapter extends BaseRemoteProvider<AnalyticsRequest, AnalyticsResult> {
  private readonly settings: typeof DEFAULTS;
  private buffer: AnalyticsEvent[] = [];
  private userId: string | undefined;
  private readonly flushTimer: ReturnType<typeof setInterval> | undefined;

  constructor(config: AnalyticsConfig, sharedUtilities: ProviderUtilities) {
    const { environment = 'production', ...settings } = config;
    super(Provider.FIREBASE, { timeout: 5000, maxRetries: 3, environment }, sharedUtilities);
    this.settings = { ...DEFAULTS, ...settings };
    if (this.settings.enableBuffering) {
      this.flushTimer = setInterval(() => void this.flushEvents(), this.settings.flushInterval);
    }
  }

  async isAvailable(): Promise<boolean> {
    return true;
  }

  async getCapabilities(): Promise<RemoteProviderCapabilities> {
    const { bufferSize, batchSize, enableBuffering } = this.settings;
    return {
      features: ['event-tracking', 'user-properties', 'batch-processing', 'buffering'],
      bufferSize,
      batchSize,
      metadata: { version: '1.0.0', provider: this.name, enableBuffering },
    };
  }

  /** Failures come back as an answer. */
  async processAnalyticsRequest(request?: AnalyticsRequest): Promise<AnalyticsResult> {
    try {
      return await this.measure(`analytics_${request?.type}`, () => this.carryOut(request));
    } catch (cause) {
      this.log.error('Analytics request failed', { type: request?.type }, cause);
      return { success: false, error: messageOr(cause) };
    }
  }

  async trackEvent(event: AnalyticsEvent): Promise<AnalyticsResult> {
    const { enableBuffering, bufferSize } = this.settings;
    if (!enableBuffering) return this.send([this.stamp(event)]);
    this.buffer.push(this.stamp(event));
    if (this.buffer.length >= bufferSize) await this.flushEvents();
    return { success: true, bufferedEvents: this.buffer.length };
  }

  async trackBatch(events: readonly AnalyticsEvent[]): Promise<AnalyticsResult> {
    const stamped = events.map((event) => this.stamp(event));
    if (!this.settings.enableBuffering) return this.send(stamped);
    this.buffer.push(...stamped);
    return { success: true, bufferedEvents: this.buffer.length };
  }

  async flushEvents(): Promise<AnalyticsResult> {
    const events = this.buffer;
    this.buffer = [];
    return this.send(events);
  }

  async setUser(userId: string, _userProperties?: PlainObject): Promise<AnalyticsResult> {
    this.userId = userId;
    this.log.debug('User ID set for analytics');
    return { success: true };
  }

  getBufferStatus(): { size: number; maxSize: number; isEnabled: boolean } {
    const { bufferSize, enableBuffering } = this.settings;
    return { size: this.buffer.length, maxSize: bufferSize, isEnabled: enableBuffering };
  }

  override async dispose(): Promise<void> {
    clearInterval(this.flushTimer);
    await this.flushEvents();
    await super.dispose();
  }

  protected buildRequest(data: AnalyticsRequest): ProviderRequest {
    return { url: COLLECT_URL, method: 'POST', headers: { 'Content-Type': 'application/json' }, data };
  }

  protected parseResponse(): AnalyticsResult {
    return { success: true, eventsProcessed: 1 };
  }

  private async carryOut(request?: AnalyticsRequest): Promise<AnalyticsResult> {
    if (!request) throw new Error('Input data is required');
    const { type, event, events, userId, userProperties } = request;
    switch (type) {
      case 'track':
        if (!event) throw this.createError('Event is required for track operation');
        return this.trackEvent(event);
      case 'batch':
        if (!events?.length) throw this.createError('Events array is required for batch operation');
        return this.trackBatch(events);
      case 'flush':
        return this.flushEvents();
      case 'setUser':
        if (!userId) throw this.createError('User ID is required for setUser operation');
        return this.setUser(userId, userProperties);
      default:
        throw this.createError('Invalid request type: must be "track", "batch", "flush", or "setUser"');
    }
  }

  private stamp(event: AnalyticsEvent): AnalyticsEvent {
    return { ...event, timestamp: event.timestamp ?? Date.now(), userId: event.userId ?? this.userId };
  }

  private send(events: readonly AnalyticsEvent[]): AnalyticsResult {
    if (events.length > 0) {
      this.log.debug('Analytics batch sent', { eventCount: events.length, events: events.map(({ name }) => name) });
    }
    return { success: true, eventsProcessed: events.length };
  }
}
