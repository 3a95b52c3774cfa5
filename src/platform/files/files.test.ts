import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { addressOf } from '@/platform/address';
import { files } from '@/platform/files';

const root = `${files.documentsPath}/test`;

beforeEach(async () => {
  await files.delete(root);
  await files.makeFolder(`${root}/pages/one`);
  await files.write(`${root}/pages/one/index.html`, 'Grüße', 'utf8');
});

it('moves a folder with its content, over a file that is in the way', async () => {
  await files.write(`${root}/index.html`, 'old', 'utf8');
  await files.move(`${root}/pages/one/index.html`, `${root}/index.html`);
  await files.move(`${root}/pages`, `${root}/moved`);
  expect(await files.read(`file://${root}/index.html`, 'utf8')).toBe('Grüße');
  expect((await files.list(root)).sort()).toEqual(['index.html', 'moved']);
  expect(await files.exists(`${root}/moved/one`)).toBe(true);
  expect(await files.exists(`${root}/pages/one`)).toBe(false);
});

it('moves a file onto itself without losing it', async () => {
  await files.move(`${root}/pages`, `${root}/pages`);
  expect(await files.exists(`${root}/pages/one/index.html`)).toBe(true);
});

it('deletes a folder with its content and leaves its neighbour of a similar name', async () => {
  await files.makeFolder(`${root}/pages-new`);
  await files.delete(`${root}/pages`);
  await files.delete(`${root}/never-there`);
  expect(await files.list(root)).toEqual(['pages-new']);
});

it('keeps bytes through base64 and counts them', async () => {
  const path = `${root}/bytes`;
  await files.write(path, 'AP8QDQo=', 'base64');
  expect(await files.read(path, 'base64')).toBe('AP8QDQo=');
  expect(await files.size(path)).toBe(5);
});

it.each([
  ['reads an absent file', () => files.read(`${root}/absent`, 'utf8')],
  ['writes into an absent folder', () => files.write(`${root}/absent/file`, '', 'utf8')],
  ['moves an absent file', () => files.move(`${root}/absent`, `${root}/other`)],
])('fails when it %s', async (_what, work) => {
  await expect(work()).rejects.toThrow('No such');
});

it('stores what a download answers and tells its status', async () => {
  const server = createServer((_request, response) => response.writeHead(404).end('gone'));
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const { port } = server.address() as AddressInfo;
  const path = `${root}/download`;
  try {
    const outcome = await files.download({ url: addressOf(`http://127.0.0.1:${port}`), path });
    expect(outcome).toEqual({ statusCode: 404, bytesWritten: 4 });
    expect(await files.read(path, 'utf8')).toBe('gone');
  } finally {
    server.closeAllConnections();
    server.close();
  }
});
