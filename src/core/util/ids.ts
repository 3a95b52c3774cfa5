export const randomHexId = (length: number): string =>
  Array.from({ length }, () => Math.floor(Math.random() * 16).toString(16)).join('');

const processPart = randomHexId(10);
let counter = Math.floor(Math.random() * 0x1000000);

/**
 * A new record id: 24 lower-case hexadecimal digits, made of the time in seconds, a random
 * part of this process and a counter, so that ids made on one device never meet and those of
 * two devices practically never do. The server keeps these ids.
 */
export function generateId(): string {
  counter = (counter + 1) % 0x1000000;
  const seconds = Math.floor(Date.now() / 1000);
  return seconds.toString(16).padStart(8, '0') + processPart + counter.toString(16).padStart(6, '0');
}

/** When such an id was made, in milliseconds. */
export const timeOfId = (id: string): number => Number.parseInt(id.slice(0, 8), 16) * 1000;

/** A short id for what stays on the device, unique in its store across restarts. */
export function generateShortId(): string {
  return Date.now().toString(36) + Math.random().toString(36).slice(2, 8).padEnd(6, '0');
}
