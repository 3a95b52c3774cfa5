import { globalI18nManager } from '@/core/i18n/manager';
import type { Row } from '@/data/records/base/rows';
import { CUSTOM_CARD } from '@/data/records/cards/cardMaster';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { givenCard, givenMaster } from '../testing/records';
import { getBalanceText } from './balance';
import { getCardMasterPreviewData, getCardRenderData } from './renderData';

let database: Database;

beforeAll(() => globalI18nManager.init());
beforeEach(async () => {
  database = await openTestDatabase();
});

const faceOf = (card: Row, master: Row = {}, includeBack = true) =>
  getCardRenderData(givenCard(database, card), givenMaster(database, master), { fitMode: 'contain' }, includeBack);

const brand = { long: 'Harbour Roasters', short: 'HR' };

describe('names', () => {
  it('take the translations of brand and program, and the name that the person gave the card', () => {
    const globalize = { default: 'ja', t: { en: { name: 'Coffee Club', brand: { long: 'Harbour' } } } };
    expect(faceOf({}, { brand, globalize })).toMatchObject({
      brandName: 'Harbour',
      cardName: 'Coffee Club',
      front: { fullCardName: 'Harbour Coffee Club', showCardName: false },
    });
    expect(faceOf({ formData: { cardName: 'Office' } }).front.fullCardName).toBe('Harbour Office');
  });

  it('say once what brand and card are both called', () => {
    expect(faceOf({}, { brand: { long: 'Orvik' }, name: 'Orvik' }).front.fullCardName).toBe('Orvik');
  });

  it('print a card of the person alone, until it has a picture of its own', () => {
    const master = { id: CUSTOM_CARD, brand, name: 'Own' };
    const named = { masterId: CUSTOM_CARD, formData: { cardName: 'Library' } };
    expect(faceOf(named, master)).toMatchObject({
      brandName: 'Custom card',
      front: { fullCardName: 'Library', showCardName: true },
    });
    const pictured = { ...named, useCustomImage: true, image: { id: 'i1', front: 'https://a.example/i' } };
    expect(faceOf(pictured, master).front.showCardName).toBe(false);
  });

  it('take one of blanks alone for none', () => {
    const blank = { masterId: CUSTOM_CARD, displayName: ' ', formData: { cardName: '  ' } };
    expect(faceOf(blank, { id: CUSTOM_CARD, name: 'Own' })).toMatchObject({ cardName: 'Own', userDisplayName: '' });
  });

  it('take the stored placeholder for nobody, and say it in the language of the app', () => {
    expect(faceOf({ displayName: 'Anna' }).userDisplayName).toBe('Anna');
    expect(faceOf({ displayName: 'New Card' }, { name: '' })).toMatchObject({
      userDisplayName: '',
      front: { fullCardName: 'New Card' },
    });
  });
});

describe('the balance', () => {
  const currency = { code: 'SGD', symbol: 'S$', precision: 2 };
  const storedValue = { currency, style: { format: '#', text: '{"fontSize":12}', container: 'none' } };

  it.each<[string, Row, Row, number | undefined]>([
    ['a zero', { storedValue: { balance: 0 } }, {}, 0],
    ['no hidden zero', { storedValue: { balance: 0 } }, { options: { hideZeroBalance: true } }, undefined],
    ['nothing of a card that went away', { storedValue: { balance: 5 }, state: 'transferred' }, {}, undefined],
    ['more than a hidden zero', { storedValue: { balance: 5 } }, { options: { hideZeroBalance: true } }, 5],
    ['nothing the person hides', { storedValue: { balance: 5 }, options: { hideBalance: true } }, {}, undefined],
  ])('shows %s', (_what, card, master, balance) => {
    const { front } = faceOf(card, { storedValue, ...master });
    expect(front.balance).toBe(balance);
    expect(front.balanceCurrency).toBe(balance === undefined ? undefined : 'SGD');
    expect(front.balanceStyle).toMatchObject({ textStyle: { fontSize: 12 }, containerStyle: undefined });
  });

  it('is written as its own money, where the program usually has another', () => {
    const card = { storedValue: { balance: 1200, currency: { code: 'JPY', symbol: '¥', precision: 0 } } };
    const program = { storedValue: { currency, style: { format: '{symbol}{value}' } } };
    expect(getBalanceText(faceOf(card, program).front, 'en-SG')).toBe('JP¥1,200');
    expect(getBalanceText(faceOf({ storedValue: { balance: 12 } }, program).front, 'en-SG')).toBe('S$12.00');
  });

  it('shows money that came to a card of a program without balances', () => {
    const card = { storedValue: { balance: 5 } };
    expect(getBalanceText(faceOf(card, { payments: { currency: { code: 'SGD' } } }).front, 'en-SG')).toBe('S$5.00');
  });

  it('has no currency that is made of blanks', () => {
    const card = { storedValue: { balance: 5, currency: { ...currency, code: '   ' } } };
    expect(faceOf(card, { storedValue }).front).toMatchObject({ balance: 5, balanceCurrency: undefined });
  });
});

it.each(['null', '[1]', '7', '"text"', '{'])('draws a card whose texts for look and form hold %s', (odd) => {
  const storedValue = { style: { container: odd, text: odd } };
  const card = givenCard(database, { displayName: 'Anna', storedValue: { balance: 5 } });
  database.write(() => Object.assign(card, { _formData: odd }));
  const face = getCardRenderData(card, givenMaster(database, { brand, storedValue }), { fitMode: 'contain' }, true);
  expect([face.userDisplayName, face.front.balance]).toEqual(['Anna', 5]);
  expect(face.front.balanceStyle).toMatchObject({ containerStyle: undefined, textStyle: undefined });
});

describe('the back', () => {
  const master = { barcodeTypes: ['QR_CODE'], numberPatterns: ['^\\d{8}$'], numberFormats: ['#### ####'] };

  it('draws the number where there is no code, in the type that the brand uses', () => {
    const { back } = faceOf({ number: '12345678', barcodeType: 'NONE', endTime: new Date(2020, 0, 5) }, master);
    expect(back).toMatchObject({
      barcode: { value: '12345678', type: 'QRCODE' },
      number: '1234 5678',
      expireDate: 'Jan 5, 2020',
      isExpired: true,
    });
  });

  it.each<[string, Row, Row, object]>([
    ['the type of the card', { barcode: 'A1', barcodeType: 'code_39' }, master, { type: 'CODE39' }],
    ['no code without a type', { number: '1' }, {}, {}],
  ])('has %s', (_what, card, cardMaster, barcode) => {
    expect({ ...faceOf(card, cardMaster).back?.barcode }).toMatchObject(barcode);
  });

  it('prints no number where the brand prints none, and is left out of lists', () => {
    expect(faceOf({}).back?.number).toBeUndefined();
    expect(faceOf({ number: '1' }, { options: { noCardNumber: true } }).back?.number).toBe('');
    expect(faceOf({}, {}, false)).not.toHaveProperty('back');
  });
});

it('previews a card that nobody has yet', () => {
  const images = [{ front: 'https://a.example/f', thumbnail: '', width: 1012, height: 638 }];
  const master = givenMaster(database, { brand: { long: '', short: 'HR' }, images });
  expect(getCardMasterPreviewData(master)).toMatchObject({
    id: 'm1',
    image: { source: { uri: 'https://a.example/f' }, preview: undefined, width: 1012, fitMode: 'contain' },
    front: { fullCardName: 'HR Rewards', badge: { attention: false, unread: 0, valid: 0 } },
  });
});
