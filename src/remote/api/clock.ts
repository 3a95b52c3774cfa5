/**
 * The app runs on the backend's time: tokens lapse, requests are dated and records stamped by
 * one clock, whatever the phone's own says.
 *
 * The offset comes from the Date header of each reply. That has whole seconds, so the corrected
 * time runs up to a second behind, and takes a step forward when a reply shows it: waits are measured
 * on the monotonic clock of the platform.
 */
import { getAPI } from '@/core/settings/baseSettings';
import { clock } from '@/platform/clock';
import { sendHttp } from '@/platform/http';

const TIMEOUT_MS = 20_000;
const SECOND_MS = 1000;

/** Server time minus device time. */
let offset = 0;

const correctedNow = (): number => clock.deviceNow() + offset;

export const getOffset = (): number => offset;

export function resetOffset(): void {
  offset = 0;
}

/**
 * `askedAt` is the device's time at which the server was asked. It dated its reply since then, at some moment of the
 * second that it names. As long as that can be, the time stays: set back, it would make the future of what has just
 * been.
 */
export function updateTimeFromHeader(dateText: string | undefined, askedAt = clock.deviceNow()): void {
  const time = Date.parse(dateText ?? '');
  const least = time - clock.deviceNow();
  if (offset < least || offset > time + SECOND_MS - askedAt) offset = least;
}

/** Asks the product's primary host for the time. A failed request reaches the caller. */
export async function syncTime(): Promise<void> {
  const askedAt = clock.deviceNow();
  const { headers } = await sendHttp({ method: 'HEAD', url: getAPI('host').orvik, timeout: TIMEOUT_MS });
  updateTimeFromHeader(headers.date, askedAt);
}

let isInstalled = false;

/**
 * Makes every "now" of the process the corrected one: once, before the first request. Dates of
 * given values stay what they are. Returns the function that puts the device's clock back.
 */
export function installServerClock(): () => void {
  if (isInstalled) return () => undefined;
  isInstalled = true;
  // Loads the platform's clock, which has to take the device's own before that is replaced.
  clock.deviceNow();
  const DeviceDate = globalThis.Date;
  const { now } = DeviceDate;
  DeviceDate.now = correctedNow;
  /** A proxy would be shorter, and ten times as slow: a list of some hundred records makes thousands of dates. */
  function correctedDate(...given: unknown[]): Date | string {
    if (!new.target) return new DeviceDate(correctedNow()).toString();
    const values = (given.length > 0 ? given : [correctedNow()]) as [number];
    return new.target === correctedDate ? new DeviceDate(...values) : Reflect.construct(DeviceDate, values, new.target);
  }
  correctedDate.prototype = DeviceDate.prototype;
  // Date.parse and its like.
  Object.setPrototypeOf(correctedDate, DeviceDate);
  globalThis.Date = correctedDate as unknown as DateConstructor;
  return () => {
    DeviceDate.now = now;
    globalThis.Date = DeviceDate;
    isInstalled = false;
  };
}
