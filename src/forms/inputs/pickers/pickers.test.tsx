/*
 * Runs the pickers, the slot and duration arithmetic and the stepper against a fake clock that
 * stands at Monday, 2 March 2026, 08:00. Drawn inputs go through `Owned`, which feeds each change
 * back as the value, and are read through the shared `input` ref. Tests that open a picker call
 * `settle` before they look, because timers only move when a test moves them. The rest calls pure
 * functions with moments from `at`, so the expected dates depend on that Monday.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { createRef, useState } from 'react';
import { globalI18nManager } from '@/core/i18n/manager';
import { selectDateLocale } from '@/core/time/locales/registry';
import type { InputHandle, InputProps } from '@/forms/inputs/kit/contract';
import { OrvikInput } from '@/forms/inputs/OrvikInput';
import { StepperControls } from '@/forms/inputs/stepper/StepperControls';
import { constrainValueToStep } from '@/forms/inputs/stepper/steps';
import { localeControls } from '@/platform/localeFacts/index.web';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { boundsOf, firstShown, storedMoment } from './dates/dateTimeBounds';
import { adjustTimeToInterval, clampDateToRange, hourItems, withDay } from './dates/moments';
import { generateDurationValues } from './durations';
import { PickerModalContent } from './PickerModalContent';
import { generateSlotsForDay, getDays, getInitialDate } from './slots/slots';

beforeAll(() => globalI18nManager.init());
const NOW = new Date(2026, 2, 2, 8, 0);
beforeEach(() => {
  // The lead time, the list of days and the birth years all count from now, so the clock is set
  // again for each test.
  jest.useFakeTimers({ now: NOW });
  resetGlobalThrottle();
});
afterEach(() => jest.useRealTimers());

/**
 * The month is fixed to March (index 2) and the day falls back to today: `at(9, 30)` is 2 March
 * 09:30, `at(0, 0, 4)` is midnight on 4 March.
 */
const at = (hour: number, minute = 0, day = 2) => new Date(2026, 2, day, hour, minute);
const input = createRef<InputHandle>();
/**
 * The spread comes first, so the state wins over a `value` or `onChange` in the props. Without
 * this loop `getValue` would go on giving the first value.
 */
function Owned(props: InputProps) {
  const [value, setValue] = useState(props.value);
  return <OrvikInput ref={input} {...props} value={value} onChange={setValue} />;
}
/**
 * The async form also lets promises run between the timers, and `act` flushes the renders that
 * they cause.
 */
const settle = () => act(() => jest.advanceTimersByTimeAsync(1000));

describe('a date input', () => {
  it('stores what the wheels stand on, and opens one picker only', async () => {
    draw(<Owned type="time" value="0930" accessibilityLabel="Opens at" />);
    // Both calls fall into one `act`, so the second comes before anything has been drawn for the
    // first.
    await act(async () => {
      input.current?.focus();
      input.current?.focus();
    });
    await settle();
    expect(screen.getAllByText('Confirm')).toHaveLength(1);
    fireEvent(screen.getByLabelText('Hour'), 'accessibilityAction', { nativeEvent: { actionName: 'increment' } });
    fireEvent.press(screen.getByText('Confirm'));
    await settle();
    expect(input.current?.getValue()).toBe('1030');
    expect(input.current?.isFocused()).toBe(false);
  });

  it('can’t be confirmed while a wheel turns', async () => {
    draw(<Owned type="time" value="0900" />);
    await act(async () => input.current?.focus());
    await settle();
    const hour = screen.getByLabelText('Hour');
    // The offset 36 * 14 = 504 stands for row 14, which is 14:00 once the wheel has come to rest.
    // The first press on Confirm comes before that and must leave '0900' alone.
    fireEvent.scroll(hour, { nativeEvent: { contentOffset: { x: 0, y: 36 * 14 } } });
    fireEvent.press(screen.getByText('Confirm'));
    expect(input.current?.getValue()).toBe('0900');
    await settle();
    fireEvent.press(screen.getByText('Confirm'));
    await settle();
    expect(input.current?.getValue()).toBe('1400');
  });
});

/** Too many for rows. */
const drinks = [...'abcdefg'].map((value) => ({ value, name: `Drink ${value}` }));

// A value that isn't in the data falls back to the first entry, and the text '90' comes back as
// the number 90. In the last row 07:00 is raised to the bound's 09:00, and the answer lies on
// today although both settings lie on 1 March.
it.each([
  ['dataPicker', { initialValue: 'gone', data: drinks }, 'a'],
  ['dataPicker', { initialValue: 'b', data: drinks }, 'b'],
  ['duration', { durationConfig: { min: 60, max: 120, duration: 30 } }, 60],
  ['duration', { initialValue: '90', durationConfig: { min: 60, max: 120, duration: 30 } }, 90],
  ['date', { max: at(9, 0, 1) }, at(9, 0, 1)],
  ['time', { initialValue: at(7, 0, 1), min: at(9, 0, 1) }, at(9)],
])('confirms what the wheel of a %s shows before anybody turns it', async (pickerType, settings, shown) => {
  const onConfirm = jest.fn();
  draw(<PickerModalContent {...settings} {...{ pickerType, onConfirm }} onCancel={jest.fn()} />);
  await settle();
  fireEvent.press(screen.getByText('Confirm'));
  expect(onConfirm).toHaveBeenCalledWith(shown);
});

// The record counts months from 1, so March is 3 here while `at` uses index 2. The end of the day
// is that of the phone's zone, written in UTC.
it.each([
  [
    'the end of the day',
    'date',
    { kind: 'string', timeStamp: 'end' },
    new Date(2026, 2, 2, 23, 59, 59, 999).toISOString(),
  ],
  ['the day alone', 'date', { kind: 'object' }, { year: 2026, month: 3, day: 2 }],
  ['a time of the clock', 'time', { kind: 'string' }, '0905'],
] as const)('stores %s', (_, type, how, stored) => expect(storedMoment(at(9, 5), type, how)).toEqual(stored));

// Whole calendar years are allowed: 2026 - 100 = 1926 from its first day, and 2026 - 13 = 2013 up
// to its last.
it('bounds a birth date by the ages allowed, and begins among grown-ups', () => {
  const { min, max } = boundsOf({}, { birthDate: { minAge: 13, maxAge: 100 } });
  expect([min?.toDateString(), max?.toDateString()]).toEqual(['Fri Jan 01 1926', 'Tue Dec 31 2013']);
  expect(firstShown({ birthDate: { minAge: 13 } })?.toDateString()).toBe('Mon Jan 01 1996');
});

// 23:55 goes back to 23:45, since the nearer quarter would be midnight of the next day. 31 March
// moved to month index 1 becomes 28 February and keeps its 09:00.
it('keeps moments on their steps, in their bounds and in their month', () => {
  expect(adjustTimeToInterval(at(10, 7), 15)).toEqual(at(10));
  expect(adjustTimeToInterval(at(23, 55), 15)).toEqual(at(23, 45));
  expect(clampDateToRange(at(9), at(12), at(10))).toEqual(at(10));
  expect(withDay(at(9, 0, 31), 2026, 1, 31)).toEqual(new Date(2026, 1, 28, 9));
});

describe('hours', () => {
  // The language outlives a test, so it is put back for those that follow.
  afterEach(() => selectDateLocale('en'));
  // An explicit wish beats the phone's setting, and the phone's setting beats the habit of the
  // language. Entry 15 is three in the afternoon in either way of counting.
  it.each([
    ['en', false, undefined, '3 pm'],
    ['en', true, undefined, '15'],
    ['ko', false, undefined, '오후 3'],
    ['ja', false, true, '15'],
    ['ja', true, false, '午後 3'],
  ])(
    'are counted as the phone is set, not as usual in "%s" (%p, asked for %p)',
    (language, isPhone24, wanted, label) => {
      localeControls.setLocale({ uses24HourClock: isPhone24 });
      selectDateLocale(language);
      expect(hourItems(wanted)[15]?.label).toBe(label);
    },
  );
});

describe('time slots', () => {
  // Both ends carry the same day, even for 2300 to 0030: only the times of a period are read, and
  // an end that isn't after its start counts as the next day's.
  const period = (day: number, open: number | string, close: number | string) => ({
    open: { day, time: open },
    close: { day, time: close },
  });
  // Weekly days count from Sunday as 0. The single day on 4 March, a Wednesday, has a period
  // marked 0, which doesn't matter because single days aren't matched by weekday. 9 March is a
  // Monday, but its empty list replaces the weekly hours and closes it.
  const availability = {
    periods: [period(1, '0900', '1030'), period(2, '2300', '0030')],
    specific: [
      { date: '2026-03-04', periods: [period(0, 900, 1000)] },
      { date: { year: 2026, month: 3, day: 9 }, periods: [] },
    ],
  };
  const starts = (rules: object, day: Date) =>
    generateSlotsForDay({ availability, ...rules }, day).map(({ startTime }) => startTime);

  // At 08:00 a lead of 75 minutes allows starts from 09:15: of the 45-minute slots at 09:00 and
  // 09:45 only the second is left. What is taken from 09:15 to 09:45 overlaps the slots at 09:00
  // and 09:30, so 10:00 remains.
  it.each([
    ['weekly hours', {}, at(0), [at(9), at(9, 30), at(10)]],
    ['hours past midnight', {}, at(0, 0, 3), [at(23, 0, 3), at(23, 30, 3), at(0, 0, 4)]],
    ['a day of its own', {}, at(0, 0, 4), [at(9, 0, 4), at(9, 30, 4)]],
    ['a closed day', {}, at(0, 0, 9), []],
    ['time to prepare', { config: { leadTime: 75, slotDuration: 45 } }, at(0), [at(9, 45)]],
    ['what is taken', { disabled: [{ startTime: at(9, 15), endTime: at(9, 45) }] }, at(0), [at(10)]],
  ])('follow %s', (_, rules, day, expected) => expect(starts(rules, day)).toEqual(expected));

  it('are those of the place, wherever the phone is', () => {
    // 18:00 UTC on 9 March is already 02:00 on Tuesday the 10th in Singapore. Tuesday's opening at
    // 23:00 there is 15:00 UTC.
    const [first] = starts({ timeZone: 'Asia/Singapore' }, new Date('2026-03-09T18:00:00Z'));
    expect(first?.toISOString()).toBe('2026-03-10T15:00:00.000Z');
  });

  it('begin on the day of the earlier choice, else on the first that is free', () => {
    const free = getDays({ availability }, 10)
      .filter((day) => day.isAvailable)
      .map((day) => day.date);
    expect(free.map((day) => day.getDate())).toEqual([2, 3, 4, 10]);
    expect(getInitialDate(free, { value: { startTime: at(9, 0, 4), endTime: at(10, 0, 4) } }).getDate()).toBe(4);
    // 5 March is a Thursday without hours, so the wish is passed over for the first free day.
    expect(getInitialDate(free, { initialDate: at(9, 0, 5) }).getDate()).toBe(2);
  });
});

// From 10:00 there are 60 minutes until closing, which holds three steps of 20. At 12:00 nothing
// is left, so not even the shortest length is offered. An empty schedule sets no limit.
it('offers no length of time past closing', () => {
  const schedule = [{ date: '2026-03-02', open: [{ start: '09:00', end: '11:00' }] }];
  expect(generateDurationValues(schedule, at(10), { duration: 20 })).toEqual([20, 40, 60]);
  expect(generateDurationValues(schedule, at(12))).toEqual([]);
  expect(generateDurationValues([], at(12), { min: 60, max: 120, duration: 30 })).toEqual([60, 90, 120]);
});

describe('a stepper', () => {
  // Steps are counted from the minimum: from 1 in steps of 2 come 1, 3, 5, and 4 lies halfway and
  // goes up to 5. A maximum holds even off the steps, so 14 becomes 12.
  it.each([
    [7, 0, undefined, 5, 5],
    [7.5, 0, undefined, 5, 10],
    [-3, 0, undefined, 5, 0],
    [14, 0, 12, 5, 12],
    [4, 1, undefined, 2, 5],
    [0.1 + 0.2, 0, undefined, 0.1, 0.1 + 0.2],
  ])('brings %d from %d to %s in steps of %d to %d', (value, min, max, step, result) =>
    expect(constrainValueToStep(value, min, max, step)).toBe(result),
  );

  it('shows what is typed, and the number on the steps once it is left', () => {
    draw(<Owned type="stepper" value={10} min={10} accessibilityLabel="Guests" />);
    const entry = () => screen.getByLabelText('Guests');
    // '2' is below the minimum of 10 but has to stand, or nobody could type 25.
    fireEvent.changeText(entry(), '2');
    expect(entry().props.value).toBe('2');
    fireEvent.changeText(entry(), '25');
    fireEvent(entry(), 'blur');
    expect([entry().props.value, input.current?.getValue()]).toEqual(['25', 25]);
  });

  it('goes faster the longer it is held, and stops at its bound', () => {
    let count = 0;
    const controls = () => (
      <StepperControls
        value={count}
        min={0}
        max={100}
        continuousPress
        onDecrement={() => undefined}
        onIncrement={() => (count += 1)}
      />
    );
    // Drawn once, so `value` stays 0 in the props and `count` only adds up the calls.
    draw(controls());
    const plus = screen.getByLabelText('Increase value');
    fireEvent(plus, 'longPress');
    act(() => jest.advanceTimersByTime(3300));
    const slow = count;
    act(() => jest.advanceTimersByTime(250));
    expect([slow, count - slow]).toEqual([59, 20]);
    fireEvent(plus, 'pressOut');
    act(() => jest.advanceTimersByTime(2000));
    expect(count - slow).toBe(20);
  });

  it('shows how many on the picture of an option, and between the buttons where there is none', () => {
    // Cod gets `false` for its image. The three options show two numbers at first, and a third
    // once Bun has one.
    const options = ['Ale', 'Bun', 'Cod'].map((label) => ({ value: label, label, image: label !== 'Cod' && 'a.png' }));
    const quantityListConfig = { options };
    draw(<Owned type="quantityList" value={{ option: 'Ale', quantity: 2 }} inputConfigs={{ quantityListConfig }} />);
    const counts = () => screen.getAllByText(/^\d$/).map(({ props }) => props.children);
    expect(counts()).toEqual(['2', '0']);
    fireEvent.press(screen.getByLabelText('One more Bun'));
    expect(counts()).toEqual(['2', '1', '0']);
  });

  it('counts several options up to their own and the common limit', () => {
    const options = [
      { value: 'a', label: 'Ale', maxQuantity: 2 },
      { value: 'b', label: 'Bun' },
    ];
    draw(
      <Owned
        type="quantityList"
        value={{ option: 'a', quantity: 1 }}
        maxLength={3}
        inputConfigs={{ quantityListConfig: { options, maxPerOption: 5 } }}
      />,
    );
    const press = (name: string) => fireEvent.press(screen.getByLabelText(name));
    // Ale starts at 1 and stops at its own 2; then the common 3 leaves room for a single Bun.
    // Taking that away drops its entry instead of keeping a zero.
    for (const name of ['Ale', 'Ale', 'Bun', 'Bun']) press(`One more ${name}`);
    expect(input.current?.format().formattedValue).toBe('Ale x2, Bun x1');
    press('One less Bun');
    expect(input.current?.getValue()).toEqual([{ option: 'a', quantity: 2 }]);
  });
});
