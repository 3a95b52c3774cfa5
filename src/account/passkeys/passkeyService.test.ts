import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { AUTH_STORAGE_KEYS } from '@/core/storage/catalogue';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import { passkeys } from '@/platform/passkeys';
import { secureStore } from '@/platform/secureStore';
import { standIns } from '@/platform/standIns';
import { startTestRemote, type TestRemote } from '@/remote/testing/testRemote';
import type { BackendOptions } from '../../../tools/backend/server';
import { hasMatchingPasskey, removeAllCredentialsForAccount, storeCredentialMapping } from './mappings';
import { createPasskeyService, type PasskeyService } from './passkeyService';
import { registerPasskey } from './webAuthn';

const ENTRY = [SecurityDomain.AUTH, AUTH_STORAGE_KEYS.PASSKEY_MAPPINGS] as const;
const [MIA, BEN] = ['aaaaaaaaaaaaaaaaaaaaaaaa', 'bbbbbbbbbbbbbbbbbbbbbbbb'];
const WORLD = [MIA, BEN].flatMap((id) => [
  { owner: id, row: { id, _model: 'person', fullName: id } },
  { owner: id, row: { id: `${id} account`, _model: 'account', personId: id, mobile: id } },
]);
const accountOf = (person: string) => `${person} account`;

let remote: TestRemote;
let bus: OrvikEventEmitter;
let service: PasskeyService;

async function start(options: BackendOptions = {}): Promise<void> {
  remote = await startTestRemote({ world: WORLD, ...options });
  bus = new OrvikEventEmitter();
  service = createPasskeyService(bus, remote.service);
  await service.initialize();
}

/** As on the account page of the signed-in person. */
async function enrol(person: string): Promise<string> {
  await remote.signIn(person);
  return (await service.register({ userId: accountOf(person) })).credentialId;
}
const forgetMappings = () => SecureStorageService.deleteCredentials(...ENTRY);
const offered = () => remote.backend.received('Accounts.authenticatePasskeyInit').at(-1)?.fields;

beforeEach(() => start());
afterEach(async () => {
  standIns.removePasskeys();
  standIns.reset();
  jest.restoreAllMocks();
  await forgetMappings();
});

it('signs in whom the phone has a passkey of, and offers the server the account only if there is one', async () => {
  const stored = jest.fn();
  bus.on(Events.PASSKEY_MAPPING_STORED, stored);
  await enrol(MIA);
  expect(stored).toHaveBeenCalledWith(expect.objectContaining({ accountId: accountOf(MIA) }));
  expect(await service.authenticate()).toMatchObject({ success: true, accountId: accountOf(MIA) });
  expect(offered()).toEqual({ userIds: [accountOf(MIA)] });
  await enrol(BEN);
  expect(await service.authenticate()).toMatchObject({ success: true, accountId: accountOf(BEN) });
  expect(offered()).toEqual({});
});

it('learns from the passkey itself whose it is', async () => {
  await enrol(MIA);
  await forgetMappings();
  await expect(service.authenticate()).rejects.toMatchObject({ code: 'passkey_not_registered' });
  expect(await service.authenticate({ skipAvailabilityCheck: true })).toMatchObject({ accountId: accountOf(MIA) });
  expect(await hasMatchingPasskey(accountOf(MIA))).toBe(true);
});

it('signs nobody in with a token of somebody else', async () => {
  const foreign = {
    'Accounts.authenticatePasskeyComplete': () => ({ verified: true, token: remote.backend.signIn(BEN) }),
  };
  await start({ handlers: foreign });
  await enrol(MIA);
  await expect(service.authenticate()).rejects.toMatchObject({ code: 'passkey_credential_mismatch' });
});

it.each([
  ['cancel', 'passkey_user_cancelled'],
  ['timeout', 'passkey_timeout'],
] as const)('reports the answer "%s" of the sheet, and can be asked again', async (answer, code) => {
  await enrol(MIA);
  standIns.answerPasskeySheet(answer);
  await expect(service.authenticate()).rejects.toMatchObject({ code });
  standIns.answerPasskeySheet('consent');
  expect(await service.authenticate()).toMatchObject({ success: true });
});

it('shows one sheet at a time', async () => {
  await enrol(MIA);
  const first = service.authenticate();
  await expect(service.authenticate()).rejects.toMatchObject({ code: 'passkey_in_progress' });
  expect(await first).toMatchObject({ success: true });
});

it('forgets what it knows once the server has given the passkey up', async () => {
  const credentialId = await enrol(MIA);
  remote.backend.records.remove('passkey', credentialId);
  await expect(service.authenticate()).rejects.toMatchObject({ code: 'passkey_credential_mismatch' });
  await expect(service.authenticate()).rejects.toMatchObject({ code: 'passkey_not_registered' });
});

describe('the notes of whose passkeys are here', () => {
  it('hold the newest one of each account', async () => {
    for (const id of ['old', 'new']) await storeCredentialMapping(id, 'a');
    await storeCredentialMapping('other', 'b');
    expect(await removeAllCredentialsForAccount('a')).toBe(1);
    expect(await removeAllCredentialsForAccount('a')).toBe(0);
    expect(await hasMatchingPasskey('b')).toBe(true);
  });

  it('outlive a store that can not be read for a moment', async () => {
    await storeCredentialMapping('key', 'a');
    const failing = jest.spyOn(secureStore, 'get').mockRejectedValue(new Error('locked'));
    expect(await hasMatchingPasskey('a')).toBe(false);
    await expect(storeCredentialMapping('other', 'b')).rejects.toThrow();
    failing.mockRestore();
    expect(await hasMatchingPasskey('a')).toBe(true);
  });

  it('are not said to be stored when they are not', async () => {
    const stored = jest.fn();
    bus.on(Events.PASSKEY_MAPPING_STORED, stored);
    await remote.signIn(MIA);
    jest.spyOn(secureStore, 'set').mockRejectedValue(new Error('full'));
    await expect(service.register({ userId: accountOf(MIA) })).rejects.toThrow('full');
    expect(stored).not.toHaveBeenCalled();
  });
});

it('knows the passkeys of other phones, and gives each up by itself', async () => {
  await enrol(MIA);
  await forgetMappings();
  standIns.removePasskeys();
  const own = await enrol(MIA);
  const userId = accountOf(MIA);
  const all = (await service.listCredentials(userId)).map(({ id }) => id);
  expect(all).toHaveLength(2);
  const deleted = jest.fn();
  bus.on(Events.PASSKEY_DELETED, deleted);
  const [other = ''] = all.filter((id) => id !== own).map(String);
  expect(await service.removeCredential(userId, other)).toBe(true);
  expect(deleted.mock.calls).toEqual([[{ userId, credentialId: other }]]);
  expect(Object.keys(await service.getLocalMappings())).toEqual([own]);
  expect((await service.listCredentials(userId)).map(({ id }) => id)).toEqual([own]);
});

it('asks the phone with the app’s own choices where the caller has none', async () => {
  const create = jest.spyOn(passkeys, 'create').mockRejectedValue(new Error('closed'));
  const user = { id: 'mia', name: 'Mia', displayName: 'Mia' };
  const excludeCredentials = [{ id: Uint8Array.of(251, 255), transports: ['internal', 'hybrid'] }];
  const question = { challenge: Uint8Array.of(251, 255), user, excludeCredentials, rpName: 'Shop' };
  await expect(registerPasskey(question)).rejects.toThrow('closed');
  expect(create.mock.lastCall?.[0]).toMatchObject({
    challenge: '-_8',
    rp: { id: 'app.orvik.example', name: 'Shop' },
    pubKeyCredParams: [{ alg: -7 }, { alg: -257 }],
    excludeCredentials: [{ type: 'public-key', id: '-_8', transports: ['internal'] }],
    authenticatorSelection: { residentKey: 'required' },
    timeout: 60_000,
  });
});

it('takes a passkey from phone and server, and from neither while the server can’t be told', async () => {
  await enrol(MIA);
  const userId = accountOf(MIA);
  remote.backend.faults.add({ call: 'Accounts.removePasskey', fault: { kind: 'status', status: 422 } });
  await expect(service.remove({ userId })).rejects.toThrow();
  expect(await hasMatchingPasskey(userId)).toBe(true);
  remote.backend.faults.clear();
  await service.remove({ userId });
  expect(await hasMatchingPasskey(userId)).toBe(false);
  const question = service.authenticate({ skipAvailabilityCheck: true, userIds: [userId] });
  await expect(question).rejects.toMatchObject({ code: 'passkey_credential_mismatch' });
});
