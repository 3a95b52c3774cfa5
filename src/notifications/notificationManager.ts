/**
 * All that the app has to do with notifications while somebody is signed in: messages of the server that arrive or are
 * pressed, and those that the app shows by itself, now or later.
 */
import { OS } from '@/core/device/deviceFacts';
import { AppError, Source } from '@/core/errors/appError';
import { NOTIFICATION } from '@/core/errors/codes';
import { emitError } from '@/core/errors/report';
import { EventSource, type Published } from '@/core/events/bus';
import { type EventName, Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { PermissionStatusUtils } from '@/core/permissions/vocabulary';
import { getText, objectsIn } from '@/core/util/objects';
import { DatabaseManager } from '@/data/database/manager';
import { localNotifications } from '@/platform/notifications';
import type { NotificationChannel } from '@/platform/notifications/types';
import { getPlatformPushProvider } from '@/settings/installation/pushTokens';
import { initializeNotificationEventListeners } from './incoming/eventListeners';
import type { NotificationProviderId, NotificationRecord } from './incoming/notificationRecord';
import { NotificationPayloadHandler, type PayloadServices, type PrepareMessage } from './incoming/payloadHandler';
import { getUsualChannels } from './providers/channels';
import {
  type BaseNotificationProvider,
  hasBadgeManagementCapability,
  hasChannelManagementCapability,
  hasLocalNotificationCapability,
  hasNotificationSchedulingCapability,
  hasTriggerCancellationCapability,
  type NotificationPermissionRecord,
  type NotificationRequest,
} from './providers/provider';
import { createProvider, getAvailableProviders } from './providers/providers';
import { setToken } from './pushRegistration';

interface NotificationConfig {
  readonly enabledProviders: readonly string[];
  readonly requestPermissionsOnInit: boolean;
  readonly channels: readonly NotificationChannel[];
}

interface TokenRecord {
  readonly provider: NotificationProviderId;
  readonly token: string;
  readonly isActive: true;
  readonly updatedAt: string;
}

const EMITTER = 'NotificationManager';
const FEATURE = 'notification';
const LOCAL = 'notifee';
const log = logger(EMITTER);

const usualConfig = (): NotificationConfig => ({
  enabledProviders: getAvailableProviders(),
  requestPermissionsOnInit: false,
  channels: getUsualChannels(),
});

const failure = (code: string, cause?: unknown): AppError => new AppError({ code, source: Source.DEVICE, cause });

export class NotificationManager {
  private readonly providers = new Map<string, BaseNotificationProvider>();
  private config = usualConfig();
  private channels: Promise<void> | null = null;
  private lastTap: { readonly id: string; readonly at: number } | null = null;
  /** Of the mode that follows notifications; null while none does. */
  private session: AbortController | null = null;
  private stopListening: (() => void) | null = null;

  constructor(
    private readonly services: PayloadServices,
    private readonly prepareMessage: PrepareMessage,
  ) {}

  get isInitialized(): boolean {
    return this.session !== null;
  }

  get activeProviders(): string[] {
    return [...this.providers.keys()];
  }

  /** Follows notifications until the answer is called. The first screen waits for it, and may be what was pressed. */
  async begin({ isNewSignIn = false } = {}): Promise<() => void> {
    await this.initialize({}, isNewSignIn);
    return () => this.cleanup();
  }

  async initialize(given: Partial<NotificationConfig> = {}, isNewSignIn = false): Promise<void> {
    if (this.session) {
      log.debug('NotificationManager already initialized');
      return;
    }
    const config = { ...usualConfig(), ...given };
    this.emit(Events.NOTIFICATION_SYSTEM_INITIALIZING, { config });
    this.config = config;
    const session = new AbortController();
    this.session = session;
    try {
      const handler = new NotificationPayloadHandler(this.services, this.prepareMessage, session.signal);
      this.stopListening = initializeNotificationEventListeners(this, handler, this.services);
      await this.openProviders(config.enabledProviders);
      void this.prepareChannels();
      if (config.requestPermissionsOnInit) await this.requestPermissions();
      const providers = this.activeProviders;
      this.emit(Events.NOTIFICATION_SYSTEM_INITIALIZED, { providers, config, platform: OS });
      await this.openUnheard(session.signal, isNewSignIn);
    } catch (cause) {
      log.error('Failed to initialize NotificationManager', {}, cause);
      emitError(AppError.from(cause, { source: Source.DEVICE }), FEATURE);
      this.cleanup();
      throw failure(NOTIFICATION.NOTIFICATION_INIT_FAILED, cause);
    }
  }

  cleanup(): void {
    this.session?.abort();
    this.session = null;
    this.stopListening?.();
    this.stopListening = null;
    for (const provider of this.providers.values()) provider.cleanup();
    this.providers.clear();
    this.channels = null;
    this.clearTap();
  }

  // --- what the phone allows, and where it is reached

  async requestPermissions(): Promise<NotificationPermissionRecord> {
    this.requireSession();
    this.emit(Events.NOTIFICATION_PERMISSIONS_REQUESTING, {});
    try {
      const provider = this.providers.get(LOCAL);
      if (!provider) throw failure(NOTIFICATION.NOTIFICATION_PROVIDER_UNAVAILABLE);
      const permission = await provider.requestPermissions();
      const isGranted = PermissionStatusUtils.isGranted(permission.status);
      this.emit(isGranted ? Events.NOTIFICATION_PERMISSIONS_GRANTED : Events.NOTIFICATION_PERMISSIONS_DENIED, {});
      return permission;
    } catch (cause) {
      log.error('Failed to request permissions', {}, cause);
      throw failure(NOTIFICATION.NOTIFICATION_PERMISSION_DENIED, cause);
    }
  }

  async getPermissions(): Promise<NotificationPermissionRecord> {
    this.requireSession();
    const id = getPlatformPushProvider();
    const provider = this.providers.get(id);
    if (!provider) throw new Error(`Notification provider not available: ${id}`);
    return provider.getPermissions();
  }

  /** Null without one; it is registered with the server when it is new. */
  async getToken(id: NotificationProviderId = getPlatformPushProvider()): Promise<TokenRecord | null> {
    this.requireSession();
    this.emit(Events.NOTIFICATION_TOKEN_REQUESTING, { provider: id });
    try {
      const provider = this.providers.get(id);
      if (!provider) throw new Error(`Notification provider not available: ${id}`);
      const token = await provider.getToken();
      const record = token ? this.keepToken(id, token) : null;
      if (record) this.emit(Events.NOTIFICATION_TOKEN_RECEIVED, record);
      return record;
    } catch (cause) {
      log.warn('Failed to get token', { provider: id }, cause);
      const options = { defaultCode: NOTIFICATION.NOTIFICATION_TOKEN_FAILED, source: Source.DEVICE };
      emitError(AppError.from(cause, options), FEATURE);
      return null;
    }
  }

  async getAllTokens(): Promise<TokenRecord[]> {
    this.requireSession();
    const records: TokenRecord[] = [];
    for (const provider of this.providers.values()) {
      try {
        const token = await provider.getToken();
        if (token) records.push(this.keepToken(provider.provider, token));
      } catch (cause) {
        log.warn('Failed to get token', { provider: provider.provider }, cause);
      }
    }
    return records;
  }

  // --- shown by the app

  /** In the place of one with the same id. */
  async displayNotification(notification: NotificationRequest): Promise<void> {
    const { signal } = this.requireSession();
    this.emit(Events.NOTIFICATION_DISPLAY_REQUESTED, { notification });
    try {
      const phone = this.find(hasLocalNotificationCapability);
      await this.prepareChannels();
      await phone.displayNotification(notification);
    } catch (cause) {
      const isMissing = AppError.is(cause, NOTIFICATION.NOTIFICATION_PROVIDER_UNAVAILABLE);
      log.warn('Failed to display notification', {}, cause);
      if (isMissing) emitError(cause, FEATURE);
      throw cause;
    }
    await this.takeBack(notification.id, signal);
    this.emit(Events.NOTIFICATION_DISPLAYED, { notification });
  }

  /** Answers its id. */
  async scheduleNotification(notification: NotificationRequest, date: Date): Promise<string> {
    const { signal } = this.requireSession();
    const phone = this.find(hasNotificationSchedulingCapability);
    await this.prepareChannels();
    const id = await phone.scheduleNotification(notification, date);
    await this.takeBack(id, signal);
    return id;
  }

  /** Scheduled or shown. */
  async cancelNotification(id: string): Promise<void> {
    this.requireSession();
    await this.find(hasNotificationSchedulingCapability).cancelNotification(id);
  }

  /** Leaves one that is shown already. */
  async cancelTriggerNotification(id: string): Promise<void> {
    this.requireSession();
    const phone = this.providers.get(LOCAL);
    if (phone && hasTriggerCancellationCapability(phone)) await phone.cancelTriggerNotification(id);
    else await this.cancelNotification(id);
  }

  async getScheduledNotifications(): Promise<NotificationRecord[]> {
    this.requireSession();
    const phone = this.providers.get(LOCAL);
    return phone && hasNotificationSchedulingCapability(phone) ? phone.getScheduledNotifications() : [];
  }

  async createChannels(channels: readonly NotificationChannel[]): Promise<void> {
    const phone = this.providers.get(LOCAL);
    if (phone && hasChannelManagementCapability(phone)) await phone.createChannels(channels);
  }

  /** The number on the app's icon. */
  async setBadgeCount(count: number): Promise<void> {
    this.requireSession();
    this.emit(Events.NOTIFICATION_BADGE_UPDATING, { count });
    try {
      const phone = this.providers.get(LOCAL);
      if (!phone || !hasBadgeManagementCapability(phone)) throw failure(NOTIFICATION.NOTIFICATION_BADGE_FAILED);
      await phone.setBadgeCount(count);
    } catch (cause) {
      log.warn('Failed to set badge count', {}, cause);
      emitError(AppError.from(cause, { defaultCode: NOTIFICATION.NOTIFICATION_BADGE_FAILED }), FEATURE);
      throw cause;
    }
    this.emit(Events.NOTIFICATION_BADGE_UPDATED, { count, provider: LOCAL });
  }

  async getBadgeCount(): Promise<number> {
    this.requireSession();
    try {
      const phone = this.providers.get(LOCAL);
      return phone && hasBadgeManagementCapability(phone) ? await phone.getBadgeCount() : 0;
    } catch (cause) {
      log.warn('Failed to get badge count', {}, cause);
      return 0;
    }
  }

  // --- what brought the person here

  /** One that was pressed before anybody followed them. All are asked, so that none comes up at a later sign-in. */
  async getInitialNotification(): Promise<NotificationRecord | null> {
    try {
      const providers = [...this.providers.values()];
      const pressed = await Promise.all(providers.map((provider) => provider.getInitialNotification()));
      return pressed.find(Boolean) ?? null;
    } catch (cause) {
      log.debug('Failed to get initial notification', {}, cause);
      return null;
    }
  }

  recordTap(id: string): void {
    this.lastTap = { id, at: Date.now() };
  }

  /** The id of the last notification that was pressed, unless that was before `since`. Told once. */
  consumeLaunchTap(since = 0): string | null {
    const tap = this.lastTap;
    this.clearTap();
    return tap && tap.at >= since ? tap.id : null;
  }

  clearTap(): void {
    this.lastTap = null;
  }

  // --- inside

  private emit<Event extends EventName>(event: Event, data: Published<Event>): void {
    this.services.eventEmitter.emit(event, data, EMITTER);
  }

  private requireSession(): AbortController {
    if (!this.session) throw failure(NOTIFICATION.NOTIFICATION_NOT_INITIALIZED);
    return this.session;
  }

  /** The app's own notifications are the local provider's business. */
  private find<Able extends object>(isAble: (provider: object) => provider is Able): Able {
    const provider = this.providers.get(LOCAL);
    if (!provider || !isAble(provider)) throw failure(NOTIFICATION.NOTIFICATION_PROVIDER_UNAVAILABLE);
    return provider;
  }

  private async openProviders(enabled: readonly string[]): Promise<void> {
    const available = getAvailableProviders();
    const wanted = available.filter((id) => enabled.includes(id));
    if (wanted.length === 0) throw failure(NOTIFICATION.NOTIFICATION_NO_PROVIDERS);
    for (const id of wanted) {
      try {
        const provider = await createProvider(id);
        await provider.initialize();
        this.providers.set(id, provider);
      } catch (cause) {
        log.warn('Failed to initialize provider', { id }, cause);
      }
    }
    if (this.providers.size === 0) throw new Error('No notification providers could be initialized');
  }

  /** From the start on, for the next push may need them; no screen waits for it. */
  private prepareChannels(): Promise<void> {
    this.channels ??= this.createChannels(this.config.channels).catch((cause: unknown) =>
      log.warn('No notification channels', {}, cause),
    );
    return this.channels;
  }

  /** The phone may have been emptied for the next person while it took this one. */
  private async takeBack(id: string, { aborted }: AbortSignal): Promise<void> {
    if (aborted) await localNotifications.cancel(id);
  }

  private keepToken(provider: NotificationProviderId, token: string): TokenRecord {
    void setToken(provider, token, { signal: this.session?.signal });
    return { provider, token, isActive: true, updatedAt: new Date().toISOString() };
  }

  private async openUnheard(ended: AbortSignal, isNewSignIn: boolean): Promise<void> {
    const notification = await this.getInitialNotification();
    if (!notification) return;
    if (isNewSignIn) void this.leadAfterSignIn(notification, ended);
    else {
      const news = { notificationId: notification.id, source: EventSource.USER, notification, initial: true };
      this.emit(Events.NOTIFICATION_OPENED, news);
    }
  }

  /**
   * Pressed while nobody was signed in. Whoever is now may be somebody else: only their own card opens, and nothing
   * that the message wants is done.
   */
  private async leadAfterSignIn({ payload }: NotificationRecord, ended: AbortSignal): Promise<void> {
    const { eventEmitter, routerService, arrivals } = this.services;
    const nav = payload?.nav;
    const cardId = getText(objectsIn(nav?.route)[0], 'card.id');
    if (!nav || !cardId) return;
    await new Promise<void>((resolve) => {
      const stop = eventEmitter.once(Events.PARTY_CARD_RESTORATION_COMPLETED, () => resolve());
      ended.addEventListener('abort', stop);
    });
    await routerService.ready;
    if (!ended.aborted && DatabaseManager.getInstance().objectForPrimaryKey('Card', cardId)) {
      arrivals.leadToNotification(nav);
    }
  }
}

declare module '@/core/services' {
  interface PartyServices {
    notificationManager: NotificationManager;
  }
}
