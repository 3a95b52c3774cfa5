import { act, fireEvent, screen } from '@testing-library/react-native';
import { createRef, useState } from 'react';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { setCodeScanner } from '@/forms/codeScanner';
import type { FieldProps } from '@/forms/fields/fieldProps';
import { OrvikField } from '@/forms/fields/OrvikField';
import { IntlTelInput, type PhoneHandle } from '@/forms/inputs/phone/IntlTelInput';
import { draw } from '@/shared/ui/testing/draw';

beforeAll(() => globalI18nManager.init());

const changes = jest.fn();
beforeEach(() => changes.mockClear());

function Owned(props: FieldProps) {
  const [value, setValue] = useState(props.value);
  const change = (next: unknown) => {
    changes(next);
    setValue(next);
  };
  return <OrvikField label="Field" {...props} value={value} onChange={change} />;
}

it('takes number and code of a card from one scan, and keeps the code when the number is corrected', async () => {
  setCodeScanner({ mayOpen: async () => true, scan: async () => ({ type: 'EAN13', value: '4006381333931' }) });
  draw(<Owned type="cardNumber" />);
  await act(async () => fireEvent.press(screen.getByRole('button', { name: 'Scan code' })));
  const scanned = { number: '4006381333931', barcode: '4006381333931', barcodeType: 'EAN13', scan: true };
  expect(changes).toHaveBeenLastCalledWith(scanned);
  fireEvent.changeText(screen.getByLabelText('Field'), '12');
  expect(changes).toHaveBeenLastCalledWith({ ...scanned, number: '12' });
});

it('keeps the chosen country while the number is emptied', () => {
  draw(<Owned type="mobile" value="60123456789" inputConfigs={{ phoneConfig: { initialCountry: 'sg' } }} />);
  const number = screen.getByLabelText('Field');
  fireEvent.changeText(number, '');
  expect(changes).toHaveBeenLastCalledWith('');
  fireEvent.changeText(number, '12345');
  expect(changes).toHaveBeenLastCalledWith('6012345');
});

it('opens the screen that gives the value, and takes its answer', () => {
  const asked = jest.fn();
  const stop = globalEventEmitter.on(Events.NAVIGATION_REQUESTED, asked);
  const source = { type: 'navigation', config: { screen: 'OpeningHours' } };
  draw(<Owned type="extended" value="old" inputConfigs={{ extendedConfig: { source } }} />);
  fireEvent.press(screen.getByRole('button', { name: 'Field, old' }));
  const [{ screen: target, params }] = asked.mock.calls[0];
  expect([target, params.value]).toEqual(['OpeningHours', 'old']);
  act(() => params.onSuccess('new'));
  expect(changes).toHaveBeenLastCalledWith('new');
  stop();
});

it('reports an amount as a number, and none as null', () => {
  draw(<Owned type="money" inputConfigs={{ currencyConfig: { currency: 'SGD' } }} />);
  const amount = screen.getByLabelText('Field');
  fireEvent(amount, 'focus');
  fireEvent.changeText(amount, '12.5');
  expect(changes).toHaveBeenLastCalledWith(12.5);
  fireEvent.changeText(amount, '');
  expect(changes).toHaveBeenLastCalledWith(null);
});

it('offers every country again once a phone field is no longer limited to some', () => {
  const phone = createRef<PhoneHandle>();
  const field = (phoneConfig: object) => <IntlTelInput ref={phone} value="" inputConfigs={{ phoneConfig }} />;
  const { rerender } = draw(field({ onlyCountries: ['sg', 'my'] }));
  rerender(field({}));
  expect(phone.current?.getEngine().getCountries().length).toBeGreaterThan(200);
});
