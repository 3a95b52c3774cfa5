/** The latest permission answers of this run, for whoever looks into why a prompt does or doesn't come. */

interface BufferedEvent {
  event: string;
  payload: unknown;
  /** Milliseconds since 1970. */
  at: number;
}

const MAX_EVENTS = 50;

const events: BufferedEvent[] = [];

export const eventBuffer = {
  addEvent(event: string, payload: unknown): void {
    events.push({ event, payload, at: Date.now() });
    if (events.length > MAX_EVENTS) events.shift();
  },
  /** Oldest first. */
  getEvents: (): readonly BufferedEvent[] => [...events],
  clear(): void {
    events.length = 0;
  },
};
