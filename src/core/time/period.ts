/** Whether something has begun and whether it is over. In its last moment it still counts, wherever that is asked. */
import { readTime } from './readTime';

/** As records, servers and codes have it; nothing for what has no beginning or no end. */
type Moment = Date | string | number | null | undefined;

export const isOver = (end: Moment, now: Date | number = Date.now()): boolean => readTime(end) < Number(now);

export const isAhead = (start: Moment, now: Date | number = Date.now()): boolean => readTime(start) > Number(now);

export interface Period {
  readonly startTime?: Moment;
  readonly endTime?: Moment;
}

export const isOn = ({ startTime, endTime }: Period, now: Date | number = Date.now()): boolean =>
  !isAhead(startTime, now) && !isOver(endTime, now);

/** There is a moment, and it has come. */
export const isDue = (moment: Date | null, now: Date): boolean => moment !== null && !isAhead(moment, now);
