import { files } from '@/platform/files';
import { canDelete, listFolder, searchFiles } from './walk';

const { documentsPath } = files;
const deep = (levels: number): string => `${documentsPath}/deep${'/x'.repeat(levels)}`;
const search = (query: string) => searchFiles(query, new AbortController().signal);

beforeAll(async () => {
  for (const folder of ['pictures', 'SQLite']) await files.makeFolder(`${documentsPath}/${folder}`);
  await files.write(`${documentsPath}/pictures/b.png`, '12345', 'utf8');
  await files.write(`${documentsPath}/a.txt`, '1', 'utf8');
  await files.write(`${documentsPath}/SQLite/orvik.realm-wal`, '1', 'utf8');
  await files.write(`${documentsPath}/orvik-outbox.json`, '1', 'utf8');
});

it('lists folders before files, each with the room that it takes', async () => {
  const roots = await listFolder('');
  expect(roots.map(({ name }) => name)).toEqual(['Documents', 'Caches']);
  expect(roots[0]).toMatchObject({ size: 8 });
  const entries = await listFolder(documentsPath);
  expect(entries.map(({ name, size }) => [name, size])).toEqual([
    ['pictures', 5],
    ['SQLite', 1],
    ['a.txt', 1],
    ['orvik-outbox.json', 1],
  ]);
  expect(await listFolder(`${documentsPath}/nowhere`)).toEqual([]);
});

it('deletes neither the database nor unsent changes, nor a folder around them', async () => {
  const entries = [...(await listFolder('')), ...(await listFolder(documentsPath))];
  const answers = await Promise.all(entries.map(canDelete));
  expect(entries.filter((_, place) => answers[place]).map(({ name }) => name)).toEqual(['pictures', 'a.txt']);
});

it('finds by name, eleven levels deep, until it is told to stop', async () => {
  await files.makeFolder(deep(10));
  await files.write(`${deep(9)}/Needle`, '1', 'utf8');
  await files.write(`${deep(10)}/needle`, '1', 'utf8');
  expect((await search('needle')).map(({ name }) => name)).toEqual(['Needle']);
  expect(await searchFiles('needle', AbortSignal.abort())).toEqual([]);
});
