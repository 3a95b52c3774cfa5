import { globalI18nManager } from '@/core/i18n/manager';
import { until } from '@/core/testing/until';
import type { PlainObject } from '@/core/util/objects';
import { toPlainObject } from '@/data/records/base/stringified';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { setCodeScanner } from '@/forms/codeScanner';
import { standIns } from '@/platform/standIns';
import type { TestCards } from '../testing/cardServices';
import { startTestParty } from '../testing/party';
import { givenCard, givenMaster } from '../testing/records';
import { addTypedCard } from './addTypedCard';

beforeAll(() => globalI18nManager.init());

let app: TestCards;
let master: CardMaster;
beforeEach(async () => {
  app = await startTestParty();
  master = givenMaster(app.database, { id: 'gym', name: 'Gym', images: [{ front: 'https://x/0' }] });
});
afterEach(() => standIns.reset());

const fillIn = jest.fn();
const add = (values: PlainObject, face = {}) => addTypedCard({ master, personId: 'p1', values, face }, fillIn);
async function answer(button: string): Promise<void> {
  await until(() => standIns.shownAlerts.length > 0);
  standIns.pressAlertButton(button);
}
const cards = () => app.cardRepository.findByMasterId('gym');
const SCANNED = { number: '12', barcode: 'A12', barcodeType: 'NONE', scan: true };

it('stores a card once, also when what follows fails', async () => {
  const create = app.cards.createCard.bind(app.cards);
  jest
    .spyOn(app.cards, 'createCard')
    .mockImplementation((data, options) => create({ ...data, flow: { steps: ['done'], at: 0 } }, options));
  jest.spyOn(app.cardRepository, 'update').mockRejectedValue(new Error('full'));
  const stored = await add({ cardNumber: SCANNED, displayName: 'Mia' });
  jest.restoreAllMocks();
  const [card, ...others] = await cards();
  expect([stored?.card.id, stored?.isMerged]).toEqual([card?.id, false]);
  expect(others).toEqual([]);
  expect(card).toMatchObject({
    number: '12',
    barcode: 'A12',
    barcodeType: 'CODE128',
    displayName: 'Mia',
    state: 'active',
  });
});

it('leaves a card without a name whose name was emptied', async () => {
  await add({ cardNumber: SCANNED, displayName: '' });
  expect(await cards()).toMatchObject([{ displayName: '' }]);
});

describe('a card that is there already', () => {
  const held = { number: '1 2', barcode: 'a12', barcodeType: 'QRCODE', displayName: 'Mia', imageIndex: 3 };
  const photo = { useCustomImage: true, image: { id: 'own', front: 'https://x/own' } };
  beforeEach(() => {
    const formData = { note: 'Ask Ben', email: 'mia@x.test' };
    givenCard(app.database, {
      id: 'held',
      masterId: 'gym',
      endTime: new Date('2030-01-01'),
      formData,
      ...held,
      ...photo,
    });
  });

  it('takes what was typed, and keeps what was left empty', async () => {
    const adding = add({
      cardNumber: { number: '12' },
      displayName: '',
      startTime: null,
      note: '',
      email: 'new@x.test',
    });
    await answer('Save anyway');
    await answer('Update that card');
    const stored = await adding;
    expect([stored?.card.id, stored?.isMerged]).toEqual(['held', true]);
    const [card, ...others] = await cards();
    expect(others).toEqual([]);
    expect(toPlainObject(card)).toMatchObject({ ...held, ...photo, number: '12', endTime: new Date('2030-01-01') });
    expect(card?.formData).toMatchObject({ note: 'Ask Ben', email: 'new@x.test' });
  });

  it.each([
    ['Cancel', 1],
    ['Add anyway', 2],
  ])('is one of %s', async (button, count) => {
    const adding = add({ cardNumber: SCANNED });
    await answer(button);
    await adding;
    expect(await cards()).toHaveLength(count);
  });
});

it('fills in the code from the card, to be looked at before it is stored', async () => {
  setCodeScanner({ mayOpen: async () => true, scan: async () => ({ type: 'EAN13', value: '4006381333931' }) });
  const adding = add({ cardNumber: { number: '12' } });
  await answer('Scan');
  expect(await adding).toBeNull();
  const barcode = '4006381333931';
  expect(fillIn).toHaveBeenCalledWith({ number: barcode, barcode, barcodeType: 'EAN13', scan: true });
  expect(await cards()).toEqual([]);
});

it('stores no empty card by accident', async () => {
  const adding = add({});
  await answer('Cancel');
  expect(await adding).toBeNull();
  expect(await cards()).toEqual([]);
});
