/** The last flights and what has become of them. */

interface MorphEvent {
  readonly id: string;
  readonly direction: 'forward' | 'backward';
  readonly timestamp: number;
  readonly success: boolean;
  /** How far it came at once. */
  readonly phase: 'READYING' | 'ANIMATING' | 'FAILED';
}

export const morphSharedState = { morphHistory: [] as readonly MorphEvent[], maxHistorySize: 10 };

export function recordMorphEvent(
  id: string,
  direction: MorphEvent['direction'],
  success: boolean,
  phase: MorphEvent['phase'],
): void {
  const event = { id, direction, timestamp: Date.now(), success, phase };
  const { morphHistory, maxHistorySize } = morphSharedState;
  morphSharedState.morphHistory = [...morphHistory, event].slice(-maxHistorySize);
}

/** The latest that has succeeded, in either direction unless one is given. */
export const getLastMorphEvent = (id: string, direction?: MorphEvent['direction']): MorphEvent | undefined =>
  morphSharedState.morphHistory
    .filter((event) => event.id === id && event.success && (direction ?? event.direction) === event.direction)
    .at(-1);
