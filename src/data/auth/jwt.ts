import { base64urlToText } from '@/core/util/base64url';
import { isObject, type PlainObject } from '@/core/util/objects';

/** The claims of a signed token, not verified: only the server can do that. Null for anything else. */
export function decodeJWT(token: string): PlainObject | null {
  try {
    const claims: unknown = JSON.parse(base64urlToText(token.split('.')[1] ?? ''));
    return isObject(claims) ? claims : null;
  } catch {
    return null;
  }
}

/** A token without an expiry never expires; one that can't be read is of no use and counts as expired. */
export function isJWTExpired(token: string): boolean {
  const claims = decodeJWT(token);
  if (!claims) return true;
  const { exp } = claims;
  return typeof exp === 'number' && exp > 0 && exp * 1000 <= Date.now();
}
