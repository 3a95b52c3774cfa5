import { getZone, noticeDeviceZone } from './zones';

const HOUR = 3_600_000;

afterEach(() => jest.restoreAllMocks());

it('knows the hour of each change', () => {
  const { toWall } = getZone('Europe/Berlin');
  const hours = ['2026-03-29T00:59Z', '2026-03-29T01:00Z', '2026-10-25T00:59Z', '2026-10-25T01:00Z'];
  expect(hours.map((at) => (toWall(Date.parse(at)) - Date.parse(at)) / HOUR)).toEqual([1, 2, 2, 1]);
});

it('asks the system for few offsets while somebody looks through the slots of a week', () => {
  const asked = jest.spyOn(Intl.DateTimeFormat.prototype, 'formatToParts');
  const { toWall, toInstant } = getZone('Asia/Singapore');
  const start = Date.UTC(2026, 11, 1);
  for (let slot = 0; slot < 7 * 96; slot++) {
    const at = start + (slot * HOUR) / 4;
    expect(toInstant(toWall(at))).toBe(at);
  }
  expect(asked.mock.calls.length).toBeLessThan(15);
});

it("asks for another date each time it looks for the device's zone", () => {
  const asked = jest.spyOn(Date.prototype, 'getTimezoneOffset');
  for (let count = 0; count < 90; count++) noticeDeviceZone();
  expect(new Set(asked.mock.contexts.map(Number)).size).toBe(90);
});
