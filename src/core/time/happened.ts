import { formatDateTime } from './formatDateTime';

/**
 * For what people read of something that has happened. Servers and tills dated it by clocks that can be a little
 * ahead of the phone's: "used in a few seconds" would make nobody trust the code.
 */
export const happened = (at: Date) => formatDateTime(new Date(Math.min(at.getTime(), Date.now())));
