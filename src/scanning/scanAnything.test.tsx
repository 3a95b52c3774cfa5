import { act, screen } from '@testing-library/react-native';
import { openWallet } from '@/actions/testing/wallet';
import type { ActionResult } from '@/actions/types';
import { AppError } from '@/core/errors/appError';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, getPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { until } from '@/core/testing/until';
import { selectLocks } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { standIns } from '@/platform/standIns';
import { draw } from '@/shared/ui/testing/draw';
import { drawBarcode } from './drawing/drawBarcode';
import { encodePayload } from './ownCodes';
import { scanAnything } from './scanAnything';
import { photograph, toPixels } from './testing/photograph';

const run = jest.fn<Promise<ActionResult>, [string, object]>();
const done: ActionResult = { success: true, uiActions: [] };
const OWN = `https://code.orvik.example/door?q=${encodePayload({ object: 'location', action: 'checkin', data: {} })}`;

beforeEach(async () => {
  await globalI18nManager.init();
  run.mockReset().mockResolvedValue(done);
  const services = {
    permissionRepository: { checkPermission: async () => ({ status: 'allowed' }) },
    placeRepository: { findById: async () => ({ name: 'Umaroku Bugis' }) },
    orvikCodeService: { run },
  };
  setPartyServices(services as unknown as PartyServices);
  draw(null, { database: await openTestDatabase() });
});
afterEach(() => {
  clearPartyServices();
  standIns.reset();
});

async function scan(value = OWN): Promise<void> {
  const picture = toPixels(photograph(await drawBarcode({ type: 'QRCODE', value }), 'QRCODE'));
  const { scanned } = await act(async () => ({ scanned: scanAnything() }));
  await screen.findByText('Point the camera at a code');
  await act(async () => standIns.pointCameraAt(picture));
  await act(() => scanned);
}

it('does what the code is for, before anything else may pop up', async () => {
  run.mockImplementation(async () => {
    expect(selectLocks(store.getState())).toEqual(['*']);
    return done;
  });
  await scan();
  expect(run).toHaveBeenCalledWith(OWN, {
    decoded: expect.objectContaining({ id: 'door', encoded: true }),
    way: 'scan',
  });
  expect(selectLocks(store.getState())).toEqual([]);
});

it.each([
  ['leaves it to a ticket that comes up to say where the person is', { ticketIds: ['seat'] }, 0],
  ['tells who was checked in where they are', undefined, 1],
])('%s', async (_what, data, count) => {
  run.mockImplementation(async () => {
    globalEventEmitter.emit(Events.LOCATION_SPOT_CHECK_IN, { place: { id: 'p1' }, card: { id: 'c1' } });
    return { ...done, data };
  });
  await scan();
  expect(screen.queryAllByText("You're at Umaroku Bugis")).toHaveLength(count);
});

it.each([
  ['closed what the code opened', { error: { code: 'CANCELLED' } }],
  ['said no to what it asks of the phone', { error: { code: 'PERMISSION_BLOCKED' }, data: { dismissed: true } }],
  ['read there that they could not pay', { data: { status: 'failed' } }],
])('tells nothing to somebody who has %s', async (_what, result) => {
  run.mockResolvedValue({ success: false, uiActions: [], ...result } as never);
  await scan();
  expect(screen.queryByText(/^(Something|You couldn't)/)).toBeNull();
});

it('says that a place takes nobody in', async () => {
  run.mockResolvedValue({ success: false, error: { code: 'INVALID_PLACE' }, uiActions: [] } as never);
  await scan();
  expect(await screen.findByText("You couldn't be checked in. Please try again.")).toBeTruthy();
});

it('says why a code leads nowhere', async () => {
  run.mockRejectedValue(new AppError({ code: 'action_used' }));
  await scan();
  expect(await screen.findByText('This has already been used.')).toBeTruthy();
});

describe("a brand's card that is scanned", () => {
  const lead = async (value: string, origin = {}) => {
    const { addCard, addMaster, bus, database, heard, services } = await openWallet();
    const ofNumbers = (first: string) => ({ barcodePatterns: ['\\d{8}'], numberPatterns: [`^${first}`] });
    addMaster('held', ofNumbers('7'));
    addMaster('tea', { ...ofNumbers('8'), features: { managed: false } });
    for (const id of ['one', 'other']) addMaster(id, ofNumbers('9'));
    addCard('card', 'held');
    const { personService, cardRepository } = services;
    const cardMasterRepository = { findVisible: async () => [...database.objects('CardMaster')] };
    const more = { personService, cardRepository, cardMasterRepository, eventEmitter: bus };
    setPartyServices({ ...getPartyServices(), ...more } as unknown as PartyServices);

    const picture = toPixels(photograph(await drawBarcode({ type: 'QRCODE', value }), 'QRCODE'));
    const { scanned } = await act(async () => ({ scanned: scanAnything({}, origin) }));
    await screen.findByText('Point the camera at a code');
    await act(async () => standIns.pointCameraAt(picture));
    await act(() => until(() => heard(Events.NAVIGATION_REQUESTED).length + standIns.shownAlerts.length > 0));
    if (standIns.shownAlerts.length > 0) standIns.pressAlertButton('OK');
    await act(() => scanned);
    return JSON.stringify(heard(Events.NAVIGATION_REQUESTED));
  };

  it.each([
    { why: 'the one they have', value: '71234567', to: '"cardId":"card"' },
    { why: 'where they can add it', value: 'M-81234567', to: '"masterId":"tea"' },
    { why: 'nowhere when it could be of several', value: '91234567', to: '[]' },
    { why: 'nowhere when it is of none', value: '61234567', to: '[]' },
    {
      why: 'nowhere from within a card',
      value: '71234567',
      origin: { cardContext: { id: 'x', masterId: 'x' } },
      to: '[]',
    },
  ])('leads to $why', async ({ value, origin, to }) => {
    expect(await lead(value, origin)).toContain(to);
  });
});

it('tells the next person nothing', async () => {
  run.mockImplementation(async () => {
    clearPartyServices();
    throw new AppError({ code: 'action_has_expired' });
  });
  await scan();
  expect(screen.queryByText('This has expired.')).toBeNull();
});
