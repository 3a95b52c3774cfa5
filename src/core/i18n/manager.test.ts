import type { Events } from '@/core/events/catalogue';

interface Published {
  event: keyof typeof Events;
  data: unknown;
}

/** Translation as a new process finds it, with the language that the last one stored. */
async function startProcess(language?: string) {
  jest.resetModules();
  const { globalEventEmitter } = await import('@/core/events/bus');
  const { Events: events } = await import('@/core/events/catalogue');
  const { openStore } = await import('@/core/storage/stores');
  const store = openStore('installation-locale');
  if (language) store.set('current-language', language);

  const published: Published[] = [];
  for (const event of ['I18N_INITIALIZED', 'I18N_LANGUAGE_CHANGED', 'I18N_ERROR'] as const) {
    globalEventEmitter.on(events[event], (data: unknown) => published.push({ event, data }));
  }
  const { library } = await import('./library');
  const { globalI18nManager: manager } = await import('./manager');
  const { translate } = await import('./translate');
  const { formatDateTime } = await import('@/core/time/formatDateTime');
  return {
    manager,
    library,
    translate,
    formatDateTime,
    published,
    /** What the locale does when the device's language changes. */
    async setDeviceLanguage(next: string) {
      store.set('current-language', next);
      globalEventEmitter.emit(events.INSTALLATION_LANGUAGE_UPDATED, { language: next });
      await new Promise((resolve) => setImmediate(resolve));
    },
  };
}

it('starts once, in the stored language', async () => {
  const { manager, translate, formatDateTime, published } = await startProcess('zh-Hant-HK');
  expect(manager.getStats()).toMatchObject({ isReady: false, currentLanguage: 'en' });
  await Promise.all([manager.init(), manager.init()]);
  await manager.init();
  expect(published).toEqual([{ event: 'I18N_INITIALIZED', data: { language: 'zh-Hant-HK' } }]);
  expect(translate('buttons.cancel')).toBe('取消');
  expect(formatDateTime.locale()).toBe('zh-hk');
});

it('follows the language of the installation and announces real changes only', async () => {
  const { manager, translate, published, setDeviceLanguage } = await startProcess();
  await manager.init();
  await setDeviceLanguage('ja');
  await setDeviceLanguage('ja');
  expect(translate('buttons.cancel')).toBe('キャンセル');
  expect(published.slice(1)).toEqual([
    { event: 'I18N_LANGUAGE_CHANGED', data: { language: 'ja', previousLanguage: 'en' } },
  ]);
});

it('follows it again in the next mode, with the change that came in between', async () => {
  const { manager, setDeviceLanguage } = await startProcess('en');
  await manager.init();
  manager.dispose();
  await setDeviceLanguage('ko');
  expect(manager.getCurrentLanguage()).toBe('en');
  await manager.init();
  expect(manager.getCurrentLanguage()).toBe('ko');
  await setDeviceLanguage('id');
  expect(manager.getCurrentLanguage()).toBe('id');
});

it('finishes a start that failed half way without announcing it twice', async () => {
  const { manager, library, translate, published } = await startProcess('ms');
  jest.spyOn(library, 'init').mockRejectedValueOnce(new Error('no memory'));
  await expect(manager.init()).rejects.toThrow('no memory');
  expect(manager.isReady()).toBe(true);
  expect(translate('buttons.cancel')).toBe('Batal');
  expect(library.isInitialized).toBeFalsy();

  await manager.init();
  expect(library.t('buttons.cancel')).toBe('Batal');
  expect(published).toEqual([
    { event: 'I18N_INITIALIZED', data: { language: 'ms' } },
    { event: 'I18N_ERROR', data: { type: 'initialization', error: 'no memory', language: 'en' } },
  ]);
});

it('ends in the language asked for last, also when an earlier one loads longer', async () => {
  const { manager, published } = await startProcess('en');
  await manager.init();
  await Promise.all([manager.changeLanguage('ja'), manager.changeLanguage('en')]);
  expect(manager.getCurrentLanguage()).toBe('en');
  expect(published.at(-1)).toEqual({
    event: 'I18N_LANGUAGE_CHANGED',
    data: { language: 'en', previousLanguage: 'ja' },
  });
});

it('takes the best match of a text and refuses anything else', async () => {
  const { manager, published } = await startProcess('ja');
  await manager.init();
  await manager.changeLanguage('fr');
  expect(manager.getCurrentLanguage()).toBe('en');
  await expect(manager.changeLanguage(42)).rejects.toThrow('Unsupported language: 42');
  expect(published.at(-1)).toEqual({
    event: 'I18N_ERROR',
    data: { type: 'language_change', error: 'Unsupported language: 42', language: 42 },
  });
});

it('shows English while a table cannot be loaded, and tries again', async () => {
  const { manager, translate } = await startProcess('ko');
  await manager.init();
  let isDamaged = true;
  jest.doMock('./tables/ja/table', () => {
    if (isDamaged) throw new Error('damaged');
    return jest.requireActual('./tables/ja/table');
  });
  await manager.changeLanguage('ja');
  expect(translate('buttons.cancel')).toBe('Cancel');
  isDamaged = false;
  await manager.changeLanguage('ja');
  expect(translate('buttons.cancel')).toBe('キャンセル');
  jest.dontMock('./tables/ja/table');
});
