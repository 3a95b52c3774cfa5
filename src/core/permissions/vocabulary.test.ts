import { PermissionFeature, PermissionStatus, PermissionStatusUtils, PermissionUtils } from './vocabulary';

const { ALLOWED, BLOCKED, DENIED, LIMITED, UNAVAILABLE, UNKNOWN } = PermissionStatus;

beforeEach(() => jest.useFakeTimers({ now: new Date('2025-03-01T10:00:00Z') }));
afterEach(() => jest.useRealTimers());

it.each([
  { status: UNKNOWN, canRequest: true, granted: false },
  { status: DENIED, canRequest: true, granted: false },
  { status: BLOCKED, canRequest: false, granted: false },
  { status: UNAVAILABLE, canRequest: false, granted: false },
  { status: LIMITED, canRequest: false, granted: true },
  { status: ALLOWED, canRequest: false, granted: true },
])('$status: may be asked $canRequest, counts as granted $granted', ({ status, canRequest, granted }) => {
  expect(PermissionStatusUtils.canRequest(status)).toBe(canRequest);
  expect(PermissionStatusUtils.isGranted(status)).toBe(granted);
});

it('tells a refusal from a question never asked', () => {
  expect(PermissionStatusUtils.fromBoolean(false)).toBe(DENIED);
  expect(PermissionStatusUtils.fromBoolean(false, false)).toBe(UNKNOWN);
  expect(PermissionStatusUtils.fromBoolean(true, false)).toBe(ALLOWED);
});

it('keeps the last grant through a refusal and forgets a revocation that was lifted', () => {
  const granted = PermissionUtils.create(PermissionFeature.CAMERA, ALLOWED);
  expect(granted).toMatchObject({ options: [], grantedAt: '2025-03-01T10:00:00.000Z', revokedAt: null });

  jest.setSystemTime(new Date('2025-03-02T10:00:00Z'));
  const blocked = PermissionUtils.updateStatus(granted, BLOCKED);
  expect(blocked).toMatchObject({ grantedAt: '2025-03-01T10:00:00.000Z', revokedAt: '2025-03-02T10:00:00.000Z' });

  const denied = PermissionUtils.updateStatus(blocked, DENIED);
  expect(denied).toMatchObject({ grantedAt: '2025-03-01T10:00:00.000Z', revokedAt: null });

  expect(PermissionUtils.updateStatus(denied, LIMITED).grantedAt).toBe('2025-03-02T10:00:00.000Z');
});
