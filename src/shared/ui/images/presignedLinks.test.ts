import { setErrorRecorder } from '@/core/log/logger';
import { startTestRemote } from '@/remote/testing/testRemote';
import { refreshPresignedUrl } from './presignedLinks';

const signed = (name: string) => `https://s.example/${name}?X-Amz-Signature=1`;
const plain = 'https://s.example/plain';

let reply: unknown;
beforeEach(() => startTestRemote({ handlers: { 'Images.customCardDownload': () => reply } }));

it.each([
  {
    why: 'one link serves for everything',
    answer: { front: signed('f') },
    links: { url: signed('f'), rawImageUrl: signed('f'), front: signed('f'), thumbnail: undefined },
    versions: [signed('f'), signed('f')],
  },
  {
    why: 'signed versions win over plain links',
    answer: {
      original: { url: plain },
      rawImageUrl: plain,
      versionList: [
        { type: 'preview', url: signed('p') },
        { type: 'original', url: signed('o') },
        { type: 'raw', url: signed('r') },
        { type: 'standard', url: signed('s') },
        { type: 'raw' },
      ],
    },
    links: { url: signed('o'), rawImageUrl: signed('r'), front: signed('s'), thumbnail: signed('p') },
    versions: [signed('p'), signed('o'), signed('r'), signed('s')],
  },
  {
    why: 'plain versions do not',
    answer: { original: signed('o'), rawImageUrl: signed('r'), versionList: [{ type: 'raw', url: plain }] },
    links: { url: signed('o'), rawImageUrl: signed('r'), front: undefined, thumbnail: undefined },
    versions: [plain],
  },
])('reads fresh links: $why', async ({ why, answer, links, versions }) => {
  reply = answer;
  const { versionList, ...found } = await refreshPresignedUrl(why);
  expect([found, versionList.map(({ url }) => url)]).toEqual([links, versions]);
});

it('fails without any link, asks again next time, and records no link', async () => {
  const record = jest.fn(async () => undefined);
  setErrorRecorder(record);
  reply = { versionList: [{ type: 'front', url: signed('secret') }] };
  await expect(refreshPresignedUrl('i1')).rejects.toThrow('image i1: No URL found in response');
  expect(JSON.stringify(record.mock.calls)).toContain('versionList');
  expect(JSON.stringify(record.mock.calls)).not.toContain('secret');
  setErrorRecorder(null);

  reply = { url: signed('a') };
  expect(await refreshPresignedUrl('i1')).toMatchObject({ url: signed('a') });
});
