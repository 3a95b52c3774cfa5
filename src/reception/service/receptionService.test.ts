import { VerificationChannel } from '@/account/oneTimeCode';
import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { phoneRateLimiter } from '@/core/phone/attempts';
import { openStore } from '@/core/storage/stores';
import { until } from '@/core/testing/until';
import { verifyAuthState } from '@/data/auth/authState';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import { resetSyncEngine } from '@/remote/sync/models/models';
import { startTestRemote, type TestRemote } from '@/remote/testing/testRemote';
import { admitNewcomer } from './admission';
import { ReceptionService } from './receptionService';

const [MIA, EVA] = ['aaaaaaaaaaaaaaaaaaaaaaaa', 'eeeeeeeeeeeeeeeeeeeeeeee'];
const [MIAS, EVAS, NEW] = ['6581110001', '6581110002', '6581110003'];
const WORLD = [
  { owner: MIA, row: { id: MIA, _model: 'person', registeredAt: '2026-01-01T00:00:00Z' } },
  { owner: MIA, row: { id: 'mia', _model: 'account', personId: MIA, mobile: MIAS } },
  { owner: EVA, row: { id: EVA, _model: 'person' } },
  { owner: EVA, row: { id: 'eva', _model: 'account', personId: EVA, mobile: EVAS } },
  { owner: null, row: { id: 'club', _model: 'cardmaster', name: 'Club' } },
  { owner: EVA, row: { id: 'sent', _model: 'card', masterId: 'club', personId: EVA, preIssued: true } },
];

let remote: TestRemote;
let bus: OrvikEventEmitter;
let reception: ReceptionService;
/** As after a restart: what is stored is all that is known. */
const start = () =>
  new ReceptionService(bus, { getAllCapabilities: async () => ({ capabilities: [], errors: [], hasErrors: false }) });

beforeEach(async () => {
  openStore('reception').clearAll();
  phoneRateLimiter.clearAll();
  remote = await startTestRemote({ world: WORLD });
  bus = new OrvikEventEmitter();
  reception = start();
});
afterEach(async () => {
  resetSyncEngine();
  await SecureStorageService.clearDomain(SecurityDomain.AUTH, ['auth-token']);
});

const codeOf = (phoneNumber: string) => remote.backend.codes.latestFor(phoneNumber) ?? '';
const askFor = (phoneNumber: string) => reception.sendVerificationCode({ phoneNumber });
async function prove(phoneNumber: string) {
  await askFor(phoneNumber);
  reception.transitionToStep('PhoneVerification');
  return reception.verifyCode(codeOf(phoneNumber));
}

it('holds to the number that was asked for last, whichever answer comes first', async () => {
  remote.backend.faults.add({ call: 'Accounts.otp', times: 1, fault: { kind: 'delay', ms: 80, when: 'after' } });
  const early = askFor(MIAS);
  await until(() => remote.backend.received('Accounts.otp').length);
  expect(await askFor(EVAS)).toMatchObject({ channel: 'sms' });
  expect(await early).toBeNull();
  reception.transitionToStep('PhoneVerification');
  expect(await reception.verifyCode(codeOf(EVAS))).toMatchObject({ userId: EVA });
});

it('leads to a code that works when the answer to the request was lost', async () => {
  remote.backend.faults.add({ call: 'Accounts.otp', times: 1, fault: { kind: 'drop', when: 'after' } });
  await expect(prove(MIAS)).resolves.toMatchObject({ userId: MIA, isReturning: true });
});

it('says at once when the server asks for patience', async () => {
  const fault = { kind: 'status', status: 429, code: 'request_rate_limited', retryAfterSeconds: 30 } as const;
  remote.backend.faults.add({ call: 'Accounts.otp', fault });
  await expect(askFor(MIAS)).rejects.toMatchObject({ code: 'request_rate_limited' });
  expect(remote.backend.received('Accounts.otp')).toHaveLength(1);
});

it('asks for three codes an hour to one number, however it is written', async () => {
  for (const written of [MIAS, `+${MIAS}`, MIAS]) await askFor(written);
  await expect(askFor(MIAS)).rejects.toMatchObject({ code: 'request_rate_limited' });
  expect(remote.backend.received('Accounts.otp')).toHaveLength(3);
  await expect(askFor(EVAS)).resolves.toBeTruthy();
});

it('sends no code again that was accepted, and has a new one after an answer that was lost', async () => {
  await prove(MIAS);
  await expect(reception.verifyCode(codeOf(MIAS))).rejects.toMatchObject({ code: 'account_vcode_expired' });
  expect(remote.backend.received('Accounts.otpVerify')).toHaveLength(1);
  expect(start().hasPendingCode(MIAS)).toBe(false);

  await askFor(MIAS);
  remote.backend.faults.add({ call: 'Accounts.otpVerify', times: 1, fault: { kind: 'drop', when: 'after' } });
  await expect(reception.verifyCode(codeOf(MIAS))).rejects.toThrow();
  await reception.sendVerificationCode({ phoneNumber: MIAS }, VerificationChannel.VOICE);
  expect(await reception.verifyCode(codeOf(MIAS))).toMatchObject({ userId: MIA });
});

it('holds nobody for more than ten seconds while a code is checked', async () => {
  const { backend } = remote;
  await askFor(MIAS);
  backend.faults.add({ call: 'Accounts.otpVerify', fault: { kind: 'silence' } });
  jest.useFakeTimers({ doNotFake: ['setImmediate'] });
  try {
    const checked = expect(reception.verifyCode(codeOf(MIAS))).rejects.toMatchObject({ code: 'network_timeout' });
    await until(() => backend.received('Accounts.otpVerify').length > 0);
    await jest.advanceTimersByTimeAsync(10_000);
    await checked;
  } finally {
    jest.useRealTimers();
  }
});

it('takes a corrected number with its country, and forgets the progress of the one before', async () => {
  await reception.sendVerificationCode({ phoneNumber: NEW, phoneCountryCode: '65', phoneRegionCode: 'SG' });
  reception.transitionToStep('PhoneVerification', { verificationAttempts: 3 });
  await reception.sendVerificationCode({ phoneNumber: '60123456789', phoneCountryCode: '60', phoneRegionCode: 'MY' });
  const { verificationAttempts, ...state } = start().getState();
  expect(state).toMatchObject({ phoneNumber: '60123456789', phoneCountryCode: '60', phoneRegionCode: 'MY' });
  expect(verificationAttempts).toBeUndefined();
});

it.each([
  [
    'a brand has sent a card',
    EVAS,
    'ProfileSetup',
    { currentStep: 'CardReveal', cardId: 'sent', cardmasterId: 'club' },
  ],
  ['nobody has', NEW, 'ValueProposition', { currentStep: 'ValueProposition', hasStartupCard: false }],
])('leads a newcomer on by whether %s', async (_case, phoneNumber, route, state) => {
  const signIn = await prove(phoneNumber);
  expect(admitNewcomer(reception, signIn)).toBe(route);
  expect(start().getState()).toMatchObject(state);
});

describe('a person who comes back', () => {
  const follow = () => {
    const told: string[] = [];
    for (const event of [Events.PERSON_AUTHENTICATED, Events.RECEPTION_WILL_COMPLETE, Events.RECEPTION_COMPLETED]) {
      bus.on(event, () => told.push(event));
    }
    return told;
  };

  it('is let in once, also when the profile does not come', async () => {
    await prove(MIAS);
    const told = follow();
    remote.backend.faults.add({ call: 'Sync', fault: { kind: 'status', status: 400 } });
    await Promise.all([1, 2].map(() => reception.completeReceptionForReturningUser()));
    expect(told).toEqual([Events.PERSON_AUTHENTICATED, Events.RECEPTION_WILL_COMPLETE, Events.RECEPTION_COMPLETED]);
    expect(start().getState().currentStep).toBe('Start');
  });

  it('is the one whom the token names, not the one whose number was typed before', async () => {
    await askFor(EVAS);
    reception.transitionToStep('PhoneVerification');
    await reception.signIn(remote.backend.signIn(MIA));
    expect(reception.getState()).toMatchObject({ userId: MIA, currentStep: 'Start' });
    expect(reception.getState().phoneNumber).toBeUndefined();
    expect(await verifyAuthState()).toMatchObject({ personId: MIA });
  });

  it('stays who they are when the code for a number that they gave up comes late', async () => {
    remote.backend.faults.add({ call: 'Accounts.otp', times: 1, fault: { kind: 'delay', ms: 80, when: 'after' } });
    const late = askFor(EVAS);
    await reception.signIn(remote.backend.signIn(MIA));
    await late;
    expect(reception.getState()).toMatchObject({ userId: MIA });
  });

  it('stays outside with a token of nobody', async () => {
    await expect(reception.signIn('a.e30.b')).rejects.toMatchObject({ code: 'request_unauthorized' });
    expect(await verifyAuthState()).toMatchObject({ isAuthenticated: false });
  });
});
