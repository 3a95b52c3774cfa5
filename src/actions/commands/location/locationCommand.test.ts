import { Events } from '@/core/events/catalogue';
import type { PermissionStatus } from '@/core/permissions/vocabulary';
import type { Place } from '@/data/records/places/place';
import { LocationService } from '@/location/locationService';
import { disposeNavigationService } from '@/location/navigation';
import { createProviderRegistryManager } from '@/location/providers/registry/registryManager';
import { refuse } from '@/location/spots/checkInResult';
import type { Spot, SpotSession } from '@/location/spots/types';
import { standIns } from '@/platform/standIns';
import { runCommand } from '../../testing/runCommand';
import { openWallet, type TestWallet } from '../../testing/wallet';
import { LocationActionCommand } from './locationCommand';
import type { LocationCommandServices } from './services';

const HERE = { lat: 1.3, lng: 103.8 };
/** Metres to the north. */
const north = (metres: number) => ({ lat: HERE.lat + metres / 111_195, lng: HERE.lng });

let wallet: TestWallet;
let command: LocationActionCommand;
const locationService = new LocationService();
const readPosition = jest.spyOn(locationService, 'getCurrentPosition');
const checkIn = jest.fn<ReturnType<LocationCommandServices['spotSessionManager']['checkIn']>, [unknown, object]>();
const checkOut = jest.fn(() => ({ success: true, errors: [] }));
const checkPermission = jest.fn<Promise<{ status: PermissionStatus }>, []>();
/** The brand's own. */
const getPlacesForCard = async () => [...wallet.database.objects<Place>('Place').filtered('id == $0', 'near')];
let sessions: SpotSession[];

beforeEach(async () => {
  readPosition.mockReset().mockResolvedValue(HERE);
  checkOut.mockClear();
  checkIn.mockReset().mockImplementation(async (spot) => ({ ...refuse([]), success: true, spot: spot as Spot }));
  sessions = [];
  wallet = await openWallet();
  wallet.addCard('c1', 'cafe');
  const { services, database } = wallet;
  command = new LocationActionCommand(() => ({
    ...services,
    locationService,
    registryManager: createProviderRegistryManager(),
    permissionRepository: { checkPermission },
    placeListService: { getPlacesForCard },
    placeRepository: {
      ...services.placeRepository,
      find: async () => [...database.objects('Place')] as never,
    },
    spotSessionManager: {
      checkIn,
      checkOut,
      getActiveSession: async () => sessions[0],
      getActiveSessionsByCard: async () => sessions,
      getShiftSession: () => null,
    },
  }));
});
afterEach(() => {
  disposeNavigationService();
  standIns.reset();
});

const onCard = { cardId: 'c1', cardMasterId: 'cafe' };

describe('checking in', () => {
  beforeEach(() => wallet.addPlace('p1', { name: 'Harbour' }));

  it.each([
    [{ position: [103.8, 1.35] }, { coordinates: { lng: 103.8, lat: 1.35 }, ttl: 60, radius: 100, name: 'Harbour' }],
    [
      { position: [{ key: 'Table', value: '12' }], ttl: 5 },
      { position: [{ key: 'Table', value: '12' }], ttl: 5 },
    ],
    [
      { position: '[{"key":"Table","value":"12"}]', ttl: '30', name: '12' },
      { position: [{ key: 'Table', value: '12' }], ttl: 30, name: '12' },
    ],
  ])('takes a spot as %j', async (spot, expected) => {
    const result = await runCommand(command, 'setspot', { spot: { placeId: 'p1', ...spot } }, onCard);
    expect(result).toMatchObject({ success: true, data: { action: 'checkin', checkedIn: true, place: { id: 'p1' } } });
    expect(checkIn).toHaveBeenCalledWith(expect.objectContaining(expected), expect.objectContaining({ cardId: 'c1' }));
    expect(wallet.heard(Events.WIDGET_CHECKIN)).toMatchObject([{ cardId: 'c1', spot: expected }]);
  });

  it('takes what an earlier action has read off a tag, which arrives as text', async () => {
    const data = { spot: '{"placeId":"p1","ttl":45}', fulfillments: '["dinein"]', cardMasterIds: '["cafe"]' };
    await runCommand(command, 'checkin', data, onCard);
    const named = ['cafe'];
    const options = {
      cardId: 'c1',
      fulfillments: ['dinein'],
      admittedMasterIds: named,
      sessionOptions: { cardMasterIds: named },
    };
    expect(checkIn).toHaveBeenCalledWith(expect.objectContaining({ placeId: 'p1', ttl: 45 }), options);
  });

  it('fails when the spot refuses, and nobody hears of it', async () => {
    const errors = [{ code: 'PLACE_CLOSED', message: 'Closed' }];
    checkIn.mockResolvedValueOnce(refuse(errors));
    expect(await runCommand(command, 'checkin', { placeId: 'p1' }, onCard)).toMatchObject({
      success: false,
      error: { code: 'CHECKIN_ERROR', message: 'Check-in failed: Closed' },
    });
    expect(wallet.heard(Events.WIDGET_CHECKIN)).toEqual([]);
  });

  it('needs no card', async () => {
    expect(await runCommand(command, 'checkin', { placeId: 'p1' })).toMatchObject({ data: { checkedIn: true } });
    expect(checkIn).not.toHaveBeenCalled();
  });

  it.each([
    [{}, 'MISSING_PLACE_ID'],
    [{ placeId: 'nowhere' }, 'INVALID_PLACE'],
  ])('refuses %j', async (data, code) => {
    expect(await runCommand(command, 'checkin', data, onCard)).toMatchObject({ error: { code } });
  });
});

it('checks out of the place that is named, or of all', async () => {
  sessions = ['p1', 'p2'].map((placeId) => ({ placeId, sessionId: `s-${placeId}` }) as SpotSession);
  await runCommand(command, 'removespot', { placeId: 'p2' }, onCard);
  await runCommand(command, 'removespot', { manual: false }, onCard);
  expect(checkOut.mock.calls).toEqual([
    ['s-p2', true],
    ['s-p1', false],
    ['s-p2', false],
  ]);
  expect(await runCommand(command, 'removespot', { placeId: 'p3' }, onCard)).toMatchObject({
    error: { code: 'PLACE_NOT_FOUND' },
  });
});

it('finds the nearest places, none of them where nobody knows', async () => {
  wallet.addPlace('far', north(900));
  wallet.addPlace('near', north(100));
  wallet.addPlace('mine', { ...north(200), cardId: 'c1' });
  wallet.addPlace('theirs', { ...north(50), cardId: 'c2' });
  wallet.addPlace('unknown');
  const found = async (data: object) => (await runCommand(command, 'nearestplaces', { cardId: 'c1', ...data })).data;
  const places = [{ place: { id: 'near' } }, { place: { id: 'mine' } }];
  expect(await found({ radius: 500 })).toMatchObject({ places });
  expect(await found({ radius: 5000, limit: 1 })).toMatchObject({ places: places.slice(0, 1) });
  expect(await found({})).toMatchObject({ places: places[0] });
  const asked = { ...onCard, asker: { page: 'cafe' } };
  const { data: told } = await runCommand(command, 'nearestplaces', { radius: 500 }, asked);
  expect(told).toMatchObject({ places: places.slice(0, 1) });
});

it('looks up a few addresses a minute for pages, and all that the app asks for', async () => {
  const lookUp = jest.spyOn(locationService, 'reverseGeocode').mockResolvedValue([]);
  const asked = { ...onCard, asker: { page: 'cafe' } };
  for (const context of [...Array(6).fill(asked), onCard]) {
    await runCommand(command, 'position', { address: '1 Quay' }, context);
  }
  expect(lookUp).toHaveBeenCalledTimes(6);
});

it('estimates a way from where it begins', async () => {
  const { lat, lng } = north(1400);
  const estimate = async (data: object) =>
    (await runCommand(command, 'duration', { to: `${lat}, ${lng}`, ...data })).data;
  expect(await estimate({ mode: 'walking' })).toMatchObject({ eta: { duration: 1000, transportMode: 'walking' } });
  expect(await estimate({ mode: 'walking', from: north(700) })).toMatchObject({ eta: { duration: 500 } });
});

it('tells when the phone does not know where it is', async () => {
  readPosition.mockRejectedValue(new Error('Denied'));
  for (const action of ['current', 'nearestplaces', 'address']) {
    expect(await runCommand(command, action)).toMatchObject({ success: false, error: { code: 'permission_denied' } });
  }
});

it('opens the way in a map app, and refuses what is no position', async () => {
  expect(await runCommand(command, 'navigate', { to: '1.3521, 103.8198' })).toMatchObject({ success: true });
  expect(standIns.openedLinks).toHaveLength(1);
  const { error } = await runCommand(command, 'navigate', { to: 'home' });
  expect(error?.message).toBe('Navigation failed: Invalid coordinate format: home. Use "lat,lng" format');
});

it('says before a run that it needs to know where the phone is', async () => {
  const check = async (action: string) => {
    const { isValid, errors, warnings } = await command.validate({ object: 'location', action, data: {} });
    return [isValid, [...errors, ...warnings].map(({ message }) => message)];
  };
  const noPlace = 'Place ID is required for presence check';
  checkPermission.mockResolvedValueOnce({ status: 'denied' }).mockResolvedValueOnce({ status: 'allowed' });
  expect(await check('at')).toEqual([false, ['Location permission required for at', noPlace]]);
  expect(await check('current')).toEqual([true, []]);
  checkPermission.mockRejectedValueOnce(new Error('No answer'));
  expect(await check('current')).toEqual([true, ['Could not verify location permission']]);
  expect(await check('currentspot')).toEqual([true, []]);
});
