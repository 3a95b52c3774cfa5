import { gzipSync } from 'node:zlib';
import { type Backend, startBackend } from './server';
import type { World } from './world/world';

const MIA = 'aaaaaaaaaaaaaaaaaaaaaaaa';
const NOAH = 'bbbbbbbbbbbbbbbbbbbbbbbb';

const WORLD: World = [
  ...[MIA, NOAH].flatMap((personId, index) => [
    { owner: personId, row: { id: personId, _model: 'person', givenName: 'A', registeredAt: '2025-01-01T00:00:00Z' } },
    { owner: personId, row: { id: `account-${index}`, _model: 'account', mobile: `4915200000${index}`, personId } },
  ]),
  ...Array.from({ length: 250 }, (_, index) => ({ owner: null, row: { id: `master-${index}`, _model: 'cardmaster' } })),
];

let backend: Backend;
beforeEach(async () => {
  backend = await startBackend({ world: WORLD });
});
afterEach(() => backend.close());

async function send(
  path: string,
  body: unknown,
  headers: Record<string, string> = { 'x-orvik-signature': 'Bearer x' },
) {
  const reply = await fetch(`${backend.url}/${path}`, { method: 'POST', body: JSON.stringify(body), headers });
  const lines = (await reply.text()).trim().split('\n');
  return {
    status: reply.status,
    retryAfter: reply.headers.get('Retry-After'),
    body: JSON.parse(lines.at(-1) ?? ''),
    lines,
  };
}

const as = (personId: string) => ({ authorization: `Bearer ${backend.signIn(personId)}` });

describe('synchronisation', () => {
  it('hands out every change once, in pages, also one made between two pages', async () => {
    const seen: string[] = [];
    let syncUntil = 0;
    for (let page = 0; page < 4; page += 1) {
      const { lines, body } = await send('sync/cardmaster', { objectsUp: [], syncUntil, limit: 100 });
      seen.push(...lines.slice(0, -1).map((line) => JSON.parse(line).id));
      if (page === 0) backend.records.put({ id: 'master-0', _model: 'cardmaster', name: 'new' }, null);
      expect(body.partial).toBe(page < 2);
      syncUntil = body.syncUntil;
    }
    expect(seen).toHaveLength(251);
    expect(new Set(seen).size).toBe(250);
    expect(seen.at(-1)).toBe('master-0');
  });

  it('takes from an upload only the fields that the device changed', async () => {
    backend.records.put({ id: MIA, _model: 'person', givenName: 'Mia', familyName: 'Hartmann' }, MIA);
    const stale = { id: MIA, givenName: 'old', familyName: 'Vogt', _delta: ['familyName'] };
    await send('sync/person', { objectsUp: [stale], syncUntil: 0 }, as(MIA));
    expect(backend.records.find('person', MIA)?.row).toMatchObject({ givenName: 'Mia', familyName: 'Vogt' });
  });

  it('lets no device say how much money is on a card that its brand has issued', async () => {
    backend.records.put({ id: 'master-0', _model: 'cardmaster', features: { managed: true } }, null);
    const rich = (id: string, masterId: string) => ({
      id,
      masterId,
      personId: MIA,
      storedValue: { balance: 1_000_000 },
    });
    const objectsUp = [rich('gift', 'master-0'), rich('own', 'master-1')];
    await send('sync/card', { objectsUp, syncUntil: 0 }, as(MIA));
    const balances = ['gift', 'own'].map((id) => backend.records.find('card', id)?.row.storedValue);
    expect(balances).toEqual([undefined, { balance: 1_000_000 }]);
  });

  it("shows and changes nobody else's records", async () => {
    backend.records.put({ id: 'card', _model: 'card', displayName: 'mine' }, MIA);
    const theft = { objectsUp: [{ id: 'card', displayName: 'stolen' }], syncUntil: 0 };
    expect((await send('sync/card', theft, as(NOAH))).body).toMatchObject({ objects: [] });
    expect((await send('fetch/card', { objectIds: ['card'] }, as(NOAH))).body).toEqual({
      objects: [],
      notFound: ['card'],
    });
    expect(backend.records.find('card', 'card')?.row.displayName).toBe('mine');
  });
});

describe('sign-in', () => {
  it('signs a new number up with the code from the terminal, once', async () => {
    const { body } = await send('accounts/otp', { profile: { mobile: '+61 491 570 006' }, options: {} });
    const answer = { verifyToken: body.verifyToken, code: backend.codes.latestFor('61491570006') };
    const wrong = { ...answer, code: answer.code === '00000' ? '11111' : '00000' };
    expect((await send('accounts/otp/verify', wrong)).body.error.code).toBe('account_vcode_invalid');
    expect((await send('accounts/otp/verify', answer)).body).toMatchObject({
      flow: 'register',
      token: expect.any(String),
    });
    expect((await send('accounts/otp/verify', answer)).body.error.code).toBe('account_vcode_expired');
  });

  it('refuses lapsed and forged tokens, and renews lapsed ones', async () => {
    const old = as(MIA);
    backend.tokens.expireAll();
    expect((await send('sync/card', {}, old)).status).toBe(401);
    const renewed = await send('accounts/token', {}, old);
    expect((await send('sync/card', {}, { authorization: `Bearer ${renewed.body.token}` })).status).toBe(200);
    const [header, , signature] = old.authorization.split('.');
    const claims = Buffer.from(JSON.stringify({ user: { personId: NOAH }, exp: 9e9 })).toString('base64url');
    expect((await send('accounts/token', {}, { authorization: `${header}.${claims}.${signature}` })).status).toBe(401);
  });
});

describe('faults', () => {
  it('answers a repeated request with the first answer when only that was lost', async () => {
    backend.faults.add({ call: 'Persons.profileImageCreate', times: 1, fault: { kind: 'drop', when: 'after' } });
    const headers = { ...as(MIA), 'Idempotency-Key': 'once' };
    const create = () => send(`persons/${MIA}/images`, {}, headers);
    await expect(create()).rejects.toThrow();
    const { body } = await create();
    expect(backend.records.all('image').map(({ row }) => row.id)).toEqual([body.id]);
  });

  it('misbehaves as often as it was told through the control address', async () => {
    await fetch(`${backend.url}/control`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
      body: JSON.stringify({ call: 'Sync', times: 1, fault: { kind: 'status', status: 503, retryAfterSeconds: 7 } }),
    });
    expect(await send('sync/cardmaster', {})).toMatchObject({ status: 503, retryAfter: '7' });
    expect((await send('sync/cardmaster', {})).status).toBe(200);
  });

  it('answers with what was true when the work was done, however late', async () => {
    backend.faults.add({ call: 'Sync.fetch', times: 1, fault: { kind: 'delay', ms: 50, when: 'after' } });
    const late = send('fetch/cardmaster', { objectIds: ['master-0'] });
    while (backend.received('Sync.fetch.cardmaster').length === 0) await new Promise(setImmediate);
    backend.records.put({ id: 'master-0', _model: 'cardmaster', name: 'new' }, null);
    expect((await late).body.objects[0]).not.toHaveProperty('name');
  });

  it('breaks files off in the middle, too', async () => {
    const file = `${backend.url}/images/orvik-logo.webp`;
    backend.faults.add({ call: 'File/images', times: 1, fault: { kind: 'drop', when: 'after' } });
    await expect(fetch(file).then((reply) => reply.arrayBuffer())).rejects.toThrow();
    expect((await fetch(file)).status).toBe(200);
  });
});

it('reads compressed bodies and multipart forms', async () => {
  const body = gzipSync(JSON.stringify({ profile: { mobile: '+61491570006' } }));
  const headers = { 'Content-Encoding': 'gzip', 'x-orvik-signature': 'Bearer x' };
  expect((await fetch(`${backend.url}/accounts/otp`, { method: 'POST', body, headers })).status).toBe(200);

  const picture = Buffer.from([0x89, 0x50, 0x0d, 0x0a, 0xff, 0x00]);
  const form = new FormData();
  form.append('image', new Blob([picture], { type: 'image/png' }), 'me.png');
  await send(`persons/${MIA}/images`, { imageId: 'face' }, as(MIA));
  const upload = await fetch(`${backend.url}/images/profile/face`, { method: 'POST', body: form, headers: as(MIA) });
  const { original } = await upload.json();
  expect(Buffer.from(await (await fetch(original.url)).arrayBuffer())).toEqual(picture);
});

it('serves every picture and page that its world’s card programmes name', async () => {
  const home = await startBackend();
  const reply = await fetch(`${home.url}/sync/cardmaster`, {
    method: 'POST',
    body: '{}',
    headers: { 'x-orvik-signature': 'Bearer x' },
  });
  const links = new Set((await reply.text()).match(/http:[^"]+\.(webp|html)/g));
  const replies = await Promise.all([...links].map(async (link) => (await fetch(link)).headers.get('Content-Type')));
  await home.close();
  expect(new Set(replies)).toEqual(new Set(['image/webp', 'text/html; charset=utf-8']));
});
