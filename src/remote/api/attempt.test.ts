import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { setLogOutput } from '@/core/log/logger';
import { addressOf } from '@/platform/address';
import { startTestRemote } from '@/remote/testing/testRemote';
import { ApiFailure } from '../../../tools/backend/http/failure';
import { exchange, parseNDJSON } from './attempt';
import { RateLimiter } from './rateLimiter';

it.each<[why: string, text: string, value: unknown]>([
  ['nothing', ' \n', null],
  ['one value', '{"a":1}\n', { a: 1 }],
  ['rows and a trailer', '1\n2\n\n{"syncUntil":42,"partial":true}', { objects: [1, 2], syncUntil: 42, partial: true }],
  ['a trailer that only counts', '1\n{"objects":1}', { objects: [1], syncUntil: 0, partial: false }],
  ['a trailer alone', '{"objects":0,"syncUntil":42}', { objects: [], syncUntil: 42, partial: false }],
  ['rows alone', '{"a":1}\n{"b":2}', { objects: [{ a: 1 }, { b: 2 }], syncUntil: 0, partial: false }],
  ['plain text', 'hello\nworld', 'hello\nworld'],
  ['a reply that was cut off', '{"a":1}\n{"b":', '{"a":1}\n{"b":'],
])('reads %s', (_why, text, value) => {
  expect(parseNDJSON(text)).toEqual(value);
});

it.each([
  { what: 'half a stream of rows is a dead connection', status: 200, answer: { kind: 'unreachable' } },
  {
    what: 'a refusal in its place is a refusal',
    status: 403,
    answer: { response: { status: 403, data: { id: 'a' } } },
  },
  {
    what: 'half an answer is one, too',
    status: 200,
    type: 'application/json',
    text: '{"id":"a"',
    answer: { kind: 'unreachable' },
  },
  { what: 'others end their streams as they like', status: 200, isOwn: false, answer: { data: { id: 'a' } } },
])(
  'knows that $what',
  async ({ status, isOwn = true, type = 'application/x-ndjson', text = '{"id":"a"}\n', answer }) => {
    const server = createServer((_, response) => {
      response.writeHead(status, { 'Content-Type': type }).end(text);
    });
    await new Promise<void>((resolve) => server.listen(0, resolve));
    try {
      const url = `http://localhost:${(server.address() as AddressInfo).port}`;
      const reply = exchange({ method: 'GET', uri: url }, addressOf(url), { isOwn }).catch(
        (failure: unknown) => failure,
      );
      expect(await reply).toMatchObject(answer);
    } finally {
      server.close();
    }
  },
);

it('lets a burst start within a second, and no more', async () => {
  jest.useFakeTimers();
  try {
    const limiter = new RateLimiter({ requestsPerSecond: 2 });
    const started: number[] = [];
    const begin = performance.now();
    for (let request = 0; request < 5; request += 1) {
      void limiter.waitIfNeeded().then(() => started.push(performance.now() - begin));
    }
    await jest.advanceTimersByTimeAsync(2500);
    expect(started).toEqual([0, 0, 1000, 1000, 2000]);
  } finally {
    jest.useRealTimers();
  }
});

it('writes no secret of a failed call into the log', async () => {
  const hidden = 'hidden-value';
  const details = { password: hidden, a: { b: { c: { d: hidden } } } };
  const refuse = () => {
    throw new ApiFailure(400, 'request_invalid', 'Refused', details);
  };
  const lines: string[] = [];
  setLogOutput((_level, _service, message, context) => lines.push(message + JSON.stringify(context)));
  try {
    const { service } = await startTestRemote({ handlers: { 'Actions.get': refuse } });
    const request = { method: 'GET', uri: `actions/a1?token=${hidden}&page=2` };
    await service
      .callRaw(request, { headers: { 'x-access-token': hidden, 'X-Shop-Key': hidden } })
      .catch(() => undefined);
  } finally {
    setLogOutput(null);
  }
  const text = lines.join('\n');
  expect(text).toContain('page=2');
  expect(text).toContain('Refused');
  expect(text).not.toContain(hidden);
  expect(text).not.toContain('Bearer');
});
