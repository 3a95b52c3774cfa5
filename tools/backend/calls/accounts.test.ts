import { buildSettings } from '@/core/settings/buildSettings';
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
  const HOME = `https://app.${buildSettings.domain}`;
  const proof = (type: string, challenge: string, id = 'key', origin = HOME) => ({
    id,
    response: {
      clientDataJSON: Buffer.from(JSON.stringify({ type, challenge, origin })).toString('base64url'),
      userHandle: Buffer.from(ACCOUNT).toString('base64url'),
    },
  });

  async function enrol() {
    const { challenge, user } = await send('accounts/passkeys/register', { userId: ACCOUNT }, true);
    const attestationResponse = proof('webauthn.create', challenge);
    await send('accounts/passkeys/register/verify', { userId: ACCOUNT, attestationResponse }, true);
    return user;
  }
  const ask = (userIds: readonly string[] = []) => send('accounts/passkeys/login', { userIds });
  const answer = (question: { challenge: string; challengeId: string }, id?: string, origin?: string) =>
    send('accounts/passkeys/login/verify', {
      userId: ACCOUNT,
      challengeId: question.challengeId,
      assertionResponse: proof('webauthn.get', question.challenge, id, origin),
    });

  it('signs its person in, also when the first answer was lost', async () => {
    expect(Buffer.from((await enrol()).id, 'base64url').toString()).toBe(ACCOUNT);
    const question = await ask([ACCOUNT]);
    expect(question.allowCredentials).toMatchObject([{ id: 'key' }]);
    for (const reply of [await answer(question), await answer(question)])
      expect(reply).toMatchObject({ verified: true, token: expect.any(String), sync: [{ id: MIA }] });
  });

  it.each([
    ['unknown', async () => answer(await ask(), 'other')],
    ['answering a question that nobody asked', async () => answer({ ...(await ask()), challenge: 'made up' })],
    ['asked by another site', async () => answer(await ask(), 'key', 'https://orvik.example.net')],
    ['of an account without any', () => ask(['nobody'])],
  ])('is refused when it is %s', async (_case, attempt) => {
    await enrol();
    expect((await attempt()).error.code).toBe('invalid_passkey');
  });
});
