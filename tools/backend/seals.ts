/**
 * Texts that only this backend can have written, good for a while: in the links to persons' own
 * pictures, and in the cookies of brands' sites.
 */
import { createHmac, timingSafeEqual } from 'node:crypto';

export class Seals {
  private expiredUntil = 0;

  constructor(private readonly secret: string) {}

  private signature(content: string): Buffer {
    return createHmac('sha256', this.secret).update(content).digest();
  }

  issue(text: string, seconds: number): string {
    const issuedAt = Math.max(Date.now(), this.expiredUntil + 1);
    const content = [Buffer.from(text).toString('base64url'), issuedAt, issuedAt + seconds * 1000].join('.');
    return `${content}.${this.signature(content).toString('base64url')}`;
  }

  /** Everything sealed so far stops working. */
  expireAll(): void {
    this.expiredUntil = Math.max(Date.now(), this.expiredUntil + 1);
  }

  /** The text, or null when it is forged or has lapsed. */
  open(sealed: string): string | null {
    const [text = '', issuedAt = '', until = '', signature = ''] = sealed.split('.');
    const given = Buffer.from(signature, 'base64url');
    const expected = this.signature([text, issuedAt, until].join('.'));
    if (given.length !== expected.length || !timingSafeEqual(given, expected)) return null;
    const isGood = Number(issuedAt) > this.expiredUntil && Number(until) > Date.now();
    return isGood ? Buffer.from(text, 'base64url').toString() : null;
  }
}
