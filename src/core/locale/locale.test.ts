import { settled } from '@/core/testing/until';
import type { LocaleAnswers } from '@/platform/localeFacts/index.web';
import type { LocationSource } from './locale';

const SINGAPORE: LocaleAnswers = { languageTags: ['en-SG', 'zh-Hans-SG'], country: 'SG', currencies: ['SGD'] };

/** The locale as a new process finds it, with everything that it stands on. */
async function startProcess(device: LocaleAnswers = {}) {
  jest.resetModules();
  const { localeControls } = await import('@/platform/localeFacts/index.web');
  const { appStateControls } = await import('@/platform/appState/index.web');
  const { globalEventEmitter } = await import('@/core/events/bus');
  const { Events } = await import('@/core/events/catalogue');
  const { openStore } = await import('@/core/storage/stores');
  const locale = await import('./locale');

  localeControls.setLocale({ languageTags: ['en-US'], country: 'US', currencies: ['USD'], ...device });
  const countries: unknown[] = [];
  const languages: unknown[] = [];
  globalEventEmitter.on(Events.LOCATION_COUNTRY_CHANGED, (event: unknown) => countries.push(event));
  globalEventEmitter.on(Events.INSTALLATION_LANGUAGE_UPDATED, (event: unknown) => languages.push(event));
  return {
    ...locale,
    countries,
    languages,
    store: openStore('installation-locale'),
    publish: (event: keyof typeof Events, data: unknown) => globalEventEmitter.emit(Events[event], data as never),
    changeDevice: (answers: LocaleAnswers) => {
      appStateControls.sendToBackground();
      localeControls.setLocale(answers);
      appStateControls.bringToForeground();
    },
  };
}

const located = (country: string, accuracy: number | null, lastKnownCountry: string | null = null): LocationSource => ({
  getLocationInfo: jest.fn(async () => ({ country, accuracy })),
  getLocationMonitoringStatus: () => ({ isMonitoring: lastKnownCountry !== null, lastKnownCountry }),
});

afterEach(() => jest.useRealTimers());

it('starts with the device: its country, currency and best language', async () => {
  const app = await startProcess({ languageTags: ['fr-FR', 'zh-Hant-TW'], country: 'TW', currencies: [] });
  expect([app.getCountry(), app.getLanguage(), app.getLocaleInfo()]).toEqual(['US', 'en', null]);
  app.setupLocaleChangeListener();
  expect([app.getCountry(), app.getLanguage()]).toEqual(['TW', 'zh-Hant']);
  expect(app.getLocaleInfo()).toMatchObject({ languages: ['fr-FR', 'zh-Hant-TW'], currency: 'TWD' });
  await app.initializeLocale();
  await settled();
  expect(app.languages).toEqual([{ language: 'zh-Hant' }]);
  expect(app.countries).toEqual([]);
});

it.each([
  { accuracy: 999, country: 'SG', why: 'an accurate position goes first' },
  { accuracy: 1000, country: 'US', why: 'an inaccurate one may lie across a border' },
  { accuracy: null, country: 'US', why: 'so may one of unknown accuracy' },
])('is in $country with accuracy $accuracy: $why', async ({ accuracy, country }) => {
  const app = await startProcess();
  app.setLocationSource(located('SG', accuracy));
  await app.initializeLocale();
  await settled();
  expect(app.getCountry()).toBe(country);
  expect(app.countries).toEqual(country === 'US' ? [] : [{ country: 'SG', previousCountry: 'US' }]);
  expect(app.store.getString('current-currency')).toBe(country === 'US' ? 'USD' : 'SGD');
});

it('leaves a change to the location monitor that has announced it', async () => {
  const app = await startProcess();
  app.setLocationSource(located('SG', 10, 'SG'));
  await app.initializeLocale();
  await settled();
  expect(app.getCountry()).toBe('SG');
  expect(app.countries).toEqual([]);
});

it('is where the phone is, and counts money as at home', async () => {
  const app = await startProcess({ ...SINGAPORE, languageTags: ['en'] });
  await app.initializeLocale();
  await settled();
  app.setResidenceCountry('my');
  expect([app.getCountry(), app.getHomeCountry(), app.getLocaleInfo()?.currency]).toEqual(['MY', 'MY', 'MYR']);
  app.setLocationSource(located('TH', 20));
  await app.initializeLocale();
  await settled();
  expect([app.getCountry(), app.getHomeCountry(), app.getLocaleInfo()?.currency]).toEqual(['TH', 'MY', 'MYR']);
  expect(app.getRegionalLocale()).toBe('en-MY');
  // Each synchronisation tells of the person's number anew.
  app.setResidenceCountry('MY');
  expect(app.getCountry()).toBe('TH');
  app.setResidenceCountry('MYS');
  expect(app.store.contains('residence-country')).toBe(false);
  expect([app.getCountry(), app.getHomeCountry(), app.getLocaleInfo()?.currency]).toEqual(['TH', 'TH', 'THB']);
  expect(app.countries).toEqual([
    { country: 'MY', previousCountry: 'SG' },
    { country: 'TH', previousCountry: 'MY' },
  ]);
});

it('is at home again a day after the last position, unless a rough one confirms it', async () => {
  const app = await startProcess();
  const lookAfter = async (hours: number, source: LocationSource | null): Promise<string> => {
    jest.setSystemTime(Date.now() + hours * 3_600_000);
    app.setLocationSource(source);
    await app.initializeLocale();
    await settled();
    return app.getCountry();
  };
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'setTimeout', 'nextTick', 'queueMicrotask'] });
  app.setResidenceCountry('HK');
  expect(await lookAfter(1, located('SG', 20))).toBe('SG');
  expect(await lookAfter(23, null)).toBe('SG');
  expect(await lookAfter(0.6, located('SG', 2000))).toBe('SG');
  expect(await lookAfter(20, located('MY', 2000))).toBe('SG');
  expect(await lookAfter(5, null)).toBe('HK');
});

it('asks the position once in half an hour, at once when it becomes allowed, and never twice at a time', async () => {
  const app = await startProcess();
  const source = located('US', 10);
  app.setLocationSource(source);
  app.setupLocaleChangeListener();
  await Promise.all([app.initializeLocale(), app.initializeLocale()]);
  await settled();
  await app.initializeLocale();
  app.publish('PERMISSION_STATUS_CHANGED', { feature: 'location', status: 'limited' });
  await settled();
  expect(source.getLocationInfo).toHaveBeenCalledTimes(1);
  app.publish('PERMISSION_STATUS_CHANGED', { feature: 'location', status: 'allowed' });
  await settled();
  expect(source.getLocationInfo).toHaveBeenCalledTimes(2);
});

it('follows countries that others announce, but not what is no country', async () => {
  const app = await startProcess();
  app.setupLocaleChangeListener();
  app.publish('LOCATION_COUNTRY_CHANGED', { country: 'JP' });
  app.publish('LOCATION_COUNTRY_CHANGED', { country: 'japan' });
  expect([app.getCountry(), app.getLocaleInfo()?.currency]).toEqual(['JP', 'JPY']);
});

it('follows the order of the device languages when the app comes back', async () => {
  const app = await startProcess({ languageTags: ['en-SG', 'ja-JP'] });
  app.setupLocaleChangeListener();
  app.changeDevice({ languageTags: ['ja-JP', 'en-SG'] });
  expect(app.languages).toEqual([{ language: 'en' }, { language: 'ja' }]);
});

it('keeps at a start the country that a position gave the last time', async () => {
  const before = await startProcess();
  before.setLocationSource(located('SG', 10));
  await before.initializeLocale();
  await settled();

  const app = await startProcess();
  for (const key of before.store.getAllKeys()) app.store.set(key, before.store.getString(key) ?? '');
  app.setupLocaleChangeListener();
  expect(app.getCountry()).toBe('SG');
});

it('survives damaged values in the store', async () => {
  const app = await startProcess();
  app.store.set('locale-info', '{');
  app.store.set('current-country', 'usa');
  app.store.set('current-language', 'zh-Hant-TW');
  expect([app.getCountry(), app.getLanguage(), app.getLocaleInfo()]).toEqual(['US', 'zh-Hant', null]);
  expect(await app.initializeLocale()).toMatchObject({ country: 'US', languages: ['en-US'] });
});
