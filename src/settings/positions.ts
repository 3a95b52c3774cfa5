/**
 * Where the phone is, for this floor. The location floor above reads the position and keeps what
 * it read; it registers itself when the app starts.
 */

interface PositionRequest {
  enableHighAccuracy: boolean;
  /** Milliseconds. */
  timeout: number;
  /** Milliseconds; how old a known position may be. */
  maximumAge: number;
}

export interface PositionFix {
  lat: number;
  lng: number;
  /** Metres. */
  accuracy?: number;
  altitude?: number;
  /** Metres a second. */
  speed?: number;
  heading?: number;
}

type ReadPosition = (request: PositionRequest) => Promise<PositionFix>;

let read: ReadPosition | null = null;

export function setPositionReader(next: ReadPosition | null): void {
  read = next;
}

/** Fails without a position. */
export async function readPosition(request: PositionRequest): Promise<PositionFix> {
  if (!read) throw new Error('Nobody reads the position yet');
  return read(request);
}
