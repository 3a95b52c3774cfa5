import { createPasskeyService } from '@/account/passkeys/passkeyService';
import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { openStore } from '@/core/storage/stores';
import { until } from '@/core/testing/until';
import { verifyAuthState } from '@/data/auth/authState';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import { standIns } from '@/platform/standIns';
import { clearAuthToken } from '@/remote/service';
import { resetSyncEngine } from '@/remote/sync/models/models';
import { startTestRemote, type TestRemote } from '@/remote/testing/testRemote';
import { ReceptionService } from '../service/receptionService';
import { disableAutoLogin, enableAutoLogin } from '../state/autoLogin';
import { tryPasskeyAutoLogin } from './signIn';

const MIA = 'aaaaaaaaaaaaaaaaaaaaaaaa';
const WORLD = [
  { owner: MIA, row: { id: MIA, _model: 'person' } },
  { owner: MIA, row: { id: 'account', _model: 'account', personId: MIA } },
];

let remote: TestRemote;
let eventEmitter: OrvikEventEmitter;
let receptionService: ReceptionService;
const isLeaving = jest.fn();

/** Mia has made a passkey and signed out. */
beforeEach(async () => {
  openStore('reception').clearAll();
  remote = await startTestRemote({ world: WORLD });
  eventEmitter = new OrvikEventEmitter();
  eventEmitter.on(Events.RECEPTION_COMPLETED, isLeaving);
  receptionService = new ReceptionService(eventEmitter, {
    getAllCapabilities: async () => ({ capabilities: [], errors: [], hasErrors: false }),
  });
  await remote.signIn(MIA);
  const passkeys = createPasskeyService(eventEmitter, remote.service);
  await passkeys.initialize();
  await passkeys.register({ userId: 'account' });
  await clearAuthToken();
});
afterEach(async () => {
  resetSyncEngine();
  enableAutoLogin();
  isLeaving.mockClear();
  standIns.removePasskeys();
  await SecureStorageService.clearDomain(SecurityDomain.AUTH, ['passkey-mappings', 'auth-token']);
});

const attempt = () => tryPasskeyAutoLogin({ eventEmitter, receptionService });

it('lets somebody in whose passkey is here, without a screen', async () => {
  expect(await attempt()).toBe(true);
  expect(isLeaving).toHaveBeenCalledWith(expect.objectContaining({ userId: MIA, journey: 'returning_user' }));
  expect(await verifyAuthState()).toMatchObject({ personId: MIA });
});

it.each<[string, () => unknown]>([
  ['has just signed out', disableAutoLogin],
  ['closes the sheet', () => standIns.answerPasskeySheet('cancel')],
  [
    'has another onboarding under way',
    () => receptionService.transitionToStep('PhoneVerification', { phoneNumber: '1' }),
  ],
  ['has no network', () => remote.backend.faults.add({ fault: { kind: 'drop', when: 'before' } })],
])('shows the first screen to a person who %s', async (_case, prepare) => {
  prepare();
  expect(await attempt()).toBe(false);
  expect(isLeaving).not.toHaveBeenCalled();
  expect(await verifyAuthState()).toMatchObject({ isAuthenticated: false });
});

it.each([
  { call: 'Accounts.authenticatePasskeyInit', isIn: false },
  { call: 'Accounts.authenticatePasskeyComplete', isIn: false },
  { call: 'Sync.sync.person', isIn: true },
])('holds nobody for more than ten seconds when $call gets no answer', async ({ call, isIn }) => {
  const { backend } = remote;
  backend.faults.add({ call, fault: { kind: 'silence' } });
  jest.useFakeTimers({ doNotFake: ['setImmediate'] });
  try {
    const attempted = attempt();
    await until(() => backend.received(call).length > 0);
    await jest.advanceTimersByTimeAsync(10_000);
    expect(await attempted).toBe(isIn);
  } finally {
    jest.useRealTimers();
  }
});
