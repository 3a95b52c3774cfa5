import { addressOf } from '@/platform/address';
import { files } from '@/platform/files';
import { standIns } from '@/platform/standIns';
import { type Backend, startBackend } from '../../../tools/backend/server';
import { downloadFile, fileExists, removeDirectory, shareFile, writeFile } from './fileOperations';

const downloads = `${files.temporaryPath}/Downloads`;
const target = `${files.cachesPath}/page/index.html`;

let backend: Backend;
beforeEach(async () => {
  backend = await startBackend({ world: [] });
  backend.records.put({ id: 'page', _model: 'image', type: 'text/html', content: btoa('fresh') }, null);
});
afterEach(async () => {
  await backend.close();
  await removeDirectory(downloads);
  await removeDirectory(`${files.cachesPath}/page`);
  fileExists.clear();
  standIns.reset();
  jest.restoreAllMocks();
});

it('loads a file into a folder that it makes, under the name in the address', async () => {
  const url = `${backend.url}/uploads/page?v=2`;
  const path = `${downloads}/page?v=2`;
  const progress = { bytesWritten: 5, contentLength: 5 };
  expect(await downloadFile({ url: addressOf(url) })).toEqual({ success: true, path, progress });
  expect(await files.read(path, 'utf8')).toBe('fresh');
});

it.each([
  [
    'an error page',
    () => `${backend.url}/uploads/absent`,
    { success: false, path: target, progress: expect.anything() },
  ],
  ['a dead server', () => 'http://127.0.0.1:9/page', { success: false, error: expect.any(String) }],
])('keeps the older file when the address gives %s', async (_why, url, result) => {
  await writeFile({ path: target, contents: 'older' });
  expect(await downloadFile({ url: addressOf(url()), path: target })).toEqual(result);
  expect(await files.read(target, 'utf8')).toBe('older');
  expect(await files.list(`${files.cachesPath}/page`)).toEqual(['index.html']);
});

it('writes text and bytes', async () => {
  expect(await writeFile({ fileName: 'a.txt', contents: 'Grüße' })).toEqual({
    path: `${downloads}/a.txt`,
    success: true,
  });
  await writeFile({ fileName: 'b', contents: 'AP8=', encoding: 'base64' });
  expect(await files.read(`${downloads}/a.txt`, 'utf8')).toBe('Grüße');
  expect(await files.size(`${downloads}/b`)).toBe(2);
});

it.each(['../secret', '..', 'a/b', 'a\\b', '', '..%2fsecret', '%2e.'])(
  'writes nothing under the name %p',
  async (fileName) => {
    expect(await writeFile({ fileName, contents: 'x' })).toMatchObject({ path: '', success: false });
    await expect(shareFile({ fileName, contents: 'x' })).rejects.toThrow('Invalid file name');
    expect(
      await downloadFile({ url: addressOf(`${backend.url}/uploads/${fileName === '' ? '' : '..'}`) }),
    ).toMatchObject({
      success: false,
    });
  },
);

it('shares contents as a file that is gone afterwards', async () => {
  const path = `${downloads}/log.txt`;
  expect(await shareFile({ fileName: 'log.txt', contents: 'x', url: 'https://a.example' })).toEqual({
    success: true,
    method: 'unknown',
  });
  expect(standIns.sharedItems).toEqual([{ url: `file://${path}` }]);
  expect(await files.exists(path)).toBe(false);
  standIns.dismissShares();
  expect(await shareFile({ fileName: 'log.txt', contents: 'x' })).toEqual({ success: false, dismissed: true });
  expect(await files.exists(path)).toBe(false);
  await expect(shareFile({ fileName: 'log.txt' })).rejects.toThrow('Either contents or url must be provided');
});

describe('whether a file exists', () => {
  it('is remembered until someone says otherwise', async () => {
    expect(await fileExists(target)).toBe(false);
    await writeFile({ path: target, contents: '' });
    expect(await fileExists(target)).toBe(false);
    expect(await fileExists(target, { skipCache: true })).toBe(true);
    fileExists.invalidatePattern('ind.x');
    expect(await fileExists(target)).toBe(false);
    fileExists.invalidatePattern('e/index.');
    expect(await fileExists(target)).toBe(true);
  });

  it('is asked once for all, again after a failure, and not remembered when the file came meanwhile', async () => {
    const exists = jest.spyOn(files, 'exists').mockRejectedValueOnce(new Error('busy'));
    expect(await Promise.all([fileExists(target), fileExists(target)])).toEqual([false, false]);
    expect(exists).toHaveBeenCalledTimes(1);
    const asked = fileExists(target);
    fileExists.invalidate(target);
    await writeFile({ path: target, contents: '' });
    await asked;
    expect(await fileExists(target)).toBe(true);
  });
});
