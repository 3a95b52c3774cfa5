import { createNavigationContainerRef, NavigationContainer, type ParamListBase } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, renderHook, screen } from '@testing-library/react-native';
import { createRef } from 'react';
import { app } from '@/core/device/deviceFacts';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { getCountry, setResidenceCountry } from '@/core/locale/locale';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { until } from '@/core/testing/until';
import type { Row } from '@/data/records/base/rows';
import { PlaceModel } from '@/data/records/places/place';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { GeocodedAddress } from '@/location/geocoding/types';
import { disposeNavigationService } from '@/location/navigation';
import type { Database } from '@/platform/database/types';
import { permissions } from '@/platform/permissions';
import { standIns } from '@/platform/standIns';
import { OverlayManager } from '@/shared/ui/overlays/overlayManager';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw, surroundings } from '@/shared/ui/testing/draw';
import { PlaceEditScreen } from './edit/PlaceEditScreen';
import { OpeningHoursScreen } from './hoursEditor/OpeningHoursScreen';
import { PlaceMapScreen } from './map/PlaceMapScreen';
import { PlaceEditForm, type PlaceFormHandle } from './PlaceEditForm';
import { PlaceListHeader } from './PlaceListHeader';
import { createPlaceRepositoryService, type PlaceRepositoryService } from './placeRepository';
import { usePlaces } from './usePlaces';

const Stack = createNativeStackNavigator();
const container = createNavigationContainerRef<ParamListBase>();
const HERE = { lat: 1.3, lng: 103.8, timestamp: Date.now() };
const ADDRESS = { id: 'a', type: 'store', house: '12', street: 'Tiong Bahru Walk', city: 'Singapore', country: 'SG' };
const NEIGHBOUR = { house: '1', street: 'Neighbour Street', city: 'Singapore', country: 'SG' };

let database: Database;
let places: PlaceRepositoryService;
let stores: string[];
/** Answers the address of a position, as late as the test wants. */
/** Answers the positions of an address. */
let lookUp: jest.Mock<Promise<object[]>, [string]>;
let geocode: jest.Mock<Promise<GeocodedAddress>, [{ lat: number }]>;

beforeEach(async () => {
  // Whoever opens the editor is told what it saved by a function among its parameters.
  jest.spyOn(console, 'warn').mockImplementation((text) => expect(text).toContain('Non-serializable'));
  await globalI18nManager.init();
  database = await openTestDatabase();
  places = createPlaceRepositoryService(globalEventEmitter, database);
  stores = [];
  lookUp = jest.fn<Promise<object[]>, [string]>(async () => []);
  geocode = jest.fn<Promise<GeocodedAddress>, [{ lat: number }]>(async () => NEIGHBOUR);
  standIns.answerPermission('locationWhenInUse', 'granted');
  await permissions.request('locationWhenInUse');
  setPartyServices({
    placeRepository: places,
    placeListService: { getPlacesForCard: () => places.findByIds(stores) },
    permissionRepository: { checkPermission: async () => ({ status: 'limited' }) },
    locationService: {
      getLocationContext: () => ({ position: HERE, country: 'SG' }),
      getCurrentPosition: async () => HERE,
      geocodePosition: geocode,
      reverseGeocode: (text: string) => lookUp(text),
    },
  } as unknown as PartyServices);
});
afterEach(() => {
  disposeNavigationService();
  clearPartyServices();
  standIns.reset();
  resetGlobalThrottle();
});

const Nothing = () => null;
async function open(name: string, params: object): Promise<void> {
  draw(
    <NavigationContainer ref={container}>
      <Stack.Navigator screenOptions={{ headerShown: false }}>
        <Stack.Screen name="Card" component={Nothing} />
        <Stack.Screen name="PlaceEdit" component={PlaceEditScreen} />
        <Stack.Screen name="PlaceMap" component={PlaceMapScreen} />
        <Stack.Screen name="OpeningHours" component={OpeningHoursScreen} />
      </Stack.Navigator>
    </NavigationContainer>,
    { database },
  );
  await act(async () => container.navigate(name, params));
  await act(() => until(() => screen.queryByTestId('map') !== null || isOn('OpeningHours')));
}
const isOn = (name: string) => container.getCurrentRoute()?.name === name;
const press = (name: string | RegExp) =>
  act(async () => {
    resetGlobalThrottle();
    // The map has a pin for each row.
    const [first = screen.root] = screen.getAllByRole('button', { name });
    fireEvent.press(first);
  });
const textIn = (label: string): unknown => screen.getByLabelText(label).props.value;

const addPlace = (id: string, fields: Row = {}): void => {
  const row = { id, name: id, brand: {}, locale: {}, tags: {}, createdAt: new Date(), ...fields };
  database.write(() => PlaceModel.create(database, row));
};

async function moveMap(latitude: number): Promise<void> {
  const region = { latitude, longitude: 103.8, latitudeDelta: 0.003, longitudeDelta: 0.003 };
  const map = screen.getByTestId('map');
  await act(async () => {
    fireEvent(map, 'panDrag');
    fireEvent(map, 'regionChangeComplete', region);
    await until(() => geocode.mock.calls.some(([{ lat }]) => lat === latitude));
  });
}

describe('the editor', () => {
  it('opens a new address again as it was entered, wherever the phone is', async () => {
    const onSuccess = jest.fn();
    const value = {
      type: 'home',
      label: 'Gran',
      address: '12 Tiong Bahru Walk',
      street: 'Tiong Bahru Walk',
      country: 'SG',
    };
    await open('PlaceEdit', { placeType: 'address', value, onSuccess });
    await press('Save');
    await act(() => until(() => isOn('Card')));
    expect(onSuccess).toHaveBeenCalledWith(expect.objectContaining({ ...value, address: '12 Tiong Bahru Walk' }));
    expect(geocode).not.toHaveBeenCalled();
  });

  it.each([
    { why: 'nobody can find', known: '', position: undefined },
    { why: 'can be found', known: '5 Hill Street, Singapore', position: { lat: 2, lng: 102 } },
  ])('gives an address that $why no position but its own', async ({ known, position }) => {
    const countries = ['Singapore', 'Hong Kong'];
    lookUp.mockImplementation(async (text) => {
      if (countries.includes(text)) return [{ lat: 9, lng: 99 }];
      return text === known ? [{ lat: 2, lng: 102 }] : [];
    });
    const saved: unknown[] = [];
    const onSuccess = ({ position: at }: { position?: unknown }) => saved.push(at);
    const home = { type: 'home', address: '5 Hill Street', country: 'SG' };
    await open('PlaceEdit', { placeType: 'address', value: home, onSuccess });
    await press('Save');
    await act(() => until(() => isOn('Card')));

    // Typed at the office, whose address the form had begun with.
    await act(async () =>
      container.navigate('PlaceEdit', { placeType: 'address', value: { type: 'home' }, onSuccess }),
    );
    await act(() => until(() => String(textIn('Address')).includes('Neighbour')));
    await act(async () => fireEvent.changeText(screen.getByLabelText('Address'), '5 Hill Street'));
    await press('Save');
    await act(() => until(() => isOn('Card')));
    expect(saved).toEqual([position, position]);
  });

  it('lays a store where its typed address is, also when no suggestion was taken', async () => {
    addPlace('noodles', { cardId: 'card', custom: true, geo: { coordinates: [103.8, 1.3] }, addressList: [ADDRESS] });
    lookUp.mockImplementation(async (text) => (text.startsWith('5 Hill Street') ? [{ lat: 2, lng: 102 }] : []));
    const save = async (address: string) => {
      await open('PlaceEdit', { placeId: 'noodles' });
      await act(async () => fireEvent.changeText(screen.getByLabelText('Address'), address));
      await press('Save');
      await act(() => until(() => isOn('Card')));
      const [{ lat, lng } = {}] = await places.findByCardId('card');
      return [lat, lng];
    };
    expect(await save('Behind the market')).toEqual([1.3, 103.8]);
    expect(await save('5 Hill Street')).toEqual([2, 102]);
  });

  it('keeps a place that another phone has deleted while it was edited', async () => {
    addPlace('noodles', { cardId: 'card', custom: true, geo: { coordinates: [103.8, 1.3] }, addressList: [ADDRESS] });
    await open('PlaceEdit', { cardId: 'card', placeId: 'noodles' });
    await act(async () => fireEvent.changeText(screen.getByLabelText(/^Name of/), 'Noodle bar'));
    await act(() => places.delete('noodles'));
    await press('Save');
    await act(() => until(() => isOn('Card')));
    expect(await places.findByCardId('card')).toMatchObject([{ name: 'Noodle bar', lat: 1.3, deletedAt: null }]);
  });

  it('asks for no new place where one was deleted meanwhile', async () => {
    await open('PlaceMap', { cardId: 'card' });
    await act(async () => container.navigate('PlaceEdit', { cardId: 'card', placeId: 'noodles' }));
    await screen.findByText("This place couldn't be opened");
    expect(isOn('PlaceMap')).toBe(true);
  });

  it('takes no blanks for a name', async () => {
    await open('PlaceEdit', { cardId: 'card' });
    await act(() => until(() => String(textIn('Address')).includes('Neighbour')));
    fireEvent.changeText(screen.getByLabelText(/^Name of/), '  ');
    await press('Save');
    expect(await screen.findByText(/Please fill this in/)).toBeTruthy();
    expect([isOn('PlaceEdit'), await places.findByCardId('card')]).toEqual([true, []]);
  });

  it('offers the address under the pin, and saves it only when it was taken', async () => {
    addPlace('noodles', { cardId: 'card', custom: true, geo: { coordinates: [103.8, 1.3] }, addressList: [ADDRESS] });
    await open('PlaceEdit', { placeId: 'noodles' });
    await moveMap(1.31);
    expect(screen.getByText(/Neighbour Street/)).toBeTruthy();
    await press('Save');
    await act(() => until(() => isOn('Card')));
    const [saved] = await places.findByCardId('card');
    expect(saved).toMatchObject({ lat: 1.31, addressList: [{ house: '12', street: 'Tiong Bahru Walk' }] });
  });

  it('heeds the last of several moves, however late the first is answered', async () => {
    await open('PlaceEdit', { cardId: 'card' });
    await act(() => until(() => String(textIn('Address')).includes('Neighbour')));
    let answerFirst = (_: GeocodedAddress): void => undefined;
    geocode.mockImplementation(({ lat }) =>
      lat === 1.31
        ? new Promise((resolve) => {
            answerFirst = resolve;
          })
        : Promise.resolve({ street: 'Last Street', country: 'SG' }),
    );
    await moveMap(1.31);
    await moveMap(1.32);
    await act(() => until(() => String(textIn('Address')).includes('Last')));
    await act(async () => answerFirst({ street: 'First Street', country: 'SG' }));
    expect(textIn('Address')).toContain('Last Street');
  });

  it('adds a place once, however often it is saved while the screen goes', async () => {
    await open('PlaceEdit', { cardId: 'card' });
    // Without another below it the screen stays, as it does for a moment while it slides away.
    await act(async () => container.resetRoot({ routes: [{ name: 'PlaceEdit', params: { cardId: 'card' } }] }));
    await act(() => until(() => String(textIn('Address')).includes('Neighbour')));
    fireEvent.changeText(screen.getByLabelText(/^Name of/), 'Noodles');
    await press('Save');
    await act(async () => until(async () => (await places.findByCardId('card')).length > 0));
    await press('Save');
    expect(await places.findByCardId('card')).toHaveLength(1);
  });

  it('stays when a place was not deleted, and says so', async () => {
    addPlace('noodles', { cardId: 'card', custom: true, geo: { coordinates: [103.8, 1.3] }, addressList: [ADDRESS] });
    const onDelete = jest.fn();
    await open('PlaceEdit', { placeId: 'noodles', canDelete: true, onDelete });
    const remove = jest.spyOn(places, 'delete').mockRejectedValueOnce(new Error('full'));
    await press('Delete');
    await act(async () => void standIns.pressAlertButton('Delete'));
    await act(() => until(() => remove.mock.calls.length > 0));
    expect(await screen.findByText(/couldn't be deleted/)).toBeTruthy();
    expect([isOn('PlaceEdit'), onDelete.mock.calls]).toEqual([true, []]);
  });
});

it.each([
  { allowed: ['HK'], address: undefined, country: 'HK' },
  { allowed: undefined, address: undefined, country: 'MY' },
  { allowed: ['HK', 'MO'], address: undefined, country: undefined },
  { allowed: undefined, address: '5 Hill Street', country: undefined },
])('begins an address in $country where $allowed is allowed, and counts that as no change', (entry) => {
  setResidenceCountry('MY');
  const form = createRef<PlaceFormHandle>();
  const onValuesChange = jest.fn();
  const { address, allowed: allowedCountries, country } = entry;
  draw(
    <PlaceEditForm
      ref={form}
      placeType="address"
      defaultValues={{ address }}
      {...{ allowedCountries, onValuesChange }}
    />,
  );
  expect(onValuesChange).toHaveBeenLastCalledWith(expect.objectContaining({ country }));
  expect(form.current?.isDirty()).toBe(false);
  setResidenceCountry(null);
});

it('lets all places be shown again once the last one has closed', () => {
  const toggle = jest.fn();
  draw(<PlaceListHeader totalCount={3} openCount={0} openOnly onToggleOpenOnly={toggle} onPressClose={toggle} />);
  fireEvent.press(screen.getByRole('switch', { checked: true }));
  expect(toggle).toHaveBeenCalledTimes(1);
});

it('goes on searching a list that is narrowed down, also when its words are typed anew', () => {
  const header = (searchValue: string) => (
    <PlaceListHeader showSearch searchValue={searchValue} onSearchChange={jest.fn()} onPressClose={jest.fn()} />
  );
  jest.useFakeTimers();
  const { rerender } = draw(header('night'));
  rerender(header(''));
  act(() => jest.advanceTimersByTime(500));
  jest.useRealTimers();
  expect(screen.getByPlaceholderText('Name or address')).toBeTruthy();
});

it('opens hours with a special day that has no date', async () => {
  const onSuccess = jest.fn();
  const christmas = { date: { year: 0, month: 12, day: 25 }, periods: [] };
  await open('OpeningHours', { value: { periods: [], specific: [{ periods: [] }, christmas] }, onSuccess });
  await press('Done');
  expect(onSuccess).toHaveBeenCalledWith({ periods: [], specific: [christmas] });
});

it('says that places could not be loaded again, and forgets it once they are', async () => {
  addPlace('Mine', { cardId: 'card', custom: true });
  const { result } = renderHook(() => usePlaces('card'), { wrapper: surroundings({ database }) });
  await act(() => until(() => result.current.places?.length === 1));
  jest.spyOn(places, 'findByCardId').mockRejectedValueOnce(new Error('busy'));
  await act(() => result.current.refresh());
  expect(result.current).toMatchObject({ error: 'busy', places: [{ id: 'Mine' }] });
  expect(await screen.findByText("The places couldn't be loaded")).toBeTruthy();
  await act(() => result.current.refresh());
  expect(result.current).toMatchObject({ error: null, places: [{ id: 'Mine' }] });
});

it('keeps the hours that were entered until they are taken', async () => {
  const onSuccess = jest.fn().mockRejectedValueOnce(new Error('offline'));
  const value = { periods: [{ open: { day: 1, time: 900 }, close: { day: 1, time: 1800 } }], specific: [] };
  await open('OpeningHours', { value, onSuccess });
  await press('Done');
  expect(await screen.findByText(/couldn't be saved/)).toBeTruthy();
  expect(isOn('OpeningHours')).toBe(true);
  await press('Done');
  await act(() => until(() => isOn('Card')));
  expect(onSuccess.mock.calls).toEqual([[value], [value]]);
});

describe('the map', () => {
  beforeEach(() => {
    const at = (lat: number) => ({ geo: { coordinates: [103.8, lat] }, addressList: [ADDRESS] });
    addPlace('Harbour', at(1.301));
    addPlace('Far away', at(1.36));
    stores = ['Harbour', 'Far away'];
    addPlace('Mine', { ...at(1.305), cardId: 'card', custom: true });
  });

  it('lists what is near first, opens a place, and comes back with the way back', async () => {
    await open('PlaceMap', { cardId: 'card' });
    await act(async () => void globalEventEmitter.emit(Events.LOCATION_COUNTRY_CHANGED, { country: 'SG' }, 'test'));
    expect([screen.getByText('Places'), screen.getByText('3')]).toHaveLength(2);
    const rows = screen.getAllByText(/^(Harbour|Mine|Far away)$/).map((row) => row.props.children[0]);
    expect(rows).toEqual(['Harbour', 'Mine', 'Far away']);
    const viewed = jest.fn();
    const stop = globalEventEmitter.on(Events.PLACE_VIEW, viewed);
    await press('Mine');
    expect(screen.getByText(/12 Tiong Bahru Walk/)).toBeTruthy();
    expect(viewed).toHaveBeenCalledWith(expect.objectContaining({ id: 'Mine', cardId: 'card' }));
    stop();
    await act(async () => void standIns.pressBack());
    expect([isOn('PlaceMap'), screen.queryByText('3') !== null]).toEqual([true, true]);
  });

  it('begins with the stores of the country, however far the brand reaches', async () => {
    addPlace('Boston', { geo: { coordinates: [-71, 42.3] }, addressList: [{ ...ADDRESS, country: getCountry() }] });
    stores = ['Harbour', 'Boston', 'Far away'];
    await open('PlaceMap', { cardId: 'card' });
    const { longitude, longitudeDelta } = screen.getByTestId('map').props.initialRegion;
    expect([longitude, longitudeDelta < 1]).toEqual([-71, true]);
  });

  it("says once that Gaode's map knows little abroad, where it is the map", async () => {
    const warnings = () =>
      OverlayManager.getItems().flatMap(({ props }) => ('message' in props ? (props.message ?? []) : []));
    OverlayManager.clear();
    await open('PlaceMap', { cardId: 'card' });
    expect(warnings()).toEqual([]);
    const china = jest.replaceProperty(app, 'isCN', true);
    await act(async () => void standIns.pressBack());
    await open('PlaceMap', { cardId: 'card' });
    expect(warnings()).toEqual(['The map may be incomplete for this region.']);
    OverlayManager.clear();
    await press('Mine');
    expect(warnings()).toEqual([]);
    china.restore();
  });

  it('follows a place that is changed or deleted while it is open', async () => {
    await open('PlaceMap', { cardId: 'card', placeId: 'Mine' });
    await act(async () => {
      await places.update('Mine', { name: 'My corner' });
      await until(() => screen.queryByText('My corner') !== null);
    });
    await act(async () => {
      await places.delete('Mine');
      await until(() => screen.queryByText('2') !== null);
    });
    expect(screen.queryByText('My corner')).toBeNull();
    // Nothing is left of it that the way back would have to pass.
    await act(async () => void standIns.pressBack());
    await act(() => until(() => isOn('Card')));
  });
});
