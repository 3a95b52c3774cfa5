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

it.each([
  { length: 100, message: 'x'.repeat(100) },
  { length: 101, message: `${'x'.repeat(100)}…` },
])('shows a text of $length letters, and copies all of it', async ({ length, message }) => {
  const outcome = handleGenericScanFallback({ type: 'CODE128', value: 'x'.repeat(length) });
  await until(() => standIns.shownAlerts.length > 0);
  expect(standIns.shownAlerts[0]).toMatchObject({ title: 'Barcode', message });
  standIns.pressAlertButton('Copy');
  expect(await outcome).toBe('shown-dialog');
  expect(await clipboard.read()).toHaveLength(length);
});
