/**
 * A Codabar code is framed by a start and a stop character, A to D or their older names T, N, *
 * and E. Cards keep the code with its frame; the number printed on them comes without.
 */

/** As scanners report a frame. A small t, n or e belongs to the value. */
const SCANNED_FRAME = /^[A-DTNE*a-d]$/;
const FRAME = /^[A-DTNE*]$/i;

export function fixCodabar(value: string): string {
  const isStarted = SCANNED_FRAME.test(value.charAt(0));
  const isStopped = SCANNED_FRAME.test(value.slice(-1));
  if (value.length <= (isStarted && isStopped ? 2 : 1)) return value;
  return value.slice(isStarted ? 1 : 0, isStopped ? -1 : undefined);
}

export function formatCodabarForRendering(value: string): string {
  const start = FRAME.test(value.charAt(0)) ? '' : 'A';
  const stop = FRAME.test(value.slice(-1)) ? '' : 'A';
  return `${start}${value}${stop}`;
}
