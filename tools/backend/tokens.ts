/** Sign-in tokens: JSON Web Tokens signed by this backend, with an expiry and a renewal. */
import { createHmac, timingSafeEqual } from 'node:crypto';

const DAY = 86_400;
/** A token that lapsed no longer ago than this is still good for getting a new one. */
const RENEWAL_SECONDS = 30 * DAY;

export interface Identity {
  personId: string;
  accountId: string;
}

interface Claims {
  user: Identity;
  iat: number;
  exp: number;
  /** Milliseconds, and no two tokens share them. */
  issuedAt: number;
}

const encode = (value: unknown): string => Buffer.from(JSON.stringify(value)).toString('base64url');

export class Tokens {
  /** How long the next tokens last. */
  lifetimeSeconds = 30 * DAY;
  private latest = 0;
  private expiredUntil = 0;

  constructor(private readonly secret: string) {}

  private signature(content: string): Buffer {
    return createHmac('sha256', this.secret).update(content).digest();
  }

  issue(user: Identity): string {
    const issuedAt = Math.max(Date.now(), this.latest + 1);
    this.latest = issuedAt;
    const iat = Math.floor(issuedAt / 1000);
    const claims: Claims = { user, iat, exp: iat + this.lifetimeSeconds, issuedAt };
    const content = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode(claims)}`;
    return `${content}.${this.signature(content).toString('base64url')}`;
  }

  /** Every token issued so far stops working for calls; it can still be renewed. */
  expireAll(): void {
    this.expiredUntil = Math.max(Date.now(), this.latest);
    this.latest = this.expiredUntil;
  }

  /** Whom the token names, or null when it is forged, lapsed or malformed. */
  read(token: string, forRenewal = false): Identity | null {
    const [header = '', payload = '', signature = ''] = token.split('.');
    const expected = this.signature(`${header}.${payload}`);
    const given = Buffer.from(signature, 'base64url');
    if (given.length !== expected.length || !timingSafeEqual(given, expected)) return null;
    const { user, exp, issuedAt }: Claims = JSON.parse(Buffer.from(payload, 'base64url').toString());
    const now = Date.now() / 1000;
    if (forRenewal) return now < exp + RENEWAL_SECONDS ? user : null;
    return now < exp && issuedAt > this.expiredUntil ? user : null;
  }
}
