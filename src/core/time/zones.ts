/**
 * The wall clock of time zones, from the zone data of the platform.
 *
 * The phone's script engine cannot name a zone's offset (the `longOffset` that time-zone
 * libraries read), so the offset is worked out from the clock fields that it can format.
 * A wall time is a number that holds a zone's clock fields as if they were UTC.
 */
export interface Zone {
  /** The wall time that the zone's clock shows at an instant. */
  toWall(instant: number): number;
  /** The instant of a wall time: a skipped one moves on by the gap, a repeated one is the first. */
  toInstant(wall: number): number;
}

const MINUTE = 60_000;
const DAY = 86_400_000;
/** Zones change their offset only at quarters of an hour. */
const SLOT = 15 * MINUTE;
const MOST_REMEMBERED = 1000;

export const LOCAL_ZONE: Zone = {
  toWall: (instant) => instant - new Date(instant).getTimezoneOffset() * MINUTE,
  toInstant(wall) {
    const at = new Date(wall);
    return new Date(
      at.getUTCFullYear(),
      at.getUTCMonth(),
      at.getUTCDate(),
      at.getUTCHours(),
      at.getUTCMinutes(),
      at.getUTCSeconds(),
      at.getUTCMilliseconds(),
    ).getTime();
  },
};

function namedZone(timeZone: string): Zone {
  const clock = new Intl.DateTimeFormat('en-US', {
    timeZone,
    hour12: false,
    year: 'numeric',
    month: 'numeric',
    day: 'numeric',
    hour: 'numeric',
    minute: 'numeric',
    second: 'numeric',
  });

  function readOffset(instant: number): number {
    const fields: Partial<Record<Intl.DateTimeFormatPartTypes, number>> = {};
    for (const { type, value } of clock.formatToParts(instant)) fields[type] = Number(value);
    const { year = 0, month = 1, day = 1, hour = 0, minute = 0, second = 0 } = fields;
    // Some engines write midnight as 24.
    return Date.UTC(year, month - 1, day, hour % 24, minute, second) - Math.floor(instant / 1000) * 1000;
  }

  const offsets = new Map<number, number>();
  function offsetOf(instant: number): number {
    const known = offsets.get(instant);
    if (known !== undefined) return known;
    if (offsets.size >= MOST_REMEMBERED) offsets.clear();
    const offset = readOffset(instant);
    offsets.set(instant, offset);
    return offset;
  }

  /** A day that ends as it began has no change in between, so most days are asked about once. */
  function offsetAt(instant: number): number {
    const day = Math.floor(instant / DAY) * DAY;
    const offset = offsetOf(day);
    return offset === offsetOf(day + DAY) ? offset : offsetOf(Math.floor(instant / SLOT) * SLOT);
  }

  return {
    toWall: (instant) => (Number.isFinite(instant) ? instant + offsetAt(instant) : instant),
    toInstant(wall) {
      if (!Number.isFinite(wall)) return wall;
      const before = offsetAt(wall - DAY);
      const after = offsetAt(wall + DAY);
      const fits = [before, after].find((offset) => offsetAt(wall - offset) === offset);
      return wall - (fits ?? before);
    },
  };
}

const zones = new Map<string, Zone>();

/** A zone by its IANA name; throws a RangeError for a name that the platform does not know. */
export function getZone(name: string): Zone {
  const known = zones.get(name);
  if (known) return known;
  const zone = namedZone(name);
  zones.set(name, zone);
  return zone;
}

/** Years that hardly anybody asks about, and the last that the engine takes as they are. */
const FAR_OFF = Date.UTC(2030, 0, 1);
const MONTHS = 90;
let noticed = 0;

/**
 * The phone's script engine remembers offsets, and finds out that the device is in another zone only when it has to
 * work out a new one. So each call asks about a month that it has never known or has forgotten.
 */
export function noticeDeviceZone(): void {
  noticed = (noticed + 1) % MONTHS;
  new Date(FAR_OFF + noticed * 31 * DAY).getTimezoneOffset();
}
