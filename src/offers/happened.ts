import { formatDateTime } from '@/core/time/formatDateTime';

/**
 * For what people read of something that has happened. The app's clock follows the server's and can be set back
 * a little just then: "used in a few seconds" would make nobody trust the code.
 */
export const happened = (at: Date) => formatDateTime(new Date(Math.min(at.getTime(), Date.now())));
