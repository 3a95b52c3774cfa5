/**
 * The access token of the signed-in person: kept in memory and in the secure store, and renewed
 * shortly before it lapses, once for all who wait for it.
 *
 * A renewal or a read that is overtaken by a sign-in, a sign-out or the end of the service
 * changes nothing any more, or the next person would call with the last one's token.
 */
import { emitError } from '@/core/errors/report';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { AUTH_STORAGE_KEYS } from '@/core/storage/catalogue';
import { getValue } from '@/core/util/objects';
import { decodeJWT } from '@/data/auth/jwt';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import { clock } from '@/platform/clock';
import { isVerdict } from '../verdict';

const LEAD_TIME_MS = 10_000;
/** A server that refuses what it has just issued, or issues nothing, is not asked again for each call. */
const BETWEEN_DOUBTS_MS = 60_000;
const EMITTER = 'HttpClient';
const FEATURE = 'auth';
const { AUTH_TOKEN, REFRESH_TOKEN } = AUTH_STORAGE_KEYS;

const isToken = (value: unknown): value is string => typeof value === 'string' && value !== '';

export class AccessToken {
  private token: string | null = null;
  /** Seconds since 1970; null for a token that never lapses. */
  private due: number | null = null;
  private renewal: Promise<string | null> | null = null;
  /** Changes with every decision from outside about who is signed in. */
  private session = 0;
  private trustedAgainAt = Number.NEGATIVE_INFINITY;
  /** The last write to the secure store; the next one waits for it, so that none overtakes another. */
  private stored: Promise<unknown> = Promise.resolve();

  /** `requestRenewal` sends the request that the present token is exchanged with, and answers its reply. */
  constructor(private readonly requestRenewal: () => Promise<unknown>) {}

  /** Takes up the sign-in that an earlier run stored. */
  async initialize(): Promise<void> {
    const { session } = this;
    try {
      const { success, data } = await SecureStorageService.getCredentials(SecurityDomain.AUTH, AUTH_TOKEN);
      const token = getValue(data, 'token');
      if (success && isToken(token) && session === this.session) this.adopt(token);
    } catch (cause) {
      emitError(cause, FEATURE);
    }
  }

  /** The token to send, renewed when it is due; null without one, or when the renewal failed. */
  async get(allowInvalidToken = false): Promise<string | null> {
    if (!this.token || allowInvalidToken || !this.isExpired()) return this.token;
    return this.renew();
  }

  /** The token, when it can be sent as it is. */
  get trusted(): string | null {
    return this.isExpired() ? null : this.token;
  }

  isExpired(): boolean {
    if (!this.token) return true;
    return this.due !== null && Date.now() > this.due * 1000 - LEAD_TIME_MS;
  }

  /** The new token, or null when there is none. */
  renew(): Promise<string | null> {
    return this.exchange().catch(() => null);
  }

  /** For a token that was refused although it had time left: the server has ended it early. False without another. */
  async replace(refused: string): Promise<boolean> {
    if (this.trusted === refused && (this.renewal || clock.monotonic() >= this.trustedAgainAt)) {
      this.trustedAgainAt = clock.monotonic() + BETWEEN_DOUBTS_MS;
      await this.exchange().catch((cause: unknown) => {
        // The server has not refused the token, it was out of reach: the next doubt may ask it at once.
        if (!isVerdict(cause)) this.trustedAgainAt = Number.NEGATIVE_INFINITY;
      });
    }
    return this.trusted !== refused;
  }

  /** Joins a renewal that is under way. Fails as the server refuses. */
  exchange(): Promise<string | null> {
    if (this.renewal) return this.renewal;
    const renewal = this.performRenewal().finally(() => {
      if (this.renewal === renewal) this.renewal = null;
    });
    this.renewal = renewal;
    return renewal;
  }

  /** A new sign-in. */
  async set(token: string): Promise<void> {
    this.beginSession();
    await this.keep(token);
  }

  async clear(): Promise<void> {
    this.forget();
    await this.write(() => SecureStorageService.clearDomain(SecurityDomain.AUTH, [AUTH_TOKEN, REFRESH_TOKEN]));
  }

  /** Leaves what is stored for the next service. */
  forget(): void {
    this.beginSession();
    this.token = null;
    this.due = null;
  }

  private beginSession(): void {
    this.session += 1;
    this.renewal = null;
  }

  private async performRenewal(): Promise<string | null> {
    const { session, due } = this;
    globalEventEmitter.emit(Events.AUTH_TOKEN_REFRESH_START, { cached: { token: '***', due } }, EMITTER);
    try {
      const token = getValue(await this.requestRenewal(), 'token');
      if (session !== this.session) return this.token;
      if (!isToken(token)) throw new Error('The renewal brought no token');
      await this.keep(token);
      if (session !== this.session) return this.token;
      globalEventEmitter.emit(Events.AUTH_TOKEN_REFRESH_SUCCESS, {}, EMITTER);
      return token;
    } catch (cause) {
      if (session !== this.session) return this.token;
      emitError(cause, FEATURE);
      throw cause;
    }
  }

  private adopt(token: string): void {
    const exp = decodeJWT(token)?.exp;
    this.token = token;
    this.due = typeof exp === 'number' && exp > 0 ? exp : null;
  }

  private async keep(token: string): Promise<void> {
    this.adopt(token);
    await this.write(() => SecureStorageService.storeCredentials(SecurityDomain.AUTH, AUTH_TOKEN, { token }));
  }

  private write(work: () => Promise<unknown>): Promise<unknown> {
    this.stored = this.stored.then(work);
    return this.stored;
  }
}
