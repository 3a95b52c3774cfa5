import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import * as locale from '@/core/locale/locale';
import { openStore } from '@/core/storage/stores';
import { UserSettingsModel } from '@/data/records/person/userSettings';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { standIns } from '@/platform/standIns';
import { setPositionReader } from '../positions';
import {
  clearInstallationRegions,
  clearStaticContextCache,
  getBrandAffinities,
  getCategoryAffinities,
  getCurrentLocation,
  getInstallationContext,
  getRegions,
  initializeInstallationRegions,
  setCategoryAffinities,
  setRegions,
  setupInstallationContextSync,
} from './context';

const store = openStore('installation-context');

beforeEach(() => {
  store.clearAll();
  standIns.reset();
  clearStaticContextCache();
  openStore('installation-locale').set('current-country', 'MY');
});

it('describes device, build and locale', async () => {
  standIns.setDevice({
    uniqueId: async () => 'd1',
    deviceName: async () => 'Mei',
    packageId: 'app.x',
    osVersion: '14',
  });
  expect(await getInstallationContext()).toMatchObject({
    id: 'd1',
    app: { id: 'app.x', env: 'production' },
    device: { uuid: 'd1', name: 'Mei', simulator: true },
    os: { name: 'android', version: '14' },
    locale: { languages: ['en-US'] },
  });
});

it.each([
  { stored: '["SG","MY"]', regions: ['MY', 'SG'] },
  { stored: '["SG",1]', regions: ['MY'] },
  { stored: 'SG', regions: ['MY'] },
  { stored: '', regions: ['MY'] },
])('has the regions $regions with $stored stored', async ({ stored, regions }) => {
  store.set('regions', stored);
  expect((await getInstallationContext()).regions).toEqual(regions);
});

it('stays unknown after a failed device query until the device is asked again', async () => {
  standIns.setDevice({ uniqueId: () => Promise.reject(new Error('no answer')) });
  await getInstallationContext();
  standIns.setDevice({ uniqueId: async () => 'd1' });
  expect(await getInstallationContext()).toMatchObject({ id: 'unknown', app: { version: 'unknown' }, regions: ['MY'] });
  clearStaticContextCache();
  expect((await getInstallationContext()).id).toBe('d1');
});

it('has an answer also without a locale, and tries again', async () => {
  jest.spyOn(locale, 'initializeLocale').mockRejectedValueOnce(new Error('broken'));
  expect(await getInstallationContext()).toMatchObject({ id: 'unknown', app: { version: '0.0.0' }, regions: ['US'] });
  expect((await getInstallationContext()).regions).toEqual(['MY']);
});

it('takes the regions from the preferences, and none where there are none', async () => {
  const database = await openTestDatabase();
  const region = (country: string) => ({ type: 'country', name: country, country });
  const { id } = database.write(() =>
    UserSettingsModel.create(database, { discover: { regions: [region('SG'), region(''), region('JP')] } }),
  );
  initializeInstallationRegions();
  expect(getRegions()).toEqual(['SG', 'JP']);
  database.write(() => UserSettingsModel.create(database, { id, discover: null }));
  initializeInstallationRegions();
  expect(getRegions()).toEqual([]);
  setRegions(['SG']);
  database.close();
  initializeInstallationRegions();
  expect(getRegions()).toEqual([]);
});

it('follows the choice of regions with one subscription', () => {
  const subscribe = jest.spyOn(globalEventEmitter, 'on');
  setupInstallationContextSync();
  setupInstallationContextSync();
  expect(subscribe).toHaveBeenCalledTimes(1);
  globalEventEmitter.emit(Events.SETTINGS_REGIONS_UPDATED, { regions: ['JP'] });
  globalEventEmitter.emit<string>(Events.SETTINGS_REGIONS_UPDATED, { regions: 'SG' });
  expect(getRegions()).toEqual(['JP']);
});

it('keeps affinities until they are cleared', () => {
  store.set('affinities.brand', '{broken');
  setCategoryAffinities({ food: 3 });
  expect([getCategoryAffinities(), getBrandAffinities()]).toEqual([{ food: 3 }, {}]);
  clearInstallationRegions();
  expect(getCategoryAffinities()).toEqual({});
});

it('knows the position, or that there is none', async () => {
  expect(await getCurrentLocation()).toBeNull();
  setPositionReader(async () => ({ lat: 1, lng: 2, accuracy: 5 }));
  expect(await getCurrentLocation()).toMatchObject({ lat: 1, lng: 2, accuracy: 5, speed: 0, altitude: 0 });
  setPositionReader(null);
});
