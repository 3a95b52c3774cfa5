import { until } from '@/core/testing/until';
import { files } from '@/platform/files';
import { MIA, startTestCards, type TestCards } from '../testing/cardServices';
import { givenCard } from '../testing/records';

const path = `${files.temporaryPath}/photo.jpg`;
const cropData = { offset: { x: 0, y: 0 }, size: { width: 1011.6, height: 638 }, image: { width: 2000, height: 1500 } };
const photo = { id: 'photo', originalUri: `file://${path}`, cropData };
const local = { useCustomImage: true, image: { id: 'photo', front: 'file:///cut.jpg', raw: photo.originalUri } };

let app: TestCards;
beforeEach(async () => {
  app = await startTestCards();
  await files.write(path, 'picture', 'utf8');
  await app.cardRepository.update('sent', local);
});

const upload = (changes = {}) => app.cards.uploadAndUpdateCardImage('sent', { ...photo, ...changes });
const pictureOf = async (id = 'sent') => (await app.cardRepository.findById(id))?.image;

it('puts the picture of the server in the place of the file', async () => {
  await upload();
  expect(await pictureOf()).toMatchObject({
    id: 'photo',
    front: expect.stringMatching(/^http.*front/),
    raw: expect.stringMatching(/^http.*original/),
    width: 1012,
    _transform: JSON.stringify(cropData),
  });
  expect(await files.exists(path)).toBe(false);
  expect(app.backend.records.find('card', 'sent')?.row).toMatchObject({ useCustomImage: true });
});

it('is nobody else’s picture as long as it is a file', async () => {
  await app.cardRepository.update('sent', { displayName: 'Mia' });
  await app.cards.syncNow('Card');
  const row = app.backend.records.find('card', 'sent')?.row;
  expect(row).toMatchObject({ displayName: 'Mia' });
  expect(row).not.toHaveProperty('image');
  expect((await app.cardRepository.findById('sent'))?._delta).toEqual(['useCustomImage', 'image']);
  app.backend.records.put({ id: 'sent', _model: 'card', number: '1', useCustomImage: false }, MIA);
  await app.cards.syncNow('Card');
  expect(await app.cardRepository.findById('sent')).toMatchObject({ number: '1', useCustomImage: true });
});

it('makes a card known first that the server has not seen', async () => {
  givenCard(app.database, { id: 'new', personId: MIA, masterId: 'club', ...local });
  await app.cards.uploadAndUpdateCardImage('new', photo);
  expect(await pictureOf('new')).toMatchObject({ front: expect.stringMatching(/^http/) });
});

it.each([
  ['turned pictures off', { useCustomImage: false }],
  ['chose another one', { image: { id: 'newer', front: 'file:///b', raw: 'file:///b' } }],
])('changes nothing when the person %s meanwhile', async (_what, changes) => {
  const uploading = upload();
  await until(() => app.backend.received('Cards.customImageCreate').length);
  await app.cardRepository.update('sent', changes);
  const before = (await pictureOf())?.front;
  await uploading;
  expect((await pictureOf())?.front).toBe(before);
  expect(await files.exists(path)).toBe(false);
});

it('leaves the photo for the next upload when the person has cut it out anew meanwhile', async () => {
  const uploading = upload();
  await until(() => app.backend.received('Cards.customImageCreate').length);
  const transform = { ...cropData, size: { width: 500, height: 312 } };
  await app.cardRepository.update('sent', { image: { ...local.image, transform } });
  await uploading;
  expect((await pictureOf())?.front).toBe('file:///cut.jpg');
  expect(await files.exists(path)).toBe(true);
});

describe('keeps card and file for another try', () => {
  afterEach(async () => {
    expect((await pictureOf())?.front).toBe('file:///cut.jpg');
    expect(await files.exists(path)).toBe(true);
  });

  it('while the server does not know the card', async () => {
    app.backend.faults.add({ call: 'Cards.customImageCreate', fault: { kind: 'status', status: 404 } });
    await expect(upload()).rejects.toMatchObject({ details: { reason: 'sync_pending_retry_later' } });
  });

  it('after an answer without a picture', async () => {
    jest.spyOn(app.service, 'call').mockResolvedValue({ id: 'photo', versionList: [] });
    await expect(upload()).rejects.toMatchObject({ details: { reason: 'missing_front_in_response' } });
  });
});

it('gives up a photo whose file is gone', async () => {
  await files.delete(path);
  await expect(upload()).rejects.toMatchObject({ retryable: false, details: { reason: 'image_file_not_found' } });
  expect(app.backend.received('Cards.customImageCreate')).toEqual([]);
});
