import { type Coordinates, estimateDuration, type TransportMode } from '@/location/types';
import type { ETAResult } from '../types';

/** A way of so many metres that no service knows more about. */
export const estimateRoute = (destination: Coordinates, mode: TransportMode, distance: number): ETAResult => ({
  destination,
  mode,
  duration: estimateDuration(distance, mode),
  distance,
  timestamp: Date.now(),
});
