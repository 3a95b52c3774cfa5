/**
 * Links to the persons' own pictures. Whoever has one sees the picture, so each works for a
 * while only; the app asks for a new one when the old one is refused.
 */
import { createHmac, timingSafeEqual } from 'node:crypto';
import { WORLD_ORIGIN } from './http/origin';

const WEEK = 7 * 86_400;

export class SignedLinks {
  /** How long the next links work. */
  lifetimeSeconds = WEEK;
  private expiredUntil = 0;

  constructor(private readonly secret: string) {}

  private signature(path: string, issuedAt: string, seconds: string): Buffer {
    return createHmac('sha256', this.secret).update(`${path} ${issuedAt} ${seconds}`).digest();
  }

  issue(path: string): string {
    const issuedAt = String(Math.max(Date.now(), this.expiredUntil + 1));
    const seconds = String(this.lifetimeSeconds);
    const signature = this.signature(path, issuedAt, seconds).toString('hex');
    const query = new URLSearchParams({ issued: issuedAt, 'X-Amz-Expires': seconds, 'X-Amz-Signature': signature });
    return `${WORLD_ORIGIN}${path}?${query}`;
  }

  /** Every link issued so far stops working. */
  expireAll(): void {
    this.expiredUntil = Math.max(Date.now(), this.expiredUntil + 1);
  }

  opens({ pathname, searchParams }: URL): boolean {
    const issuedAt = searchParams.get('issued') ?? '';
    const seconds = searchParams.get('X-Amz-Expires') ?? '';
    const given = Buffer.from(searchParams.get('X-Amz-Signature') ?? '', 'hex');
    const expected = this.signature(pathname, issuedAt, seconds);
    if (given.length !== expected.length || !timingSafeEqual(given, expected)) return false;
    return Number(issuedAt) > this.expiredUntil && Number(issuedAt) + Number(seconds) * 1000 > Date.now();
  }
}
