/**
 * The one way to the backend. Each mode of the app builds a remote service at its start and
 * registers it here; code without access to the mode's services calls through the functions.
 */
import { logger } from '@/core/log/logger';
import type { CallGroup, CallName } from '@/core/settings/endpoints';
import { AUTH_STORAGE_KEYS } from '@/core/storage/catalogue';
import { generateId } from '@/core/util/ids';
import { clearAuthState } from '@/data/auth/authState';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import type { Address } from '@/platform/address';
import { HttpClient } from './api/client';
import { SyncProcessor } from './api/replySync';
import { ContextInjector, type RequestLocation } from './api/request/headers';
import type { RemoteBody, RemoteCallOptions, RemoteRequest, RemoteSettings, SyncRow } from './api/types';
import { WebSocketClient } from './sockets/sockets';
import type { SocketOptions } from './sockets/types';

const log = logger('RemoteClient');

/** What the app does before a sign-in counts, so that nothing of another person is sent in its name. */
type SignInStep = (token: string) => Promise<void>;

let beforeSignIn: SignInStep | null = null;

export function setSignInStep(step: SignInStep | null): void {
  beforeSignIn = step;
}

export class RemoteService {
  private readonly id = generateId();

  constructor(
    readonly httpClient: HttpClient,
    readonly webSocketClient: WebSocketClient,
  ) {}

  /**
   * Calls a resource of an API group, both by their names in the endpoint catalogue. Rows that the
   * reply brings are stored before it is answered. Read its fields with `getField`.
   */
  call<Group extends CallGroup>(
    apiPath: Group,
    resource: CallName<Group>,
    body?: RemoteBody,
    options?: RemoteCallOptions,
  ): Promise<unknown> {
    return this.httpClient.call(apiPath, resource, body, options);
  }

  /** Sends a request that the caller has built itself. */
  callRaw(request: RemoteRequest, options?: RemoteCallOptions): Promise<unknown> {
    return this.httpClient.callRaw(request, options);
  }

  connect(url: Address, protocols?: string[], options?: SocketOptions): Promise<string> {
    return this.webSocketClient.connect(url, protocols, options);
  }

  send(id: string, message: unknown): Promise<void> {
    return this.webSocketClient.send(id, message);
  }

  close(id: string): void {
    this.webSocketClient.close(id);
  }

  clean(source?: string): void {
    this.webSocketClient.clean(source);
  }

  getId(): string {
    return this.id;
  }

  dispose(): void {
    this.webSocketClient.cleanup();
    this.httpClient.dispose();
  }

  initializeToken(): Promise<void> {
    return this.httpClient.initializeToken();
  }

  async setAuthToken(token: string): Promise<void> {
    await beforeSignIn?.(token);
    await this.httpClient.setAuthToken(token);
  }

  clearAuthToken(): Promise<void> {
    return this.httpClient.clearAuthToken();
  }

  renewToken(): Promise<void> {
    return this.httpClient.renewToken();
  }

  forceTokenRefresh(): Promise<boolean> {
    return this.httpClient.forceTokenRefresh();
  }

  getCircuitStates(): ReturnType<HttpClient['getCircuitStates']> {
    return this.httpClient.getCircuitStates();
  }

  resetCircuitBreaker(): void {
    this.httpClient.resetCircuitBreaker();
  }

  /** Stores rows that a caller found inside an error. */
  applyErrorSync(rows: readonly SyncRow[] | undefined, personId?: string): Promise<void> {
    return this.httpClient.applyErrorSync(rows, personId);
  }
}

/**
 * Builds what a mode needs to reach the backend; the database must be open. Without a location
 * (before sign-in, in the background) requests don't tell where the phone is.
 */
export async function createRemoteService(
  settings: RemoteSettings,
  location: RequestLocation | null = null,
): Promise<RemoteService> {
  const client = new HttpClient(settings, new SyncProcessor());
  client.setContextInjector(new ContextInjector(location, client.getToken));
  return new RemoteService(client, new WebSocketClient());
}

let registered: RemoteService | null = null;

export function getRemoteService(): RemoteService {
  if (!registered) {
    throw new Error('RemoteService not initialized. Call createRemoteService() + setRemoteService() first.');
  }
  return registered;
}

export const hasRemoteService = (): boolean => registered !== null;

/** Ends the service that was registered before. */
export function setRemoteService(service: RemoteService): void {
  if (registered !== service) registered?.dispose();
  registered = service;
}

// Each is asynchronous, so that a missing service is a failed call like any other.
export const call = async <Group extends CallGroup>(
  apiPath: Group,
  resource: CallName<Group>,
  body?: RemoteBody,
  options?: RemoteCallOptions,
): Promise<unknown> => getRemoteService().call(apiPath, resource, body, options);

export const callRaw = async (request: RemoteRequest, options?: RemoteCallOptions): Promise<unknown> =>
  getRemoteService().callRaw(request, options);

export const connect = async (url: Address, protocols?: string[], options?: SocketOptions): Promise<string> =>
  getRemoteService().connect(url, protocols, options);

export const send = async (id: string, message: unknown): Promise<void> => getRemoteService().send(id, message);
export const close = (id: string): void => getRemoteService().close(id);
export const clean = (source?: string): void => getRemoteService().clean(source);
export const renewToken = async (): Promise<void> => getRemoteService().renewToken();
export const forceTokenRefresh = async (): Promise<boolean> => getRemoteService().forceTokenRefresh();
export const setAuthToken = async (token: string): Promise<void> => getRemoteService().setAuthToken(token);

/** Removes the sign-in from the phone, whether or not a service runs. */
export async function clearAuthToken(): Promise<void> {
  const [{ success }] = await Promise.all([
    SecureStorageService.clearDomain(SecurityDomain.AUTH, [
      AUTH_STORAGE_KEYS.AUTH_TOKEN,
      AUTH_STORAGE_KEYS.REFRESH_TOKEN,
    ]),
    SecureStorageService.clearOnboarded(),
  ]);
  try {
    await registered?.clearAuthToken();
  } catch (cause) {
    log.warn('RemoteService.clearAuthToken() failed, but tokens already cleared from storage', {}, cause);
  }
  // Fails when the token stays: the next start would be signed in with it.
  if (!success) await clearAuthState();
}

declare module '@/core/services' {
  interface PartyServices {
    remoteService: RemoteService;
  }
  interface ReceptionServices {
    remoteService: RemoteService;
  }
}
