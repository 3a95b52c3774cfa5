/** One-time codes for sign-in: handed to whoever watches this process, never sent anywhere. */
import { randomBytes } from 'node:crypto';
import { generateVerificationCode } from '@/core/phone/codes';
import { ApiFailure } from './http/failure';

const VALID_MS = 5 * 60_000;
const MOST_TRIES = 5;

interface Pending {
  mobile: string;
  code: string;
  expiresAt: number;
  tries: number;
}

/** Digits only, so that "+49 152…" and "49152…" are the same number. */
export const mobileKey = (mobile: string): string => mobile.replace(/\D/g, '');

export class OneTimeCodes {
  private readonly pending = new Map<string, Pending>();

  constructor(private readonly announce: (mobile: string, code: string) => void) {}

  /** Makes a code for the number and answers the token that goes with it. */
  request(mobile: string): string {
    const key = mobileKey(mobile);
    if (key.length < 8) throw new ApiFailure(400, 'account_mobile_invalid');
    const code = generateVerificationCode();
    const verifyToken = randomBytes(16).toString('hex');
    this.pending.set(verifyToken, { mobile: key, code, expiresAt: Date.now() + VALID_MS, tries: 0 });
    this.announce(mobile, code);
    return verifyToken;
  }

  /** The number that the token and code prove; a code works once. */
  redeem(verifyToken: string, code: string): string {
    const pending = this.pending.get(verifyToken);
    if (!pending || pending.expiresAt < Date.now() || pending.tries >= MOST_TRIES) {
      this.pending.delete(verifyToken);
      throw new ApiFailure(400, 'account_vcode_expired');
    }
    pending.tries += 1;
    if (pending.code !== code) throw new ApiFailure(400, 'account_vcode_invalid');
    this.pending.delete(verifyToken);
    return pending.mobile;
  }

  /** The latest code made for a number. */
  latestFor(mobile: string): string | undefined {
    return [...this.pending.values()].filter((entry) => entry.mobile === mobileKey(mobile)).at(-1)?.code;
  }

  /** For calls that name the number and not the token. */
  tokenFor(mobile: string): string {
    const entry = [...this.pending].filter(([, pending]) => pending.mobile === mobileKey(mobile)).at(-1);
    if (!entry) throw new ApiFailure(400, 'account_vcode_expired');
    return entry[0];
  }
}
