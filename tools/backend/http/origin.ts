/**
 * Stands in stored links for this backend's own address. Replies carry the address by which
 * the caller reached it: a browser, an emulator and a phone each know it under another one.
 */
export const WORLD_ORIGIN = 'http://backend.invalid';
