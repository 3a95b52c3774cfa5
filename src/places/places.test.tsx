import { act, fireEvent, screen } from '@testing-library/react-native';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { until } from '@/core/testing/until';
import { getField } from '@/core/util/objects';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { draw } from '@/shared/ui/testing/draw';
import { buildWidget } from '@/widgets/testing/buildWidget';
import { OpeningHoursWidget } from './openingHoursWidget';
import { PlaceWidget } from './placeWidget';

beforeAll(() => globalI18nManager.init());
afterEach(clearPartyServices);

it('counts the stores of the card as they come, also during a count', async () => {
  let ofBrand: Array<{ id: string }> = [];
  const getPlacesForCard = jest.fn(async () => ofBrand);
  const own = [{ id: 'a' }, { id: 'gone', deletedAt: new Date() }];
  const services = { placeListService: { getPlacesForCard }, placeRepository: { findByCardId: async () => own } };
  setPartyServices(services as unknown as PartyServices);
  const param = { category: 'Clinic', plural: 'clinics' };
  const { widget, bus } = await buildWidget(PlaceWidget, { kind: 'place', param }, {});
  expect([widget.value, widget.label, widget.visible]).toEqual([1, 'Clinic', true]);

  bus.emit(Events.PLACELIST_UPDATED, {});
  ofBrand = [{ id: 'a' }, { id: 'b' }];
  bus.emit(Events.PLACELIST_UPDATED, {});
  await until(() => widget.value === 2);
  expect(widget.label).toBe('Clinics');
});

it('knows which of its stores is nearest, and what each is good for', async () => {
  const there = (id: string, lat: number, more = {}) => ({ id, lat, lng: 103.8, addressList: [], ...more });
  const ofBrand = [
    there('far', 2, { pickup: { available: true }, deliver: { available: true } }),
    there('near', 1.4, { pickup: { available: true } }),
  ];
  const own = [there('own', 1.6, { custom: true, pickup: { available: true } })];
  setPartyServices({
    placeListService: { getPlacesForCard: async () => ofBrand },
    placeRepository: { findByCardId: async () => own },
  } as unknown as PartyServices);
  let known: object | null = null;
  const locationService = { getLocationContext: () => known };
  const { widget } = await buildWidget(PlaceWidget, { kind: 'place' }, { locationService });
  const { allPlaces, officialPlaces, pickupPlaces, deliveryPlaces } = widget;
  const ids = [allPlaces, officialPlaces, pickupPlaces, deliveryPlaces].map((places) => places.map(({ id }) => id));
  expect(ids).toEqual([['far', 'near', 'own'], ['far', 'near'], ['far', 'near'], ['far']]);
  expect(widget.nearest?.id).toBe('far');
  known = { position: { lat: 1.3, lng: 103.8 } };
  expect(widget.nearest?.id).toBe('near');
  expect([35_999, 36_000].map((duration) => widget.isETATooFar({ duration }))).toEqual([false, true]);
});

describe('opening hours', () => {
  const openingHours = { periods: [{ open: { day: 1, time: '0900' }, close: { day: 1, time: '1800' } }] };
  const actions = [{ object: 'remote', action: 'api', data: { place: '{{placeId}}' } }];
  const executeMultiple = jest.fn(async () => ({ success: true, uiActions: [] }));
  const services = {
    actionService: { executeMultiple },
    placeRepository: { findById: async () => ({ openingHours }) },
  };
  const build = (more = {}, others = {}) =>
    buildWidget(OpeningHoursWidget, { kind: 'openinghours', param: { actions } }, { ...services, ...others }, more);

  it('are changed where the person is checked in, and given to the brand', async () => {
    const { widget, heard } = await build({ spot: { placeId: 'shop' } });
    await widget.onPress();
    const [request] = heard(Events.NAVIGATION_REQUESTED);
    expect(request).toMatchObject({ route: 'OpeningHours', params: { value: openingHours } });
    const onSuccess: unknown = getField(request, 'params', 'object')?.onSuccess;
    if (typeof onSuccess === 'function') await onSuccess(openingHours);
    const own = { ...actions[0], data: { place: 'shop' }, context: { asker: { page: 'm1', isKept: true } } };
    expect(executeMultiple).toHaveBeenCalledWith([own], { stopOnError: true });
    expect(heard(Events.PLACE_UPDATED)).toHaveLength(1);
    executeMultiple.mockResolvedValueOnce({ success: false, uiActions: [] });
    await expect(typeof onSuccess === 'function' && onSuccess(openingHours)).rejects.toThrow();
    expect(heard(Events.PLACE_UPDATED)).toHaveLength(1);
  });

  it.each([
    { spot: { placeId: 'shop' }, routes: ['OpeningHours'] },
    { spot: undefined, routes: [] },
  ])('open the scanner for a check-in first, and then lead to $routes', async ({ spot, routes }) => {
    const permissionRepository = { checkPermission: async () => ({ status: 'allowed' }) };
    setPartyServices({ permissionRepository } as unknown as PartyServices);
    draw(null, { database: await openTestDatabase() });
    const { widget, heard } = await build(
      {},
      { spotSessionManager: { getActiveSession: async () => spot && { spot } } },
    );
    const { pressed } = await act(async () => ({ pressed: widget.onPress() }));
    await screen.findByText('Please check in first by scanning a QR code.');
    await act(async () => fireEvent.press(screen.getByRole('button', { name: 'Close' })));
    await act(() => pressed);
    expect(heard(Events.NAVIGATION_REQUESTED)).toMatchObject(routes.map((route) => ({ route })));
  });
});
