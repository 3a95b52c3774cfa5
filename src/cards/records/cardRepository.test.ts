import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { Row } from '@/data/records/base/rows';
import { CUSTOM_CARD, ORVIK_ID } from '@/data/records/cards/cardMaster';
import { SecureStorageService } from '@/data/secure/secureStorage';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { givenCard, givenMaster } from '../testing/records';
import { type CardRepositoryService, createCardRepositoryService } from './cardRepository';

const DAY = 86_400_000;
const yesterday = new Date(Date.now() - DAY);
const tomorrow = new Date(Date.now() + DAY);

let database: Database;
let bus: OrvikEventEmitter;
let cards: CardRepositoryService;

beforeEach(async () => {
  database = await openTestDatabase();
  bus = new OrvikEventEmitter();
  cards = createCardRepositoryService(bus);
});

const given = (data: Row) => givenCard(database, data);
const idsOf = (found: ReadonlyArray<{ id: string }>) => found.map(({ id }) => id);

describe('cards of programs', () => {
  beforeEach(() => {
    given({ id: 'old', createdAt: yesterday });
    given({ id: 'new', masterId: 'm2' });
    given({ id: 'hidden', hiddenAt: yesterday, createdAt: new Date(Date.now() - DAY / 2) });
    given({ id: 'deleted', deletedAt: yesterday });
    given({ id: 'ended', endTime: yesterday, createdAt: new Date(0) });
    given({ id: 'other', personId: 'p2', createdAt: new Date(1) });
  });

  it('are found newest first, gone ones only when asked for', async () => {
    expect(idsOf(await cards.findByMasterIds(['m1', 'm2']))).toEqual(['new', 'old', 'other', 'ended']);
    expect(idsOf(await cards.findByMasterId('m1', true)).sort()).toEqual([
      'deleted',
      'ended',
      'hidden',
      'old',
      'other',
    ]);
    expect(idsOf(await cards.findByPersonId('p2'))).toEqual(['other']);
  });

  it('are effective while they can be used', async () => {
    given({ id: 'pending', state: 'pending' });
    expect(idsOf(await cards.findEffectiveCards(['m1', 'm2'], 'p1'))).toEqual(['new', 'old']);
    expect(await cards.findEffectiveCards([], 'p1')).toEqual([]);
  });

  it.each([
    [{ masterId: 'm1' }, true],
    [{ masterId: 'm1', endTime: yesterday }, true],
    [{ masterId: 'm1', hiddenAt: yesterday }, false],
    [{ masterId: ORVIK_ID }, false],
    [{ masterId: CUSTOM_CARD }, false],
  ])('have a brand behind them that may have news: %j, %s', async (card, isOfBrand) => {
    for (const { id } of await cards.findWithOptions({ limit: 9 })) await cards.delete(id);
    given({ id: 'only', ...card });
    expect(await cards.hasCardOfBrand()).toBe(isOfBrand);
  });

  it('come in pages, by what is asked of them', async () => {
    expect(idsOf(await cards.findWithOptions({ personId: 'p1', limit: 2, offset: 1 }))).toEqual(['hidden', 'old']);
    expect(await cards.findWithOptions({ isActive: false })).toEqual([]);
  });

  it('stand for a merchant only when they are of its first program', async () => {
    givenMaster(database, { id: 'm1', merchantId: 'shop', priority: 1 });
    givenMaster(database, { id: 'm2', merchantId: 'shop', priority: 2 });
    expect((await cards.findEffectiveCardByMerchantId('shop'))?.id).toBe('new');
    await cards.delete('new');
    expect(await cards.findEffectiveCardByMerchantId('shop')).toBeNull();
  });
});

describe('a typed or scanned card', () => {
  it.each([
    ['A123B', { barcode: 'a123b', barcodeType: 'CODE128' }, true],
    ['a123b', { barcode: '123', barcodeType: 'CODABAR' }, true],
    ['a123b', { barcode: '123', barcodeType: 'CODE128' }, false],
    [' 123 ', { barcode: '123', barcodeType: 'CODE128' }, true],
    ['123', { barcode: '123', hiddenAt: yesterday }, false],
    ['  ', { barcode: '  ' }, false],
  ])('with the code %j is the one with %j: %s', async (code, card, isFound) => {
    given({ id: 'c1', ...card });
    expect((await cards.findByBarcode(code, 'p1'))?.id).toBe(isFound ? 'c1' : undefined);
    expect(await cards.findByBarcode(code, 'p2')).toBeNull();
  });

  it('is found by its number, however it is written', async () => {
    given({ id: 'c1', number: 'AB 12' });
    expect((await cards.findByNumber('ab12', 'p1', 'm1'))?.id).toBe('c1');
    expect(await cards.findByNumber('ab12', 'p1', 'm2')).toBeNull();
  });
});

const REGISTER = { steps: ['register', 'done'], at: 0 };

it.each<[string, Row, Row, boolean]>([
  [
    'a registered card of a brand',
    { when: { issued: yesterday, registered: yesterday }, flow: REGISTER },
    { managed: true },
    true,
  ],
  ['one that is not registered', { when: { issued: yesterday }, flow: REGISTER }, { managed: true }, false],
  [
    'one that was handed over',
    { when: { issued: yesterday }, flow: REGISTER, state: 'transferring' },
    { managed: true },
    true,
  ],
  ['one that begins tomorrow', { when: { issued: yesterday }, activeTime: tomorrow }, { managed: true }, false],
  ['one that nobody sent', {}, { managed: true }, false],
  ['a card that the person added', {}, { managed: false }, true],
  ['one of which nobody was told', { when: { issued: yesterday } }, { managed: false }, false],
  ['one of which the person knows', { when: { issued: yesterday, notified: yesterday } }, { managed: false }, true],
  ['a card of a program that says nothing', {}, {}, false],
  ['a hidden one', { hiddenAt: yesterday }, { managed: false }, false],
  ['one that is over', { endTime: yesterday }, { managed: false }, false],
  ['one that was taken back', { state: 'revoked' }, { managed: false }, false],
])('judges whether %s can be used', async (_what, card, features, isUsable) => {
  givenMaster(database, { features });
  given({ id: 'c1', ...card });
  expect((await cards.findOneActiveById('c1'))?.id).toBe(isUsable ? 'c1' : undefined);
});

it('presents the card that was sent last and that the person does not know', async () => {
  const brand = { short: 'harbour', color: '#123456' };
  const images = [{ front: 'face', width: 1012, height: 638 }];
  givenMaster(database, { brand, images, features: { managed: true } });
  givenMaster(database, { id: ORVIK_ID });
  given({ id: 'first', when: { issued: yesterday }, flow: REGISTER });
  given({ id: 'last', when: { issued: new Date() }, flow: { ...REGISTER, at: -1 }, sharer: { name: 'Kenji' } });
  given({ id: 'known', when: { issued: tomorrow, notified: yesterday } });
  given({ id: 'bought', when: { issued: tomorrow, paid: tomorrow } });
  given({ id: 'own', masterId: ORVIK_ID, when: { issued: tomorrow } });
  given({ id: 'ended', when: { issued: tomorrow }, endTime: yesterday });
  given({ id: 'early', masterId: 'its program is still to come', when: { issued: tomorrow } });

  expect(await cards.nextEngage('*')).toEqual({
    action: 'zarbo',
    engageId: 'last',
    cardId: 'last',
    data: {
      object: 'card',
      ids: ['last'],
      cardId: 'last',
      masterId: 'm1',
      options: expect.objectContaining({
        imageFront: 'face',
        initials: 'HA',
        step: 'register',
        managed: true,
        sharer: { name: 'Kenji' },
      }),
    },
  });
  expect(await cards.nextEngage('first')).toMatchObject({ cardId: 'first' });
  expect(await cards.nextEngage('known')).toBeUndefined();
});

describe('writing', () => {
  const published: unknown[] = [];
  beforeEach(() => {
    published.length = 0;
    const follow = (event: string) => bus.on(event, (data: object) => published.push([event, data]));
    for (const event of [Events.CARD_CREATED, Events.CARD_UPDATED, Events.CARD_DELETED]) follow(event);
  });

  it('tells whose card it is, also when it is gone for good', async () => {
    const { id } = await cards.create({ personId: 'p1', masterId: 'm1' });
    await cards.update(id, { displayName: 'Anna' });
    await cards.delete(id, { hard: true });
    const facts = { cardId: id, personId: 'p1', masterId: 'm1' };
    expect(published).toEqual([
      [Events.CARD_CREATED, expect.objectContaining({ ...facts, state: 'active' })],
      [
        Events.CARD_UPDATED,
        expect.objectContaining({ ...facts, changes: expect.objectContaining({ displayName: 'Anna' }) }),
      ],
      [Events.CARD_DELETED, expect.objectContaining(facts)],
    ]);
  });

  it('keeps credentials in the secure store only', async () => {
    const card = await cards.create({ personId: 'p1', masterId: 'm1', credentials: { remote: { a: 1 }, note: 'x' } });
    await cards.update(card.id, { number: '1', credentials: { api: { b: 2 } } });
    expect(await SecureStorageService.getCardCredential(card.id, 'remote')).toEqual({ a: 1 });
    expect(await SecureStorageService.getCardCredential(card.id, 'api')).toEqual({ b: 2 });
    expect(JSON.stringify([published, card.toJSON()])).not.toMatch(/credentials|"b":2/);
  });

  it.each([
    ['without a person', { masterId: 'm1' }, 'INVALID_CARD_DATA'],
    ['of no program', { personId: 'p1' }, 'repository_operation_failed'],
  ])('refuses a card %s', async (_what, data, code) => {
    await expect(cards.create(data)).rejects.toMatchObject({ code });
  });

  it('adds to what was entered in forms, and moves a card to nobody else', async () => {
    const { id } = given({ formData: { a: 1 } });
    expect((await cards.update(id, { formData: { b: 2 } })).formData).toEqual({ a: 1, b: 2 });
    expect((await cards.update(id, { formData: {} })).formData).toEqual({});
    await expect(cards.update(id, { personId: 'p2' })).rejects.toThrow('Cannot update immutable field: personId');
  });

  it('links the person’s own picture, and lets go of it', async () => {
    const { id } = given({ _delta: [] });
    const image = { id: 'i1', front: 'one', raw: 'full', transform: { rotate: 1 } };
    const card = await cards.update(id, { image });
    await cards.update(id, { image: { id: 'i1', front: 'two' } });
    expect(card.image).toMatchObject({ front: 'two', raw: 'full', _transform: '{"rotate":1}' });
    expect(card._delta).toEqual(['image']);

    await cards.updateImagePresignedUrls('i1', { front: 'signed', raw: '' });
    expect(card.image).toMatchObject({ front: 'signed', raw: 'full' });
    expect((await cards.update(id, { image: null })).image).toBeNull();
    expect(database.objects('CustomImage')).toHaveLength(1);
  });

  it('notes once that the person knows of a card, and uploads nothing of it', async () => {
    const [sent, known, own] = [{ when: { issued: yesterday } }, { when: { notified: yesterday } }, {}].map((data) =>
      given({ ...data, _delta: [] }),
    );
    const ids = [sent, known, own].flatMap((card) => card?.id ?? []);
    await cards.markCardsAsNotified(ids);
    expect(sent?.when).toMatchObject({ issued: yesterday, notified: expect.any(Date) });
    expect([sent?._delta, known?.when?.notified, own?.when]).toEqual([[], yesterday, null]);
  });

  it('uploads a new balance, but not when a card was last used', () => {
    const card = given({ id: 'c1', _delta: [] });
    cards.markUsed('c1', yesterday);
    expect([card._lastUsed, card._delta]).toEqual([yesterday, []]);
    cards.updateStoredValue('c1', { balance: 5 });
    expect([card.storedValue?.balance, card._delta]).toEqual([5, ['storedValue']]);
  });
});
