import { startTestAccount, type TestAccount } from '@/account/testing/testAccount';
import { globalI18nManager } from '@/core/i18n/manager';
import { until } from '@/core/testing/until';
import { getText } from '@/core/util/objects';
import { toPlainObject } from '@/data/records/base/stringified';
import { CardModel } from '@/data/records/cards/card';
import { selectProfileValidationErrors } from '@/data/store/slices/personUI';
import { store } from '@/data/store/store';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import { getSyncEngine } from '@/remote/sync/models/models';
import { formValuesOf } from '@/settings/person/profile';
import { updateCardDisplayNames } from './followingCards';
import { resumePictureUpload } from './pictureUpload';
import { changesIn, saveProfile, updateProfile } from './saveProfile';

let app: TestAccount;
beforeAll(() => globalI18nManager.init());
beforeEach(async () => {
  app = await startTestAccount('kenji');
});

const person = () => {
  const found = app.personService.getPerson();
  if (!found) throw new Error('Nobody here');
  return found;
};
const values = (change: object = {}) => ({ ...formValuesOf(person()), ...change });
const uploads = () => DeferredOperationsService.getPendingOperations().map(({ data }) => data);

it('changes nothing for somebody who has changed nothing', () => {
  expect(changesIn(person(), values(), undefined)).toEqual({});
});

it('keeps what has come from another phone while the form was open', async () => {
  const opened = values();
  await app.personService.updatePerson(app.id, {
    gender: 'f',
    emailList: [{ address: 'ken@else.example', type: 'home' }],
  });
  await saveProfile({ ...opened, name: { ...opened.name, alias: 'Ken' } }, undefined, opened);
  expect(values()).toMatchObject({ gender: 'f', email: 'ken@else.example', name: { alias: 'Ken' } });
});

it('keeps what the form does not show', async () => {
  const dateList = [...person().dateList].map(toPlainObject);
  const other = { ...dateList[0], id: 'w', name: 'others', year: 2019 };
  app.backend.records.put({ id: app.id, _model: 'person', dateList: [...dateList, other] }, app.id);
  await getSyncEngine().sync('Person');
  const [home] = values().addressList;
  const birth = { year: 1988, month: 1, day: 2 };
  const { id: _id, optIn: _optIn, ...shown } = home ?? ({} as never);
  const addressList = [{ ...shown, id: home?.id, level: '9' }, {}];
  await saveProfile(values({ email: 'kenji@new.example', birth, addressList }), undefined);
  await until(() => JSON.stringify(app.onServer()).includes('kenji@new.example'));
  const kept = {
    emailList: [
      { address: 'kenji@new.example', type: 'personal', valid: false },
      { address: 'arai@office.example', type: 'work', valid: true },
    ],
    dateList: [
      { name: 'birth', ...birth },
      { name: 'others', year: 2019 },
    ],
    addressList: [{ level: '9', optIn: true }],
  };
  expect(person().toJSON()).toMatchObject(kept);
  expect(app.onServer()).toMatchObject(kept);
});

it('keeps an address that came without its text when another one is added', async () => {
  const bare = { id: 'bare', type: 'work', city: 'Yokohama', postCode: '231-0002', country: 'JP' };
  app.database.write(() => Object.assign(person(), { addressList: [bare] }));
  const added = { id: 'new', type: 'others', formatted: '1 Pier Road' };
  await saveProfile(values({ addressList: [...values().addressList, added, {}] }), undefined);
  expect(person().toJSON()).toMatchObject({ addressList: [bare, added] });
});

it('has no address twice when the first is replaced by another that is known', () => {
  const { emailList } = changesIn(person(), values({ email: 'Arai@office.example' }), undefined);
  expect(emailList).toMatchObject([{ address: 'arai@office.example', type: 'work', valid: true }]);
  expect(emailList).toHaveLength(1);
});

it('has every card follow, also two hundred of them, and keeps the screen alive meanwhile', async () => {
  const [brandCard] = (await app.cardRepository.find()).filter((card) => getText(card.formData, 'email'));
  const { masterId, formData } = brandCard ?? {};
  app.database.write(() => {
    for (let index = 0; index < 200; index += 1) {
      CardModel.create(app.database, { personId: app.id, masterId, displayName: 'Kenji Arai', formData });
    }
  });
  let turns = 0;
  const timer = setInterval(() => {
    turns += 1;
  }, 1);
  const startedAt = performance.now();
  await saveProfile(values({ name: { ...values().name, givenName: 'Ken' } }), undefined);
  const took = performance.now() - startedAt;
  clearInterval(timer);
  const names = (await app.cardRepository.find()).filter((card) => card.masterId === masterId);
  expect(new Set(names.map(({ displayName }) => displayName))).toEqual(new Set(['Ken Arai']));
  expect(new Set(names.map((card) => getText(card.formData, 'givenName')))).toEqual(new Set(['Ken']));
  expect(turns).toBeGreaterThan(10);
  expect(took).toBeLessThan(5000);
});

it('takes a removed address from the brand, too, where a card has it as a text', async () => {
  const [card] = (await app.cardRepository.find()).filter(({ formData }) => getText(formData, 'email'));
  if (!card) throw new Error('No card of a brand');
  const fields = [{ name: 'address', schema: { type: 'string' } }];
  const master = { id: card.masterId, _model: 'cardmaster', formTemplate: { name: 'profile', fields } };
  app.backend.records.put(master, null);
  await getSyncEngine().sync('CardMaster');
  const address = values().addressList[0]?.formatted;
  await app.cards.updateCard(card.id, { formData: { email: 'own@x.example', address } });
  const onServer = async () => {
    await getSyncEngine().sync('Card');
    return app.backend.records.find('card', card.id)?.row.formData;
  };
  expect(await onServer()).toMatchObject({ address });
  await saveProfile(values({ addressList: [] }), undefined);
  expect(await onServer()).toMatchObject({ email: 'own@x.example', address: '' });
});

it('changes single parts, with the cards or without them, and keeps what went wrong', async () => {
  const names = async () => new Set((await app.cardRepository.find()).map(({ displayName }) => displayName));
  const updated = await updateProfile({ givenName: 'Ken', nameOrder: 'given' }, { skipCardSync: true });
  expect(updated).toMatchObject({ fullName: 'Ken' });
  expect(await names()).toContain('Kenji Arai');
  await updateCardDisplayNames(app.id, 'Kenji Arai', 'Ken');
  expect(await names()).not.toContain('Kenji Arai');
  await expect(updateProfile({ familyName: '!!' })).rejects.toThrow(/Family name/);
  expect(selectProfileValidationErrors(store.getState())).toEqual({ general: expect.any(String) });
  await updateProfile({ gender: 'f' });
  expect(selectProfileValidationErrors(store.getState())).toEqual({});
});

it('lets one picture wait for its upload, and takes it up again after a start', async () => {
  await saveProfile(values(), 'file:///one.webp');
  await saveProfile(values(), 'file:///two.webp');
  expect(uploads()).toEqual([{ image: { original: 'file:///two.webp' } }]);
  DeferredOperationsService.clearAll();
  resumePictureUpload();
  resumePictureUpload();
  expect(uploads()).toHaveLength(1);
  await saveProfile(values(), null);
  expect([uploads(), person().image]).toEqual([[], null]);
});
