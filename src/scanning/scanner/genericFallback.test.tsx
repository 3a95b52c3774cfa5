import { globalI18nManager } from '@/core/i18n/manager';
import { until } from '@/core/testing/until';
import { clipboard } from '@/platform/clipboard';
import { standIns } from '@/platform/standIns';
import { handleGenericScanFallback } from './genericFallback';

beforeEach(() => globalI18nManager.init());
afterEach(() => standIns.reset());

it.each([
  { value: ' umaroku.example/menu ', opened: 'https://umaroku.example/menu' },
  { value: 'http://umaroku.example', opened: 'http://umaroku.example/' },
])('opens $value', async ({ value, opened }) => {
  expect(await handleGenericScanFallback({ type: 'QRCODE', value })).toBe('opened-url');
  expect(standIns.openedLinks).toEqual([opened]);
});

it('quotes any other text on one line, and copies all of it', async () => {
  const value = `Your account is locked\n\n\n${'x'.repeat(100)}`;
  const outcome = handleGenericScanFallback({ type: 'CODE128', value });
  await until(() => standIns.shownAlerts.length > 0);
  expect(standIns.shownAlerts[0]).toMatchObject({
    title: 'Barcode',
    message: `“Your account is locked ${'x'.repeat(76)}…”`,
  });
  standIns.pressAlertButton('Copy');
  expect(await outcome).toBe('shown-dialog');
  expect(await clipboard.read()).toBe(value);
});
