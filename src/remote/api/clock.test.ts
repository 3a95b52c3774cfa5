import { getAPI } from '@/core/settings/baseSettings';
import { standIns } from '@/platform/standIns';
import { startBackend } from '../../../tools/backend/server';
import { getOffset, installServerClock, resetOffset, syncTime, updateTimeFromHeader } from './clock';

const DEVICE_TIME = Date.UTC(2030, 0, 1, 12);
const SERVER_TIME = 'Tue, 01 Jan 2030 12:00:30 GMT';
const DeviceDate = Date;

let uninstall: () => void;
beforeEach(() => {
  standIns.setDeviceTime(DEVICE_TIME);
  uninstall = installServerClock();
});
afterEach(() => {
  uninstall();
  resetOffset();
  standIns.reset();
});

it('moves every reading of the present time, and no other date', () => {
  const early = new Date();
  expect(early.getTime()).toBe(DEVICE_TIME);
  updateTimeFromHeader(SERVER_TIME);
  expect(Date.now()).toBe(DEVICE_TIME + 30_000);
  expect(new Date().toUTCString()).toBe(SERVER_TIME);
  expect(Date()).toBe(new Date().toString());
  expect(early.getTime()).toBe(DEVICE_TIME);
  expect(new Date(DEVICE_TIME).getTime()).toBe(DEVICE_TIME);
  expect(new Date(2030, 4)).toEqual(new Date(2030, 4, 1, 0, 0, 0, 0));
  expect(early instanceof Date && new Date() instanceof Date).toBe(true);
  class OwnDate extends Date {}
  expect(new OwnDate()).toBeInstanceOf(OwnDate);
});

it('goes on by itself within the second that a reply names, and never back to its beginning', () => {
  updateTimeFromHeader(SERVER_TIME);
  standIns.setDeviceTime(DEVICE_TIME + 900);
  updateTimeFromHeader(SERVER_TIME);
  expect(Date.now()).toBe(DEVICE_TIME + 30_900);
  // On its way for two seconds, a reply is that much older than its arrival.
  standIns.setDeviceTime(DEVICE_TIME + 2900);
  updateTimeFromHeader(SERVER_TIME, DEVICE_TIME + 900);
  expect(Date.now()).toBe(DEVICE_TIME + 32_900);
  updateTimeFromHeader('Tue, 01 Jan 2030 12:00:34 GMT');
  expect(Date.now()).toBe(DEVICE_TIME + 34_000);
  // The phone's own clock was put forward.
  standIns.setDeviceTime(DEVICE_TIME + 3_600_000);
  updateTimeFromHeader('Tue, 01 Jan 2030 12:00:34 GMT');
  expect(Date.now()).toBe(DEVICE_TIME + 34_000);
});

it.each([undefined, '', 'soon'])('keeps the offset when the header is %p', (header) => {
  updateTimeFromHeader(SERVER_TIME);
  updateTimeFromHeader(header);
  expect(getOffset()).toBe(30_000);
});

it('installs once, and leaves as it came', () => {
  const corrected = Date;
  installServerClock()();
  expect(Date).toBe(corrected);
  uninstall();
  expect(Date).toBe(DeviceDate);
  expect(Date.now()).not.toBe(DEVICE_TIME);
});

it("asks the product's host for the time", async () => {
  const backend = await startBackend({ world: [] });
  const host = getAPI('host');
  const configured = host.orvik;
  host.orvik = backend.url;
  try {
    standIns.setDeviceTime(DEVICE_TIME);
    await syncTime();
    uninstall();
    expect(Math.abs(DEVICE_TIME + getOffset() - Date.now())).toBeLessThan(2000);
  } finally {
    host.orvik = configured;
    await backend.close();
  }
});
