import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { library, NAMESPACE } from './library';
import { globalI18nManager } from './manager';
import { missingTranslationTracker } from './trackers';
import { hasTranslation, translate, translateDataLabel, translateFromData } from './translate';

describe('before the start', () => {
  it('gives the default value, else the key', () => {
    expect(translate('buttons.ok')).toBe('buttons.ok');
    expect(translate('buttons.ok', { defaultValue: 'Fine' })).toBe('Fine');
    expect(hasTranslation('buttons.ok')).toBe(false);
  });
});

describe('after the start', () => {
  const reports = jest.fn();

  beforeAll(async () => {
    await globalI18nManager.init();
    library.addResourceBundle('en', NAMESPACE, {
      test: {
        empty: '',
        greeting: 'Hello {{name}}',
        left_zero: 'None left',
        left_one: 'One left',
        left_other: '{{count}} left',
      },
      bag: { fee: { deliveryfee2: 'Delivery' } },
    });
    globalEventEmitter.on(Events.I18N_ERROR, reports);
  });

  it.each([
    { key: 'test.greeting', options: { name: '<Ada>' }, text: 'Hello <Ada>' },
    { key: 'test.left', options: { count: 0 }, text: 'None left' },
    { key: 'test.left', options: { count: 1 }, text: 'One left' },
    { key: 'test.left', options: { count: 5 }, text: '5 left' },
    { key: 'test.empty', options: { defaultValue: 'Default' }, text: 'Default' },
    { key: 'test.empty', options: {}, text: 'test.empty' },
    { key: 'test.none', options: { defaultValue: 'Default' }, text: 'Default' },
    { key: 'test', options: { defaultValue: 'Default' }, text: 'Default' },
    { key: 'test', options: {}, text: 'test' },
  ])('gives "$text" for $key', ({ key, options, text }) => {
    expect(translateFromData(key, options)).toBe(text);
    expect(reports).not.toHaveBeenCalled();
  });

  it.each([
    { key: 'places.at', options: { name: 'Umaroku Station' }, text: '你在 Umaroku Station' },
    { key: 'places.at', options: { name: '海港店' }, text: '你在海港店' },
    { key: 'places.detail.closesAt', options: { time: '下午3:00' }, text: '營業至下午3:00' },
    { key: 'places.detail.closesAt', options: { time: '15:00' }, text: '營業至 15:00' },
    { key: 'sharing.alreadyHas', options: { name: 'Kenji' }, text: 'Kenji 已經擁有了' },
    { key: 'offer.time.expiresOn', options: { date: '12月25日' }, text: '有效至12月25日' },
  ])('writes "$text" in Chinese', async ({ key, options, text }) => {
    await globalI18nManager.changeLanguage('zh-Hant');
    expect(translateFromData(key, options)).toBe(text);
    await globalI18nManager.changeLanguage('en');
  });

  it('reports a missing text once', () => {
    expect([translateFromData('test.none'), translateFromData('test.none')]).toEqual(['test.none', 'test.none']);
    expect(reports).toHaveBeenCalledTimes(1);
    expect(reports).toHaveBeenCalledWith({
      type: 'missing_translation',
      error: 'Missing translation: test.none',
      key: 'test.none',
      language: 'en',
      namespace: 'translation',
    });
    expect(missingTranslationTracker.isMissing('test.none', 'en')).toBe(true);
  });

  it('forgets the oldest of too many missing texts', () => {
    missingTranslationTracker.clear();
    for (let index = 0; index <= 200; index += 1) translateFromData(`test.none${index}`);
    expect(missingTranslationTracker.getStats()).toMatchObject({ totalMissing: 200, byLanguage: { en: 200 } });
    expect(missingTranslationTracker.isMissing('test.none0', 'en')).toBe(false);
  });

  it('knows which texts there are', () => {
    expect(hasTranslation('buttons.ok')).toBe(true);
    for (const [key, ns] of [['buttons.none'], ['buttons'], ['x.y', 'common']]) {
      expect(hasTranslation(key ?? '', ns)).toBe(false);
    }
  });

  it('translates labels that arrive as data', () => {
    expect(translateDataLabel(translateFromData, 'bag.fee', 'Delivery-Fee 2')).toBe('Delivery');
    expect(translateDataLabel(translateFromData, 'bag.fee', 'Bottle deposit')).toBe('Bottle deposit');
    expect(translateDataLabel(translateFromData, 'bag.fee', '  ')).toBe('  ');
  });
});
