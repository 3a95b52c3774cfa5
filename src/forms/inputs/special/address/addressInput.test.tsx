import { act, fireEvent, screen } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { Form } from '@/forms/Form';
import { OrvikField } from '@/forms/fields/OrvikField';
import type { AddressConfig } from '@/forms/inputs/kit/inputConfigs';
import type { PlaceDetails } from '@/location/geocoding/types';
import { draw } from '@/shared/ui/testing/draw';
import { AddressAutocompleteInput } from './AddressAutocompleteInput';
import type { AddressSearch } from './addressSearch';

const HILL = { street: 'Hill Street', house: '5', city: 'Singapore', country: 'SG', postCode: '179369' };
const suggestion = (id: string) => ({ id, description: `${id}, Singapore`, provider: 'here', metadata: { key: id } });

const autocomplete = jest.fn<ReturnType<AddressSearch['autocomplete']>, Parameters<AddressSearch['autocomplete']>>();
const getPlaceDetails = jest.fn<Promise<PlaceDetails>, Parameters<AddressSearch['getPlaceDetails']>>();
let sessions = 0;
const SEARCH: AddressSearch = {
  autocomplete,
  getPlaceDetails,
  generateSessionToken: () => `session ${++sessions}`,
  preprocessSuggestions: (given) => [...given],
};

beforeAll(async () => {
  await globalI18nManager.init();
  setPartyServices({ locationService: SEARCH } as unknown as PartyServices);
});
afterAll(clearPartyServices);
beforeEach(() => {
  jest.useFakeTimers();
  sessions = 0;
  autocomplete.mockReset().mockResolvedValue([suggestion('Hill Street'), suggestion('Hilltop')]);
  getPlaceDetails.mockReset().mockResolvedValue(HILL);
});
afterEach(() => jest.useRealTimers());

function show(addressConfig: AddressConfig = {}, address = '') {
  draw(
    <Form defaultValues={{ address, code: '', label: 'Home' }} formOptions={{ mode: 'onTouched' }}>
      <OrvikField name="address" type="address" label="Address" inputConfigs={{ addressConfig }} />
      <OrvikField name="code" label="Code" required />
      <OrvikField name="label" label="Label" />
    </Form>,
  );
}
const field = (label = 'Address') => screen.getByLabelText(label);
const pass = (milliseconds: number) => act(() => jest.advanceTimersByTimeAsync(milliseconds));
async function typeAndWait(text: string) {
  fireEvent(field(), 'focus');
  fireEvent.changeText(field(), text);
  await pass(1000);
}
const choose = (name: string) => fireEvent.press(screen.getByRole('button', { name }));

it('asks once for what was typed, and not for what stood there', async () => {
  show({ language: 'ms' }, 'Old Road');
  fireEvent(field(), 'focus');
  await pass(2000);
  expect(autocomplete).not.toHaveBeenCalled();
  for (const text of ['H', 'Hi', 'Hil']) fireEvent.changeText(field(), text);
  await pass(1000);
  expect(autocomplete.mock.calls).toEqual([['Hil', 'session 1', expect.objectContaining({ language: 'ms' })]]);
});

it('fills the fields of the form from the chosen address, until another one is typed', async () => {
  show({ fieldMappings: { postCode: 'code', city: { field: 'label', onlyIfEmpty: true, keepOnManualEdit: true } } });
  await typeAndWait('Hil');
  choose('Hill Street');
  await pass(0);
  expect(getPlaceDetails).toHaveBeenCalledWith(
    'Hill Street',
    'session 1',
    expect.objectContaining({ key: 'Hill Street' }),
  );
  expect(field().props.value).toContain('Hill Street');
  expect([field('Code').props.value, field('Label').props.value]).toEqual(['179369', 'Home']);
  await pass(2000);
  expect(autocomplete).toHaveBeenCalledTimes(1);
  await typeAndWait('Har');
  expect([field('Code').props.value, field('Label').props.value]).toEqual(['', 'Home']);
  expect(autocomplete).toHaveBeenLastCalledWith('Har', 'session 2', expect.anything());
});

it('no longer calls missing what comes with the chosen address', async () => {
  show({ fieldMappings: { postCode: 'code' } });
  await act(async () => void fireEvent(field('Code'), 'blur'));
  expect(screen.getByText('Please fill this in')).toBeVisible();
  await typeAndWait('Hil');
  choose('Hill Street');
  await pass(0);
  expect(screen.queryByText('Please fill this in')).toBeNull();
});

it('keeps what the person types while a chosen address is on its way', async () => {
  show();
  await typeAndWait('Hil');
  getPlaceDetails.mockImplementation(() => new Promise((resolve) => setTimeout(() => resolve(HILL), 500)));
  choose('Hill Street');
  fireEvent.changeText(field(), 'Hilltop 7');
  await pass(600);
  expect(field().props.value).toBe('Hilltop 7');
});

it('takes the latest of two choices, however late the first one comes', async () => {
  show();
  await typeAndWait('Hil');
  getPlaceDetails.mockImplementation(
    (street) =>
      new Promise((resolve) => setTimeout(() => resolve({ ...HILL, street }), street === 'Hilltop' ? 100 : 500)),
  );
  choose('Hill Street');
  choose('Hilltop');
  await pass(600);
  expect(field().props.value).toContain('Hilltop');
});

it('keeps the text where nobody else does', async () => {
  draw(<AddressAutocompleteInput accessibilityLabel="Address" />);
  await typeAndWait('Hil');
  choose('Hill Street');
  await pass(0);
  expect(field().props.value).toContain('Hill Street');
});

it('says that nothing could be looked up, and lets the person type on', async () => {
  show();
  autocomplete.mockRejectedValue(new Error('No network'));
  await typeAndWait('Hil');
  expect(screen.getByText(/^Suggestions can't be loaded/)).toBeTruthy();
  expect(field().props.value).toBe('Hil');
});
