import { toPlainObject } from '@/data/records/base/stringified';
import type { Card } from '@/data/records/cards/card';
import { CUSTOM_CARD } from '@/data/records/cards/cardMaster';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import type { EditedCardImage } from '../face/images';
import { hydrateCustomImageFromCard } from '../images/storedPhoto';
import type { TestCards } from '../testing/cardServices';
import { startTestParty } from '../testing/party';
import { givenCard, givenMaster } from '../testing/records';
import type { CardEdits } from './BaseCardStrategy';
import { createCardEditStrategy } from './createCardEditStrategy';

const size = { width: 800, height: 500 };
const PHOTO: EditedCardImage = {
  id: 'new',
  uri: 'file:///new.jpg',
  originalUri: 'file:///new.jpg',
  cropData: { offset: { x: 0, y: 0 }, size, image: size, rotate: 0 },
};
/** Stored by a version that did not note what was cut out. */
const OWN_PHOTO = { id: 'old', front: 'https://x/front', thumbnail: 'https://x/small', raw: 'https://x/raw' };

afterEach(() => jest.restoreAllMocks());

let app: TestCards;
beforeEach(async () => {
  app = await startTestParty();
  givenMaster(app.database, { id: 'library', images: [{ front: 'https://x/0' }, { front: 'https://x/1' }] });
});

const cardOf = async (id: string): Promise<Card> => {
  const card = await app.cardRepository.findById(id);
  if (!card) throw new Error('No card');
  return card;
};
const strategyOf = async (id: string) => {
  const card = await cardOf(id);
  const master = await app.cardMasterService.findById(card.masterId);
  if (!master) throw new Error('No card master');
  return createCardEditStrategy({ card, master, person: null, language: 'en' });
};
async function save(id: string, { values = {}, ...face }: Partial<CardEdits>) {
  const strategy = await strategyOf(id);
  return strategy.onSave({ values: { ...strategy.getInitialFormData(), ...values }, ...face });
}

describe('a card with a photo', () => {
  beforeEach(() => {
    const own = { useCustomImage: true, image: OWN_PHOTO, displayName: 'Mia', number: '12' };
    givenCard(app.database, { id: 'own', masterId: 'library', ...own });
  });

  it('keeps the photo when something else is changed, and writes nothing else', async () => {
    expect(hydrateCustomImageFromCard(await cardOf('own'))).toMatchObject({ result: { uri: OWN_PHOTO.front } });
    const update = jest.spyOn(app.cards, 'updateCard');
    await save('own', { values: { displayName: 'Mia Lang' } });
    const changes = { displayName: 'Mia Lang', formData: { displayName: 'Mia Lang' } };
    expect(update.mock.calls).toEqual([['own', changes]]);
    expect(toPlainObject(await cardOf('own'))).toMatchObject({ useCustomImage: true, image: OWN_PHOTO, number: '12' });
  });

  it('loses it when another face is chosen', async () => {
    await save('own', { photo: null, imageIndex: 1 });
    const card = await cardOf('own');
    expect(card).toMatchObject({ image: null, useCustomImage: false, imageIndex: 1 });
    expect(card.cardImage?.front).toBe('https://x/1');
  });

  it('shows a new one at once from its file', async () => {
    await save('own', { photo: PHOTO });
    expect((await cardOf('own')).image).toMatchObject({ front: PHOTO.uri, width: 800 });
  });
});

it('forgets what was emptied, and keeps what the form does not show', async () => {
  const formData = { note: 'Ask Ben', colour: 'red' };
  givenCard(app.database, {
    id: 'own',
    masterId: 'library',
    number: '12',
    startTime: new Date('2025-01-01'),
    formData,
  });
  await save('own', { values: { note: null, startTime: null, cardNumber: { number: '13', barcode: '13' } } });
  const card = await cardOf('own');
  expect(card.formData).toMatchObject({ note: null, colour: 'red' });
  expect(card).toMatchObject({ number: '13', barcode: '13', barcodeType: 'CODE128', startTime: null });
});

it.each([
  ['Mira Tan', 'Mira Lang'],
  ['Tan Mira', 'Lang Mira'],
  ['Grandma', 'Grandma'],
])('lets the name on a card, "%s", follow the names that its brand asks for', async (displayName, expected) => {
  givenMaster(app.database, { id: 'club', features: { managed: true }, formTemplate: { name: 'contact' } });
  const formData = { givenName: 'Mira', familyName: 'Tan' };
  givenCard(app.database, { id: 'member', masterId: 'club', displayName, formData, when: { registered: new Date() } });
  await save('member', { values: { familyName: 'Lang' } });
  expect((await cardOf('member')).displayName).toBe(expected);
});

it.each([
  [CUSTOM_CARD, 'City Library', 'Town Library'],
  [CUSTOM_CARD, 'Mia', 'Mia'],
  ['library', 'City Library', 'City Library'],
])(
  'leaves the holder of a card of "%s" that gets another name, "%s", as "%s"',
  async (masterId, displayName, expected) => {
    givenMaster(app.database, { id: CUSTOM_CARD });
    givenCard(app.database, { id: 'own', masterId, displayName, formData: { cardName: 'City Library' } });
    await save('own', { values: { cardName: 'Town Library' } });
    expect((await cardOf('own')).displayName).toBe(expected);
  },
);

it.each([
  ['has moved on', { at: 1 }, 1],
  ['left where it was', { at: 0 }, 1],
])('takes one step with the registration of a card that the server %s', async (_how, { at }, expected) => {
  const steps = ['register', 'payment', 'done'];
  givenMaster(app.database, { id: 'club', features: { managed: true } });
  givenCard(app.database, { id: 'issued', masterId: 'club', flow: { steps, at: 0 } });
  jest.spyOn(NetworkMonitor, 'isNetworkAvailable').mockReturnValue(true);
  jest.spyOn(app.cards, 'registerIssuedCard').mockImplementation(async () => {
    await app.cardRepository.update('issued', { flow: { steps, at }, when: { registered: new Date() } });
    return app.cards.updateCard('issued', {});
  });
  const synchronised = new Promise<void>((resolve) => {
    jest.spyOn(app.cards, 'syncNow').mockImplementation(async () => resolve());
  });
  expect(await save('issued', {})).toMatchObject({ isRegistered: true });
  await synchronised;
  expect((await cardOf('issued')).flow).toEqual({ steps, at: expected });
});

it('counts a card as registered when only its new picture could not be stored', async () => {
  const images = [{ front: 'https://x/0' }, { front: 'https://x/1' }];
  givenMaster(app.database, { id: 'club', features: { managed: true }, images });
  givenCard(app.database, { id: 'issued', masterId: 'club', flow: { steps: ['register', 'done'], at: 0 } });
  jest.spyOn(NetworkMonitor, 'isNetworkAvailable').mockReturnValue(true);
  jest.spyOn(app.cards, 'registerIssuedCard').mockImplementation(() => cardOf('issued') as never);
  jest.spyOn(app.cards, 'updateCard').mockRejectedValue(new Error('The phone is full'));
  expect(await save('issued', { imageIndex: 1 })).toMatchObject({ isRegistered: true });
});
