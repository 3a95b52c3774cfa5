import { type Backend, startBackend } from '../server';

const [MIA, ACCOUNT] = ['aaaaaaaaaaaaaaaaaaaaaaaa', 'cccccccccccccccccccccccc'];

let backend: Backend;
beforeEach(async () => {
  backend = await startBackend({
    world: [
      { owner: MIA, row: { id: MIA, _model: 'person' } },
      { owner: MIA, row: { id: ACCOUNT, _model: 'account', mobile: '4915200000', personId: MIA } },
    ],
  });
});
afterEach(() => backend.close());

async function send(path: string, body: object, signedIn = false) {
  const reply = await fetch(`${backend.url}/${path}`, {
    method: 'POST',
    body: JSON.stringify(body),
    headers: signedIn ? { authorization: `Bearer ${backend.signIn(MIA)}` } : { 'x-orvik-signature': 'Bearer x' },
  });
  return reply.json();
}

it('gives a newcomer preferences and the own card, once', async () => {
  for (let times = 0; times < 2; times += 1) {
    const { verifyToken } = await send('accounts/otp', { profile: { mobile: '61491570006' } });
    await send('accounts/otp/verify', { verifyToken, code: backend.codes.latestFor('61491570006') });
  }
  const personId = backend.records.all('usersettings')[0]?.owner ?? '';
  expect(backend.records.all('usersettings')).toHaveLength(1);
  expect(backend.records.live('card', personId)).toMatchObject([{ masterId: '0'.repeat(24), personId }]);
});

describe('a passkey', () => {
  const proof = (type: string, challenge: string, id = 'key') => ({
    id,
    response: {
      clientDataJSON: Buffer.from(JSON.stringify({ type, challenge })).toString('base64url'),
      userHandle: Buffer.from(ACCOUNT).toString('base64url'),
    },
  });

  async function enrol() {
    const { challenge, user } = await send('accounts/passkeys/register', { userId: ACCOUNT }, true);
    const attestationResponse = proof('webauthn.create', challenge);
    await send('accounts/passkeys/register/verify', { userId: ACCOUNT, attestationResponse }, true);
    return user;
  }
  const answer = (challenge: string, id?: string) =>
    send('accounts/passkeys/login/verify', {
      userId: ACCOUNT,
      assertionResponse: proof('webauthn.get', challenge, id),
    });

  it('signs its person in, also when the first answer was lost', async () => {
    expect(Buffer.from((await enrol()).id, 'base64url').toString()).toBe(ACCOUNT);
    const { challenge, allowCredentials } = await send('accounts/passkeys/login', { userIds: [ACCOUNT] });
    expect(allowCredentials).toMatchObject([{ id: 'key' }]);
    for (const reply of [await answer(challenge), await answer(challenge)])
      expect(reply).toMatchObject({ verified: true, token: expect.any(String), sync: [{ id: MIA }] });
  });

  it.each([
    ['unknown', async () => answer((await send('accounts/passkeys/login', {})).challenge, 'other')],
    ['answering a question that nobody asked', () => answer('made up')],
    ['of an account without any', () => send('accounts/passkeys/login', { userIds: ['nobody'] })],
  ])('is refused when it is %s', async (_case, attempt) => {
    await enrol();
    expect((await attempt()).error.code).toBe('invalid_passkey');
  });
});
