import { type Address, addressOf, readAddress } from '@/platform/address';

/** Shown as a page that can't be reached. */
const NOWHERE = addressOf('about:blank');

const HAS_SCHEME = /^\s*[a-z][\w+-]*:/i;

/** As brands write where a page of theirs stands: "www.brand.test/terms" will do, and a blank is a slip. */
export function pageAddress(written: string): Address {
  const text = HAS_SCHEME.test(written) ? written : `https://${written.trim()}`;
  return readAddress(text) ?? readAddress(text.replace(/\s/g, '')) ?? NOWHERE;
}
