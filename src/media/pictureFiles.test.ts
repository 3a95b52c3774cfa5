import { openWallet, PERSON_ID } from '@/actions/testing/wallet';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { openStore } from '@/core/storage/stores';
import type { Card } from '@/data/records/cards/card';
import type { Person } from '@/data/records/person/person';
import { files } from '@/platform/files';
import { newPicturePath } from '@/platform/pictureChooser/pictureFile';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import { getUploadQueue } from '@/remote/transfer/uploads';
import { clearLeftPictures, deletePictures, forgetPictures, sendLeftPictures } from './pictureFiles';
import { getUserImageManager } from './storage/userImages';

const DAY_MS = 86_400_000;
/** Where versions before the store kept all pictures, by names that say when they were made. */
const FORMER = `${files.documentsPath}/pictures`;

const write = async (path: string): Promise<string> => {
  await files.write(path, 'picture', 'utf8');
  return path;
};

/** As the editor leaves one. */
async function keepPicture(): Promise<string> {
  const images = await getUserImageManager();
  const { id } = await images.save('cGljdHVyZQ==', 'jpg', { isOfRecord: true });
  return (await images.moveToCache(id)).uri;
}

const whatIsThere = (paths: readonly string[]) => Promise.all(paths.map((path) => files.exists(path)));

async function openPhone(named: { readonly card: string; readonly person: string; readonly waiting: string }) {
  const { services, database, addCard } = await openWallet();
  const links = { front: named.card, thumbnail: named.card, original: '', raw: named.card };
  addCard('c1', 'cm1', { useCustomImage: true, image: { id: 'i1', ...links } });
  database.write(() => {
    const person = database.objectForPrimaryKey<Person>('Person', PERSON_ID);
    if (person) Object.assign(person, { image: { id: 'i2', original: named.person } });
  });
  const cardRepository = { find: async () => [...database.objects<Card>('Card')] };
  const personService = { getPerson: () => database.objectForPrimaryKey<Person>('Person', PERSON_ID) };
  setPartyServices({ ...services, cardRepository, personService } as unknown as PartyServices);
  DeferredOperationsService.add('cards_uploadimage', { cardId: 'c1', image: { originalUri: named.waiting } });
}

async function tidyIn(days: number): Promise<void> {
  const now = jest.spyOn(Date, 'now').mockReturnValue(Date.now() + days * DAY_MS);
  await clearLeftPictures();
  now.mockRestore();
}

afterEach(async () => {
  clearPartyServices();
  DeferredOperationsService.clearAll();
  await forgetPictures();
});

it('clears away what edits have left, but no photo that somebody still needs', async () => {
  const chosen = await write(await newPicturePath(files));
  const film = await write(await newPicturePath(files, 'mp4'));
  const [card = '', person = '', waiting = '', left = ''] = [
    await keepPicture(),
    await keepPicture(),
    await keepPicture(),
    await keepPicture(),
  ];
  await openPhone({ card, person, waiting });
  const all = [card, person, waiting, left, chosen, film];
  await tidyIn(0.5);
  expect(await whatIsThere(all)).toEqual([true, true, true, true, true, true]);
  await tidyIn(2);
  await tidyIn(9);
  expect(await whatIsThere(all)).toEqual([true, true, true, false, false, false]);
});

it('takes over what the version before has left to upload', async () => {
  await files.makeFolder(FORMER);
  const names = ['mabc1-card.jpg', 'mabc1-person.webp', 'mabc1-waiting.jpg', 'mabc1-left.jpg'];
  const [card = '', person = '', waiting = '', left = ''] = await Promise.all(
    names.map((name) => write(`${FORMER}/${name}`)),
  );
  await openPhone({ card: `file://${card}`, person: `file://${person}`, waiting: `file://${waiting}` });
  await tidyIn(0);
  const images = await getUserImageManager();
  expect(await images.getUploadQueueStats()).toMatchObject({ pendingUploads: 4 });
  // They go up by the calls of their card and person, not as pictures of nobody.
  expect(await images.uploadPendingImages()).toBe(0);
  await tidyIn(30);
  expect(await whatIsThere([card, person, waiting, left])).toEqual([true, true, true, false]);
  await deletePictures(`file://${card}`);
  expect([await files.exists(card), (await images.getAllItems()).length]).toEqual([false, 2]);
});

it('sends no photo elsewhere that a card or the person sends, though an earlier version has not noted that', async () => {
  const images = await getUserImageManager();
  const uris: string[] = [];
  for (let count = 0; count < 4; count += 1) {
    const { id } = await images.save('cGljdHVyZQ==', 'jpg');
    uris.push((await images.moveToCache(id)).uri);
  }
  const [card = '', person = '', waiting = ''] = uris;
  await openPhone({ card, person, waiting });
  expect(await sendLeftPictures()).toBe(1);
  getUploadQueue().dispose();
});

it('keeps nothing of somebody who signs out, also when work of theirs goes on', async () => {
  const uri = await keepPicture();
  const images = await getUserImageManager();
  const late = images.newFile('jpg');
  await forgetPictures();
  expect(await files.exists(uri)).toBe(false);
  await files.makeFolder(late.path.slice(0, late.path.lastIndexOf('/')));
  await write(late.path);
  await expect(images.take(late)).rejects.toThrow('left');
  expect([await files.exists(late.path), openStore('user-media-storage-images').getAllKeys()]).toEqual([false, []]);
  expect(await (await getUserImageManager()).getAllItems()).toEqual([]);
});
