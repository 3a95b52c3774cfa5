import { Events } from '@/core/events/catalogue';
import { getValue, type PlainObject } from '@/core/util/objects';
import type { Permission } from '@/data/records/device/permission';
import { PermissionError } from '@/settings/permissions/permissionRepository';
import { runCommand } from '../../testing/runCommand';
import { openWallet } from '../../testing/wallet';
import { PermissionActionCommand } from './permissionCommand';

const requestPermission = jest.fn<Promise<boolean>, unknown[]>();
let status: string;
let answer: PlainObject;
let dialogs: unknown[];
let command: PermissionActionCommand;

beforeEach(async () => {
  requestPermission.mockReset().mockResolvedValue(false);
  [status, answer, dialogs] = ['unknown', {}, []];
  const { services } = await openWallet();
  services.eventEmitter.on<string>(Events.UI_MODAL_SHOW, (request: unknown) => {
    dialogs.push(getValue(request, 'mode') ?? 'recovery');
    const onResult = getValue(request, 'onResult');
    if (typeof onResult === 'function') onResult(answer);
  });
  const checkPermission = async () => ({ status, options: ['precise'] }) as unknown as Permission;
  const permissionRepository = { requestPermission, checkPermission };
  command = new PermissionActionCommand(() => ({ ...services, permissionRepository }));
});

const location = { feature: 'location' };
const granted = { success: true, data: { feature: 'location', granted: true } };

it('asks, and says whether the person agreed', async () => {
  expect(await runCommand(command, 'request', location)).toMatchObject({ success: true, data: { granted: false } });
  requestPermission.mockResolvedValue(true);
  expect(await runCommand(command, 'request', location)).toMatchObject(granted);
  expect(await runCommand(command, 'ask', location)).toMatchObject(granted);
  expect(dialogs).toEqual([]);
});

it.each([
  ['unknown', {}, { success: false, error: { code: 'PERMISSION_DENIED' } }, []],
  ['blocked', { dismissed: true }, { success: false, error: { code: 'PERMISSION_BLOCKED' } }, ['recovery']],
  ['blocked', { granted: true, status: 'allowed' }, { ...granted, data: { recoveryUsed: true } }, ['recovery']],
])('does not leave it at a refusal that is %s, when the dialog says %j', async (now, said, expected, shown) => {
  [status, answer] = [now, said];
  expect(await runCommand(command, 'ask', location)).toMatchObject(expected);
  expect(dialogs).toEqual(shown);
});

it('explains first where that is wanted, and the dialog asks then', async () => {
  answer = { granted: false, dismissed: true, status: 'unknown' };
  const result = await runCommand(command, 'ask', { ...location, showRationale: true });
  expect(result).toMatchObject({ success: false, data: { rationaleShown: true, dismissed: true } });
  expect([result.error, dialogs, requestPermission.mock.calls]).toEqual([undefined, ['rationale'], []]);
});

it.each([
  [new PermissionError('Away', 'PERMISSION_APP_BACKGROUNDED'), 'APP_BACKGROUNDED'],
  [new PermissionError('No answer', 'PERMISSION_REQUEST_FAILED'), 'REQUEST_FAILED'],
  [new Error('Broken'), 'UNEXPECTED_ERROR'],
])('answers %p with a reason', async (cause, code) => {
  requestPermission.mockRejectedValue(cause);
  expect(await runCommand(command, 'ask', location)).toMatchObject({ success: false, error: { code } });
});

it('knows no other features than those of the phone', async () => {
  expect(await runCommand(command, 'ask', { feature: 'speech' })).toMatchObject({
    error: { code: 'PERMISSION_DENIED' },
  });
  expect(requestPermission).not.toHaveBeenCalled();
});
