import { type Card, CardModel } from '@/data/records/cards/card';
import type { WidgetData } from '@/data/records/cards/widgetData';
import { CustomImageModel } from '@/data/records/person/sharing';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database, Stored } from '@/platform/database/types';
import { detachEntity, serializeForSync, setupLazyStringifyObjectsWrappers, toPlainObject } from './stringified';

let database: Database;
let card: Stored<Card>;
beforeEach(async () => {
  database = await openTestDatabase();
  card = database.write(() =>
    CardModel.create(database, {
      personId: 'p1',
      masterId: 'm1',
      formData: { cardName: 'Mine' },
      image: { front: 'front.png', transform: { scale: 2 } },
      storedValue: { balance: 5, currency: { code: 'SGD', precision: 2 } },
    }),
  );
});

it('shows a JSON field as one object until its text changes', () => {
  const before = card.formData;
  expect(before).toEqual({ cardName: 'Mine' });
  expect(card.formData).toBe(before);

  database.write(() => {
    card.formData = { cardName: 'Yours' };
  });
  expect(card).toMatchObject({ formData: { cardName: 'Yours' }, _formData: '{"cardName":"Yours"}' });
});

it('shows it on every record, whoever reads it first', async () => {
  const later = await openTestDatabase();
  later.write(() =>
    later.create('WidgetData', {
      id: 'w',
      key: 'k',
      createdAt: new Date(),
      personId: 'p',
      cardId: 'c',
      _data: '{"a":1}',
    }),
  );
  expect(later.objects<WidgetData>('WidgetData')[0]?.data).toEqual({ a: 1 });
});

it('refuses a change in place, which would never be stored', () => {
  expect(() => Object.assign(card.formData ?? {}, { cardName: 'Lost' })).toThrow(TypeError);
});

it('reads a text that is no JSON as nothing, and does not upload it as an erased field', () => {
  database.write(() => {
    card._formData = '{"cardName":';
  });
  expect(card.formData).toBeNull();
  expect(serializeForSync(card, CardModel.stringifyObjects)).not.toHaveProperty('formData');
});

it('shows the JSON fields of objects inside a record', () => {
  setupLazyStringifyObjectsWrappers(card.image, CustomImageModel.stringifyObjects);
  expect(card.image?.transform).toEqual({ scale: 2 });
});

it('copies a record with its objects, for the time after it is gone', () => {
  const copy = detachEntity(card, CardModel.stringifyObjects, {
    image: { stringifyObjects: CustomImageModel.stringifyObjects },
  });
  const value = toPlainObject(card.storedValue);
  database.write(() => database.delete(card));

  expect(copy).toMatchObject({ formData: { cardName: 'Mine' }, image: { transform: { scale: 2 } }, flow: null });
  expect(copy).not.toHaveProperty('_formData');
  expect(value).toEqual({ balance: 5, currency: { code: 'SGD', symbol: '', precision: 2 } });
  expect(detachEntity(null)).toBeNull();
});
