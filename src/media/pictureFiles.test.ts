import { openWallet, PERSON_ID } from '@/actions/testing/wallet';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import type { Card } from '@/data/records/cards/card';
import type { Person } from '@/data/records/person/person';
import { files } from '@/platform/files';
import { newPicturePath, picturesFolder } from '@/platform/pictureChooser/pictureFile';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import { clearLeftPictures, forgetPictures } from './pictureFiles';

const DAY_MS = 86_400_000;

async function keepPicture(age: number): Promise<string> {
  const now = jest.spyOn(Date, 'now').mockReturnValue(Date.now() - age);
  const path = await newPicturePath(files);
  now.mockRestore();
  await files.write(path, 'picture', 'utf8');
  return path;
}

afterEach(() => clearPartyServices());

it('clears away what edits have left, but no photo that somebody still needs', async () => {
  const paths: string[] = [];
  for (const days of [2, 2, 9, 0.5, 2]) paths.push(await keepPicture(days * DAY_MS));
  const [ofCard, ofPerson, waiting] = paths;
  const { services, database, addCard } = await openWallet();
  const links = { front: `file://${ofCard}`, thumbnail: `file://${ofCard}`, original: '', raw: `file://${ofCard}` };
  addCard('c1', 'cm1', { useCustomImage: true, image: { id: 'i1', ...links } });
  database.write(() => {
    const person = database.objectForPrimaryKey<Person>('Person', PERSON_ID);
    if (person) Object.assign(person, { image: { id: 'i2', original: `file://${ofPerson}` } });
  });
  const cardRepository = { find: async () => [...database.objects<Card>('Card')] };
  const personService = { getPerson: () => database.objectForPrimaryKey<Person>('Person', PERSON_ID) };
  setPartyServices({ ...services, cardRepository, personService } as unknown as PartyServices);
  DeferredOperationsService.add('cards_uploadimage', { cardId: 'c1', image: { originalUri: `file://${waiting}` } });
  await clearLeftPictures();
  const there = await Promise.all(paths.map((path) => files.exists(path)));
  expect(there).toEqual([true, true, true, true, false]);

  await forgetPictures();
  expect(await files.exists(picturesFolder(files))).toBe(false);
  await forgetPictures();
});
