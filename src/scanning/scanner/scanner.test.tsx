import { act, fireEvent, screen } from '@testing-library/react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { until } from '@/core/testing/until';
import { selectLocks } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { standIns } from '@/platform/standIns';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { encodePayload } from '../ownCodes';
import { showScanner } from '../showScanner';
import { holdCode } from '../testing/holdCode';

const permissions = { checkPermission: jest.fn(), requestPermission: jest.fn() };
const heard: string[] = [];
let stopHearing: () => void;

const hold = (...code: Parameters<typeof holdCode>) => act(() => holdCode(...code));

async function open(options: Parameters<typeof showScanner>[0] = {}) {
  let result: ReturnType<typeof showScanner> | undefined;
  await act(async () => {
    result = showScanner(options);
  });
  await Promise.race([result, screen.findByRole('button', { name: 'Close' })]);
  if (!result) throw new Error('Nothing opened');
  return { result };
}
const press = (name: string | RegExp) => act(async () => fireEvent.press(screen.getByRole('button', { name })));

beforeEach(async () => {
  await globalI18nManager.init();
  resetGlobalThrottle();
  permissions.checkPermission.mockReset().mockResolvedValue({ status: 'allowed' });
  permissions.requestPermission.mockReset().mockResolvedValue(false);
  setPartyServices({ permissionRepository: permissions, actionService: {} } as unknown as PartyServices);
  heard.length = 0;
  stopHearing = globalEventEmitter.on(Events.SCAN_SCANNED, (news) => heard.push(JSON.stringify(news)));
  draw(null, { database: await openTestDatabase() });
});
afterEach(() => {
  stopHearing();
  clearPartyServices();
  standIns.reset();
});

it('reads the code before the camera, and nothing interrupts meanwhile', async () => {
  const { result } = await open({ barcodeTypes: ['qr_code'] });
  expect(selectLocks(store.getState())).toEqual(['scanner']);
  await hold('EAN13', '4006381333931');
  await hold('QRCODE', 'table 12');
  const { barcode } = await act(() => result);
  expect(barcode).toMatchObject({ type: 'QRCODE', value: 'table 12', frame: { width: expect.any(Number) } });
  expect(heard).toHaveLength(1);
  expect(selectLocks(store.getState())).toEqual([]);
});

it('hands over what a code of our own stands for', async () => {
  const payload = { object: 'order', action: 'at', data: { spot: { placeId: 'p1' } } };
  const { result } = await open();
  await hold('QRCODE', `https://code.orvik.example/t?q=${encodePayload(payload)}`);
  expect((await act(() => result)).barcode?.decoded).toMatchObject({ id: 't', encoded: true, payload });
});

it('goes on after a code that can not be used, without asking about it again and again', async () => {
  const { result } = await open();
  await hold('QRCODE', 'https://code.orvik.example/t?p=torn');
  await act(() => until(() => standIns.shownAlerts.length > 0));
  await act(async () => standIns.pressAlertButton('OK'));
  await hold('QRCODE', 'table 12');
  expect((await act(() => result)).barcode?.value).toBe('table 12');
});

it('waits for the person where a code is to be confirmed', async () => {
  const { result } = await open({ enablePreview: true });
  await hold('QRCODE', 'table 12');
  await act(() => until(() => screen.queryByRole('button', { name: /table 12/ })));
  expect(heard).toHaveLength(0);
  await press(/table 12/);
  expect((await act(() => result)).barcode?.value).toBe('table 12');
});

it('refuses what its caller does not want', async () => {
  const { result } = await open({ onCodeDetected: ({ value }) => (value === 'table 12' ? false : null) });
  await hold('QRCODE', 'table 13');
  await hold('QRCODE', 'table 12');
  expect((await act(() => result)).barcode?.value).toBe('table 12');
  expect(heard).toHaveLength(1);
});

it.each([
  { way: 'its button', close: () => press('Close') },
  { way: 'the way back', close: () => act(async () => standIns.pressBack()) },
])('ends without a code by $way', async ({ close }) => {
  const { result } = await open();
  await close();
  expect(await result).toEqual({ barcode: null, cancelled: true });
  expect(selectLocks(store.getState())).toEqual([]);
});

it('ends, and says why, when the camera may not be used', async () => {
  permissions.checkPermission.mockResolvedValue({ status: 'blocked' });
  const { result } = await open();
  expect(await result).toMatchObject({ cancelled: true });
  await act(() => until(() => standIns.shownAlerts.length > 0));
  expect(standIns.shownAlerts[0]).toMatchObject({ title: 'Access to the camera is off' });
});

it('says once that the camera fails, however often it does', async () => {
  const { result } = await open();
  await act(async () => {
    standIns.failCamera();
    standIns.failCamera();
  });
  expect(standIns.shownAlerts).toHaveLength(1);
  await act(async () => standIns.pressAlertButton('Cancel'));
  expect(await result).toEqual({ barcode: null, cancelled: true });
});

it('says that there is no camera before it asks for a picture', async () => {
  standIns.setCamera(false);
  const { result } = await open();
  expect(await screen.findByText('No camera found')).toBeTruthy();
  await press('Open Photos');
  expect(await result).toEqual({ barcode: null, cancelled: true });
});
