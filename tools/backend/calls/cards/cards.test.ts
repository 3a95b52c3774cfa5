import { type Backend, startBackend } from '../../server';
import type { World } from '../../world/world';

const [MIA, NOAH] = ['aaaaaaaaaaaaaaaaaaaaaaaa', 'bbbbbbbbbbbbbbbbbbbbbbbb'];

const master = (id: string, more: object = {}) => ({
  owner: null,
  row: {
    id,
    _model: 'cardmaster',
    features: { managed: true },
    formTemplate: { name: 'contact' },
    flows: { signup: { steps: ['register', 'payment', 'done'] } },
    ...more,
  },
});
const card = (id: string, masterId: string, more: object = {}) => ({
  owner: MIA,
  row: { id, _model: 'card', masterId, personId: MIA, state: 'pending', when: {}, ...more },
});

const WORLD: World = [
  ...[MIA, NOAH].flatMap((personId, index) => [
    { owner: personId, row: { id: personId, _model: 'person' } },
    { owner: personId, row: { id: `account-${index}`, _model: 'account', mobile: `4915200000${index}`, personId } },
  ]),
  master('club', { welcomeOffer: { name: 'A cup on us', images: [{ url: 'cup' }] } }),
  master('pair', { policies: { perUser: 2 } }),
  master('rival', { excludeCardMasterIds: ['club'] }),
  master('paid', { features: { managed: true, pay2Join: true } }),
  card('sent', 'club', { flow: { steps: ['register', 'done'], at: -1 } }),
];

const FORM = { givenName: 'Mia', familyName: 'Hart', mobile: '491520000000', policy: true };

let backend: Backend;
beforeEach(async () => {
  backend = await startBackend({ world: WORLD });
});
afterEach(() => backend.close());

async function send(path: string, body: object | FormData = {}, personId = MIA, method = 'POST') {
  const reply = await fetch(`${backend.url}/${path}`, {
    method,
    body: method === 'GET' ? undefined : body instanceof FormData ? body : JSON.stringify(body),
    headers: { authorization: `Bearer ${backend.signIn(personId)}` },
  });
  return { status: reply.status, body: await reply.json() };
}

const register = (masterId: string, formData: object = FORM, personId = MIA) =>
  send('cards', { masterId, personId, formData, options: {} }, personId);
const cardsOf = (masterId: string) => backend.records.live('card', MIA).filter((row) => row.masterId === masterId);

describe('joining', () => {
  it('begins its answer with the finished card, and a second try makes neither card nor gift anew', async () => {
    const first = await register('club', FORM, NOAH);
    expect(first.body.sync).toMatchObject([
      { _model: 'card', personId: NOAH, state: 'active', when: { registered: expect.any(String) }, flow: { at: 1 } },
      { _model: 'offer', title: 'A cup on us' },
    ]);
    expect((await register('club', FORM, NOAH)).body).toEqual(first.body);
  });

  it('registers the card that was sent, also for one who joins by himself', async () => {
    expect((await register('club')).body.sync[0]).toMatchObject({ id: 'sent', state: 'active', flow: { at: 1 } });
    expect(cardsOf('club')).toHaveLength(1);
  });

  it('gives as many cards as the programme allows', async () => {
    const replies = [await register('pair'), await register('pair'), await register('pair')];
    expect(replies.map(({ body }) => body.error?.code)).toEqual([undefined, undefined, 'card_maximum_limit']);
    expect(await send('cardmasters/pair/requests', { personId: MIA })).toMatchObject({ status: 409 });
  });

  it.each([
    ['rival', FORM, 'card_not_qualify'],
    ['paid', FORM, 'card_not_qualify'],
    ['gone', FORM, 'request_not_found'],
    ['pair', { ...FORM, policy: false, familyName: '', mobile: '+49' }, 'form_invalid'],
  ])('refuses %s with %o: %s', async (masterId, formData, code) => {
    const { body } = await register(masterId, formData);
    expect(body.error.code).toBe(code);
    expect(cardsOf(masterId)).toEqual([]);
  });

  it('names the fields of a refused form', async () => {
    const { body } = await register('pair', { ...FORM, familyName: '', mobile: '+49' });
    expect(body.error.details).toMatchObject([
      { keyword: 'required', params: { missingProperty: 'familyName' } },
      { keyword: 'pattern', instancePath: '/mobile' },
    ]);
  });

  it('registers no card that is still to be paid', async () => {
    backend.records.put(
      { id: 'due', _model: 'card', masterId: 'paid', flow: { steps: ['payment', 'register'], at: 0 } },
      MIA,
    );
    expect(await send('cards/due/register', { profile: FORM })).toMatchObject({ status: 409 });
  });

  it('registers nobody in another name', async () => {
    expect(await send('cards', { masterId: 'club', personId: NOAH, formData: FORM })).toMatchObject({ status: 403 });
    expect(await send('cards/sent/register', { profile: FORM }, NOAH)).toMatchObject({ status: 404 });
  });
});

describe('a card that was sent', () => {
  it('stays registered when an acceptance or a refusal comes late', async () => {
    await send('cards/sent/register', { profile: FORM });
    const { body } = await send('cards/sent/accept', { at: Date.now() });
    expect(body.sync[0]).toMatchObject({ flow: { at: 1 }, when: { registered: expect.any(String) } });
    expect(await send('cards/sent/decline', { at: Date.now() })).toMatchObject({ status: 409 });
    expect(cardsOf('club')).toHaveLength(1);
  });

  it('goes when it is declined, and says so again', async () => {
    const first = await send('cards/sent/decline', { at: 1_700_000_000_000 });
    expect(first.body.sync[0]).toMatchObject({ deletedAt: '2023-11-14T22:13:20.000Z' });
    expect((await send('cards/sent/decline')).body).toEqual(first.body);
  });

  it.each([
    ['share_not_found', undefined],
    ['share_recalled', { when: { cancelled: '2025-01-01T00:00:00Z' } }],
    ['share_inconsistent', { when: {}, recipient: { personId: NOAH } }],
  ])('is refused with its row when the share behind it ended: %s', async (code, sharing) => {
    const sharings = sharing ? [{ id: 'share', ...sharing }] : [];
    backend.records.put({ id: 'source', _model: 'card', sharings }, NOAH);
    backend.records.put({ id: 'sent', _model: 'card', sharer: { sharingId: 'share' } }, MIA);
    const { body } = await send('cards/sent/accept');
    expect(body.error).toMatchObject({ code, details: { sync: [{ id: 'sent' }] } });
  });
});

describe("a person's own photo", () => {
  const transform = { offset: { x: 1, y: 2 }, size: { width: 30, height: 20 }, image: { width: 60, height: 40 } };
  const create = (cardId = 'sent', personId = MIA) =>
    send(`cards/${cardId}/images`, { id: 'photo', ownerId: cardId, transform }, personId);
  const upload = (type = 'image/png') => {
    const form = new FormData();
    form.append('image', new Blob([Buffer.from([1, 2, 3])], { type }), 'a.png');
    return send('images/cards/photo', form);
  };

  it('is cut as the editor says, behind links that lapse and can be had anew', async () => {
    await create();
    const { versionList, rawImageUrl } = (await upload()).body;
    const front = await fetch(versionList[0].url);
    expect(front.headers.get('Content-Type')).toBe('image/svg+xml');
    expect(await front.text()).toContain('viewBox="1 2 30 20"');

    await fetch(`${backend.url}/control`, { method: 'POST', body: '{"expireLinks":true}' });
    expect((await fetch(rawImageUrl)).status).toBe(403);
    const renewed = await send('images/cards/photo', {}, MIA, 'GET');
    expect(Buffer.from(await (await fetch(renewed.body.original.url)).arrayBuffer())).toEqual(Buffer.from([1, 2, 3]));

    await send('cards/sent/images', { id: 'copy', ownerId: 'sent', transform });
    const edited = await send('images/cards/copy', { options: { imageUrl: rawImageUrl, hasRaw: true } });
    expect((await fetch(edited.body.rawImageUrl)).status).toBe(200);
  });

  it('is taken for known cards of its owner only, and only as a picture', async () => {
    expect((await create('unknown')).status).toBe(404);
    expect((await create('sent', NOAH)).status).toBe(404);
    await create();
    expect((await upload('text/html')).body.error.code).toBe('image_invalid_file');
    const elsewhere = { options: { imageUrl: 'http://127.0.0.1:1/photos/photo/raw' } };
    expect((await send('images/cards/photo', elsewhere)).status).toBe(422);
    expect((await send('images/cards/photo', {}, NOAH, 'GET')).status).toBe(404);
  });
});
