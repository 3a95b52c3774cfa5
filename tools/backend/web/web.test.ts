import { request } from 'node:http';
import type { Duplex } from 'node:stream';
import { encodeJWT } from '@/remote/api/request/signing';
import { signOnKey } from '../cardTokens';
import { type Backend, startBackend } from '../server';
import { cardId, personId } from '../world/people';

let backend: Backend;
beforeEach(async () => {
  backend = await startBackend();
});
afterEach(() => backend.close());

const get = async (path: string, cookie = '') => {
  const reply = await fetch(`${backend.url}/${path}`, { headers: { 'x-played-cookie': cookie } });
  return {
    status: reply.status,
    url: reply.url,
    cookie: reply.headers.get('x-played-set-cookie') ?? '',
    text: await reply.text(),
  };
};
const order = (body: object) => fetch(`${backend.url}/control`, { method: 'POST', body: JSON.stringify(body) });

it('serves the latest version of an applet, and no longer the one before', async () => {
  const linkOf = () =>
    /http[^"]+morrowbean-counter[^"]+html/.exec(JSON.stringify(backend.records.all('cardmaster')))?.[0];
  const first = new URL(linkOf() ?? '').pathname.slice(1);
  expect((await get(first)).text).toContain('data-version="1"');
  await order({ publish: 'morrowbean-counter' });
  expect((await get(first)).status).toBe(404);
  expect((await get(new URL(linkOf() ?? '').pathname.slice(1))).text).toContain('data-version="2"');
});

describe("a brand's site", () => {
  /** Whoever signs can write any name. */
  const signOn = async (secret: string) =>
    fetch(`${backend.url}/sites/aerolune/session`, {
      method: 'POST',
      headers: { Authorization: `Bearer ${encodeJWT({ personId: personId('priya') }, secret, 3600)}` },
    });

  it('knows whose card has signed a token, on every page until the session ends', async () => {
    expect((await get('sites/aerolune/trips')).text).toContain('Who is there?');
    const cookie = (await signOn(signOnKey(cardId('mira', 'aerolune')))).headers
      .get('x-played-set-cookie')
      ?.split(';')[0];
    expect((await get('sites/aerolune/trips', cookie)).text).toContain('Mira');
    await order({ expireSessions: true });
    expect((await get('sites/aerolune/trips', cookie)).text).toContain('Who is there?');
    expect((await signOn('made up')).status).toBe(401);
  });

  it('lets in who fills the form with what belongs together', async () => {
    const logIn = async (email: string) => {
      const body = new URLSearchParams({ email, phone: '+65 8123 4567' });
      const reply = await fetch(`${backend.url}/sites/pagewright/login`, { method: 'POST', body });
      return { url: reply.url, cookie: reply.headers.get('x-played-set-cookie') };
    };
    expect(await logIn('mira@mail.example')).toMatchObject({
      url: expect.stringContaining('/sites/pagewright/shelf?'),
      cookie: expect.stringContaining('member='),
    });
    expect(await logIn('kenji@mail.example')).toMatchObject({ url: expect.stringMatching(/login$/), cookie: null });
  });
});

describe('a socket', () => {
  /** Opens one by hand; answers what the other end says, text by text. */
  async function connect(path: string) {
    const heard: string[] = [];
    let onNews = (): void => undefined;
    const stream = await new Promise<Duplex>((resolve, reject) => {
      const headers = { Connection: 'Upgrade', Upgrade: 'websocket', 'Sec-WebSocket-Key': 'eA==' };
      request(`${backend.url}${path}`, { headers })
        .on('upgrade', (_reply, socket, head) => {
          socket.unshift(head);
          resolve(socket);
        })
        .on('response', ({ statusCode }) => reject(new Error(String(statusCode))))
        .on('error', reject)
        .end();
    });
    stream.on('data', (bytes: Buffer) => {
      heard.push(bytes.toString('latin1'));
      onNews();
    });
    stream.on('close', () => {
      heard.push('closed');
      onNews();
    });
    return {
      say: (text: string) =>
        stream.write(Buffer.concat([Buffer.from([0x81, 0x80 | text.length, 0, 0, 0, 0]), Buffer.from(text)])),
      hears: (text: string) =>
        new Promise<void>((resolve) => {
          onNews = () => {
            if (heard.join('').includes(text)) resolve();
          };
          onNews();
        }),
    };
  }

  it('echoes, says what it is told to, and ends as ordered', async () => {
    const socket = await connect('/membership/anything');
    socket.say('hello');
    await socket.hears('hello');
    await order({ socket: '/membership', say: { news: 'today' } });
    await socket.hears('{"news":"today"}');
    await order({ socket: '/membership', close: 'Unauthorized' });
    await socket.hears('Unauthorized');
    await socket.hears('closed');
  });

  it('is refused like a call', async () => {
    backend.faults.add({ call: 'Socket/sales', times: 1, fault: { kind: 'status', status: 401 } });
    await expect(connect('/sales/umaroku')).rejects.toThrow('401');
    await (await connect('/sales/umaroku')).hears('serving');
  });
});
