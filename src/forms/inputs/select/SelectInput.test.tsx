/*
 * Draws a select field whose value lives in a small wrapper, opens it through its handle and lets
 * fake time pass until the chooser has appeared. The tests then look at which chooser came up,
 * what a press does to the value, and in which order change and blur are told. The handle and the
 * record of calls are shared by the whole file, so a test that checks the order clears the record
 * before it opens anything. One test goes through the phone field instead, to see its list of
 * countries.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { createRef, useState } from 'react';
import { globalI18nManager } from '@/core/i18n/manager';
import type { InputHandle } from '@/forms/inputs/kit/contract';
import type { SelectConfig } from '@/forms/inputs/kit/inputConfigs';
import { PhoneInput } from '@/forms/inputs/phone/PhoneInput';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { SelectInput } from './SelectInput';

beforeAll(() => globalI18nManager.init());
// Timers are faked before anything is drawn, so that the delays of opening and closing run on the
// test's clock. The throttle is shared between tests, and resetting it keeps one test's press from
// holding back the next one's.
beforeEach(() => {
  jest.useFakeTimers();
  resetGlobalThrottle();
});
afterEach(() => jest.useRealTimers());

const input = createRef<InputHandle>();
const told = jest.fn();
/**
 * Keeps the value in state as a form would, so that a choice comes back as a prop and getValue can
 * read it. Whatever is given besides start becomes the select settings.
 */
function Rows({ start, ...config }: SelectConfig & { readonly start?: unknown }) {
  const [value, setValue] = useState(start);
  return (
    <SelectInput
      ref={input}
      accessibilityLabel="Row"
      value={value}
      onChange={(next) => {
        told('change');
        setValue(next);
      }}
      onBlur={() => told('blur')}
      inputConfigs={{ selectConfig: config }}
    />
  );
}
/**
 * Values count from 0, so the first row also shows that 0 is taken for a real value and not for an
 * empty one.
 */
const rows = (count: number) => Array.from({ length: count }, (_, index) => ({ value: index, label: `Row ${index}` }));
/**
 * The async variant also lets promises settle between the timers, which opening and closing rely
 * on.
 */
const settle = () => act(() => jest.advanceTimersByTimeAsync(1000));

async function open(config: SelectConfig & { readonly start?: unknown }) {
  draw(<Rows {...config} />);
  await act(async () => input.current?.focus());
  await settle();
}

// The counts sit on the borders: 6 items still come as rows and 7 as a wheel, 20 is the last count
// for a wheel and 21 the first for a list. A threshold of 2 makes 3 items a list, and the mode
// 'picker' keeps 30 items out of one.
it.each([
  ['rows', 2, {}],
  ['rows', 6, { mode: 'picker' }],
  ['a wheel', 7, {}],
  ['a wheel', 20, {}],
  ['a list', 21, {}],
  ['a list', 3, { threshold: 2 }],
  ['a list', 2, { mode: 'list' }],
  ['a list', 2, { mode: 'nativeList' }],
  ['a wheel', 30, { mode: 'picker' }],
])('opens %s for %d items with %j', async (chooser, count, config) => {
  await open({ data: rows(count), ...config });
  const seen = {
    rows: screen.queryAllByRole('radio').length === count,
    'a wheel': screen.queryByRole('slider', { name: 'Row' }) !== null,
    'a list': screen.queryByPlaceholderText('Search') !== null,
  };
  // The items of a list are radios, too, so for a list it doesn't matter whether all of them were
  // found as rows; for a wheel none may pass as rows. The expected chooser is written last and so
  // overrides its own false or borrowed entry.
  expect(seen).toEqual({
    rows: chooser !== 'a wheel' && seen.rows,
    'a wheel': false,
    'a list': false,
    [chooser]: true,
  });
});

it('lists countries with their dial codes, however few they are', async () => {
  draw(<PhoneInput value="6591234567" inputConfigs={{ phoneConfig: { onlyCountries: ['sg', 'my'] } }} />);
  await act(async () => fireEvent.press(screen.getByRole('button', { name: /country/i })));
  await settle();
  expect(screen.getByText('+60')).toBeTruthy();
});

it('tells what was chosen in the phone’s own sheet before it tells that the sheet has gone', async () => {
  told.mockClear();
  await open({ data: rows(3), mode: 'nativeList' });
  fireEvent.press(screen.getByRole('radio', { name: /Row 2/ }));
  await settle();
  expect(screen.queryByRole('radio')).toBeNull();
  // Flattening the calls gives the order in which they came, across both callbacks.
  expect([input.current?.getValue(), told.mock.calls.flat()]).toEqual([2, ['change', 'blur']]);
});

it('takes a row that is tapped at once', async () => {
  told.mockClear();
  await open({ data: rows(3), start: 0 });
  expect(screen.getByRole('radio', { name: 'Row 0' })).toBeChecked();
  fireEvent.press(screen.getByRole('radio', { name: 'Row 2' }));
  await settle();
  expect([input.current?.getValue(), told.mock.calls.flat()]).toEqual([2, ['change', 'blur']]);
});

// Values run from 0 to 6, so 99 belongs to no item. In both cases the wheel stands at its first
// item, and confirming without turning it must report 0.
it.each([
  ['nothing', undefined],
  ['what is no longer offered', 99],
])('takes what the wheel shows, also after %s', async (_, start) => {
  told.mockClear();
  await open({ data: rows(7), start });
  fireEvent.press(screen.getByText('Confirm'));
  await settle();
  expect(input.current?.getValue()).toBe(0);
  expect(told.mock.calls.flat()).toEqual(['change', 'blur']);
});
