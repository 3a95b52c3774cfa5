import { toDateDetail } from './dateValues';
import { dateToHhmm, toIsoDay } from './hourMinute';

const SATURDAY = 6;

/** A moment on the phone's clock, as conditions, templates and pages ask for it. `dayOfWeek` is 1 (Monday) to 7 (Sunday). */
export function describeMoment(at: Date) {
  const dayOfWeek = toIsoDay(at.getDay());
  const isWeekend = dayOfWeek >= SATURDAY;
  return {
    time: { hour: at.getHours(), minute: at.getMinutes(), currentTime: dateToHhmm(at) },
    date: { ...toDateDetail(at), dayOfWeek, isWeekend, isWeekday: !isWeekend, timestamp: at.getTime() },
  };
}
