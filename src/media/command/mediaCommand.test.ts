import { runCommand } from '@/actions/testing/runCommand';
import { openWallet } from '@/actions/testing/wallet';
import type { ActionContext } from '@/actions/types';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getText } from '@/core/util/objects';
import { standIns } from '@/platform/standIns';
import { showBarcodeModal } from '@/scanning/barcodeSheet';
import { decodePayload, isOrvikCode } from '@/scanning/ownCodes';
import { showScanner } from '@/scanning/showScanner';
import { MediaActionCommand } from './mediaCommand';
import { takeOnePhoto } from './photos';

jest.mock('@/scanning/showScanner', () => ({ showScanner: jest.fn() }));
jest.mock('@/scanning/barcodeSheet', () => ({ showBarcodeModal: jest.fn(async () => undefined) }));
jest.mock('./photos', () => ({ takeOnePhoto: jest.fn(async () => null), choosePhotos: jest.fn(async () => []) }));

const scanner = jest.mocked(showScanner);
const sheet = jest.mocked(showBarcodeModal);
const orvikCodeService = { handle: jest.fn(async () => true) };
const permissionRepository = { requestPermission: jest.fn(async () => true) };
let published: unknown[];
let bus: EventBus;
let command: MediaActionCommand;

beforeEach(async () => {
  jest.clearAllMocks();
  const { services, ...wallet } = await openWallet();
  bus = wallet.bus;
  wallet.addMaster('cafe', { name: 'Café' });
  published = [];
  for (const name of ['opened', 'closed']) bus.on(name, (data: unknown) => published.push([name, data]));
  command = new MediaActionCommand(() => ({ ...services, orvikCodeService, permissionRepository }) as never);
});
afterEach(() => standIns.reset());

const CODE = { type: 'QRCODE', value: 'https://code.orvik.example/t12', rawValue: '', format: 'qr' } as const;
const decoded = { id: 't12', payload: {}, params: {}, remote: true } as const;
const EVENTS = { onOpenEventId: 'opened', onCloseEventId: 'closed', merchantId: 'm1' };

it('scans, carries out a code of ours, and tells when the scanner opens and closes', async () => {
  scanner.mockResolvedValue({ barcode: { ...CODE, decoded }, cancelled: false });
  const barcodeTypes = ['qr', 'ean_13', 'nonsense'];
  expect(await runCommand(command, 'scan', { barcodeTypes, ...EVENTS })).toMatchObject({
    success: true,
    value: CODE.value,
  });
  expect(scanner).toHaveBeenCalledWith({ barcodeTypes: ['QRCODE', 'EAN13'], description: undefined });
  expect(orvikCodeService.handle).toHaveBeenCalledWith(CODE.value, { decoded, way: 'scan' });
  expect(published).toMatchObject([
    ['opened', { merchantId: 'm1' }],
    ['closed', { merchantId: 'm1' }],
  ]);
  await runCommand(command, 'scan', { decode: false });
  expect(orvikCodeService.handle).toHaveBeenCalledTimes(1);

  const signOut = jest.fn();
  bus.on(Events.AUTH_USER_LOGOUT, signOut);
  await runCommand(command, 'scan', { onOpenEventId: Events.AUTH_USER_LOGOUT });
  expect(signOut).not.toHaveBeenCalled();
});

it.each([
  {
    why: 'thought better of it',
    ended: { barcode: null, cancelled: true } as const,
    answer: { success: true, value: null },
  },
  {
    why: 'has no camera',
    ended: { barcode: null, cancelled: false, error: new Error('In use') } as const,
    answer: { success: false, error: { code: 'EXECUTION_ERROR', message: 'In use' } },
  },
])('answers for somebody who $why, and says that the scanner is closed', async ({ ended, answer }) => {
  scanner.mockResolvedValue(ended);
  expect(await runCommand(command, 'scan', EVENTS)).toMatchObject(answer);
  expect(published).toHaveLength(2);
});

it.each([
  ['as it is', (payload: object) => payload],
  ['as links write it', (payload: object) => JSON.stringify(payload)],
])(
  'shows an object, given %s, as a link of ours that runs out, and never one in the name of the product',
  async (_how, write) => {
    const payload = { object: 'interact', action: 'toast' };
    await runCommand(command, 'barcode', { payload: write(payload), title: '{{nobody}}', host: 'evil.example' });
    const link = sheet.mock.calls[0]?.[0].barcode ?? '';
    expect(isOrvikCode(link)).toBe(true);
    const sent = decodePayload(new URL(link).searchParams.get('q') ?? '');
    expect(sent).toMatchObject({ object: 'media', action: 'barcode', data: payload });
    expect((sent.endTime?.getTime() ?? 0) - Date.now()).toBeGreaterThan(30_000);
    expect(sheet.mock.calls[0]?.[0].title).toBeUndefined();
    await runCommand(command, 'barcode', { payload: '4006381333931', barcodeType: 'ean13' });
    expect(sheet).toHaveBeenLastCalledWith(expect.objectContaining({ barcode: '4006381333931', barcodeType: 'EAN13' }));
  },
);

it('keeps an event in the calendar until it is taken out', async () => {
  const details = { startDate: '2026-03-01T18:00:00Z', endDate: '2026-03-01T20:00:00Z' };
  const added = await runCommand(command, 'addcalendar', {
    title: 'Gala',
    details: { ...details, calendarId: 'other' },
  });
  expect(added).toMatchObject({ success: true, data: { event: { title: 'Gala' } } });
  const id = getText(added.data, 'event.id');
  expect(await runCommand(command, 'getcalendar', { id })).toMatchObject({ data: { event: { title: 'Gala' } } });
  expect(await runCommand(command, 'removecalendar', { id })).toMatchObject({ data: { removed: true } });
  expect(await runCommand(command, 'removecalendar', { id })).toMatchObject({ error: { code: 'FAILED' } });
  permissionRepository.requestPermission.mockResolvedValueOnce(false);
  const refused = await runCommand(command, 'addcalendar', { title: 'Gala', details });
  expect(refused).toMatchObject({ success: false, error: { code: 'NO_PERMISSION' } });
  expect(standIns.calendarEvents()).toEqual([]);
});

it('writes for codes no more than the person was asked about, and for a page whose event it is', async () => {
  const details = { startDate: '2026-03-01T18:00:00Z', notes: 'Call 0900', url: 'https://a.test' };
  bus.on<string>(Events.UI_DIALOG_SHOW, (request) =>
    (request as { onResult(answer: object): void }).onResult({ buttonIndex: 1 }),
  );
  for (const asker of [{ open: 'code' }, { page: 'cafe' }] as const) {
    await runCommand(command, 'addcalendar', { title: 'Gala', details }, { asker });
  }
  expect(standIns.calendarEvents()).toMatchObject([
    { title: 'Gala', notes: '', url: undefined },
    { title: 'Café: Gala', notes: 'Call 0900' },
  ]);
});

it('asks before a page adds more than a few events', async () => {
  const refuse = jest.fn((request: unknown) =>
    (request as { onResult(answer: object): void }).onResult({ buttonIndex: 0 }),
  );
  bus.on<string>(Events.UI_DIALOG_SHOW, refuse);
  const details = { startDate: '2026-03-01T18:00:00Z', recurrenceRule: { frequency: 'daily' } };
  for (let count = 0; count < 12; count += 1)
    await runCommand(command, 'addcalendar', { title: 'Gala', details }, { asker: { page: 'bank' } });
  expect(standIns.calendarEvents()).toHaveLength(10);
  expect(refuse).toHaveBeenCalledTimes(2);
});

it('shows and removes for others only the events that their own brand has added', async () => {
  const add = async (context: ActionContext) => {
    const details = { startDate: '2026-03-01T18:00:00Z' };
    return getText((await runCommand(command, 'addcalendar', { title: 'Visit', details }, context)).data, 'event.id');
  };
  const [own, others] = [await add({ asker: { page: 'cafe' } }), await add({})];
  for (const [id, asker, code] of [
    [own, { page: 'cafe' }, undefined],
    [own, { page: 'bank' }, 'no_permission'],
    [others, { page: 'cafe' }, 'no_permission'],
    [own, { open: 'code' }, 'no_permission'],
  ] as const) {
    expect([asker, (await runCommand(command, 'getcalendar', { id }, { asker })).error?.code]).toEqual([asker, code]);
  }
});

it('answers for photos that were not taken', async () => {
  expect(await runCommand(command, 'takephoto')).toMatchObject({ error: { code: 'CANCELLED' } });
  expect(await runCommand(command, 'choosephoto')).toMatchObject({ error: { code: 'CANCELLED' } });
  jest.mocked(takeOnePhoto).mockRejectedValueOnce(new Error('No camera'));
  expect(await runCommand(command, 'takephoto')).toMatchObject({
    error: { code: 'PHOTO_FAILED', message: 'No camera' },
  });
});
