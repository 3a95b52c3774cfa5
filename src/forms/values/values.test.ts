import { isSameValue } from '@/core/util/sameValue';
import type { InputConfigs } from '@/forms/inputs/kit/inputConfigs';
import type { InputType } from '@/forms/inputs/kit/inputTypes';
import { formatFieldValue, formatValue, getFormatter, registerFormatter } from './formatValue';
import { cleanValues, hasFormValueChanges } from './formValues';
import { checkHasLabelValue, checkHasValue, getConfigForInputType } from './inputFacts';
import { compactLabels, getConfigSummary } from './listSummaries';

const OPTIONS = [
  { value: 1, label: 'One' },
  { value: { id: 'a', size: 2 }, label: 'i18n:two' },
];
const LONG = '9'.repeat(31);

it.each<[InputType, unknown, boolean, InputConfigs?]>([
  ['text', '', false],
  ['text', ' ', false],
  ['number', 0, true],
  ['checkboxList', [], false],
  ['switch', false, false],
  ['agreement', true, true],
  ['date', new Date(Number.NaN), false],
  ['date', {}, false],
  ['date', { year: 2000 }, true],
  ['cardNumber', { number: '12' }, true],
  ['cardNumber', { barcode: '12' }, false],
  ['cardNumber', { number: ' ' }, false],
  ['cardNumber', { number: LONG, barcode: LONG, barcodeType: 'QRCODE' }, false],
  ['toggle', 'a', false, { toggleConfig: { toggles: [{ value: 'a', label: ' ' }] } }],
  ['toggle', 'a', true, { toggleConfig: { toggles: [{ value: 'a', icon: { name: 'star' } }] } }],
  ['extended', { name: '' }, false, { extendedConfig: { inputMapping: { path: 'name' } } }],
  ['extended', { name: '' }, true, { extendedConfig: { interactionMode: 'input', inputMapping: { path: 'name' } } }],
  ['extended', {}, false, { extendedConfig: { inputMapping: { formatter: () => ({ formattedValue: '' }) } } }],
])('%s with %p has a value: %p', (type, value, isFilled, inputConfigs = {}) => {
  expect(checkHasValue(value, type, inputConfigs)).toBe(isFilled);
});

it.each([
  ['nothing said', { a: '', b: null }, {}, false],
  ['another order', { a: 1, b: { c: 2, d: 3 } }, { b: { d: 3, c: 2 }, a: 1 }, false],
  ['warnings of the form', { a: 1, __warnings: { a: {} } }, { a: 1 }, false],
  ['an emptied list', { a: [] }, {}, false],
  ['a number typed as a text', { a: 1 }, { a: '1' }, true],
  ['an emptied field', { a: '' }, { a: 'x' }, true],
])('tells whether %s is a change', (_, current, initial, isChanged) => {
  expect(hasFormValueChanges(current, initial)).toBe(isChanged);
});

it('keeps the label of a phone or a switch out of the way', () => {
  expect(['mobile', 'switch', 'text'].map((type) => checkHasLabelValue('', type))).toEqual([true, true, false]);
});

it('gives an input the settings of its own kind only', () => {
  const configs: InputConfigs = { stepperConfig: { stepSize: 2 }, optionsConfig: {} };
  expect(getConfigForInputType('stepper', configs)).toEqual({ stepperConfig: { stepSize: 2 } });
  expect(getConfigForInputType('text', configs)).toEqual({});
});

it.each<[InputType, unknown, string, InputConfigs?]>([
  ['text', 'plain', 'plain'],
  ['number', 0, '0'],
  ['text', { a: 1 }, ''],
  ['text', null, ''],
  ['switch', true, '<buttons.yes>'],
  ['radioList', 1, 'One', { optionsConfig: { options: OPTIONS } }],
  ['checkboxList', [{ size: 2, id: 'a' }, 1, 'else'], '<two>, One, else', { optionsConfig: { options: OPTIONS } }],
  ['select', 'f', '<form.female>', { selectConfig: { data: [{ label: 'i18n:form.female', value: 'f' }] } }],
  ['select', 'x', 'x', { selectConfig: { data: [] } }],
  ['money', 3.5, '$3.50', { currencyConfig: { currency: 'USD', locale: 'en-US' } }],
  ['money', 3.5, '3.5'],
  ['quantityList', [{ option: 1, quantity: 2 }], 'One x2', { quantityListConfig: { options: OPTIONS } }],
  ['dynamicList', [{ option: 1, config: { size: 'L' } }], 'One (L)', { dynamicListConfig: { options: OPTIONS } }],
  [
    'slot',
    { startTime: '2026-03-05T09:00', endTime: '2026-03-05T09:30' },
    '9am - 9:30am',
    { slotConfig: { view: 'time' } },
  ],
  ['cardNumber', { number: '12 34' }, '12 34'],
  ['extended', { a: { b: 5 } }, '5', { extendedConfig: { inputMapping: { path: 'a.b' } } }],
])('puts %s %p into words: %p', (type, value, text, inputConfigs = {}) => {
  const translateLabel = (label: unknown) => String(label ?? '').replace(/^i18n:(.*)$/, '<$1>');
  expect(formatFieldValue(type, value, { inputConfigs, translateLabel })).toBe(text);
});

it('gives no amount without its currency', () => {
  expect(() => formatValue(1, 'money')).toThrow('explicit currency code');
  const currencyConfig = { currency: 'USD', locale: 'en-US' };
  expect(formatValue(null, 'money', { currencyConfig }).formattedValue).toBe('');
  expect(formatValue(3, 'money', { currencyConfig })).toEqual({
    formattedValue: '$3.00',
    originalValue: 3,
    input: '3.00',
  });
});

it('compares values as they are stored, and sends none that says nothing', () => {
  expect(isSameValue({ a: 1, b: [{ c: 1, d: 2 }] }, { b: [{ d: 2, c: 1 }], a: 1 })).toBe(true);
  expect(isSameValue([1, 2], [2, 1])).toBe(false);
  expect(isSameValue(1, '1')).toBe(false);
  const date = new Date(0);
  expect(cleanValues({ a: '', b: null, c: {}, d: [], e: 0, date })).toEqual({ d: [], e: 0, date });
  expect(cleanValues({ a: '', b: undefined }, { keepEmptyStrings: true })).toEqual({ a: '' });
});

it.each([
  [['Latte (Large)', 'Latte (Small)'], 'Latte (Large, Small)'],
  [['Size:S', 'Size:M'], 'Size:S, M'],
  [['Size: S', 'Size: M'], 'Size: S, Size: M'],
  [['Tea', 'Toast'], 'Tea, Toast'],
  [['Tea', 'Tea'], 'Tea, Tea'],
  [['A (x)', 'A ()'], 'A (x)'],
  [['Tea'], 'Tea'],
  [[], ''],
])('joins %p', (labels, text) => {
  expect(compactLabels(labels)).toBe(text);
});

it('sums up the choices of an item', () => {
  const fields = [{ key: 'size', inputConfigs: { optionsConfig: { options: [{ value: 'L', label: 'Large' }] } } }];
  expect(getConfigSummary({ size: 'L', extras: ['a', 'b'], note: '', more: {} }, fields)).toBe('Large / a, b');
  expect(getConfigSummary('L', fields)).toBe('');
});

it('writes values as a registered formatter does, wherever they are shown', () => {
  expect(getFormatter('slider')).toBeUndefined();
  registerFormatter('slider', (value) => (value ? { formattedValue: `${value} %` } : null));
  const sliderConfig = { options: [{ value: 50, label: 'Half' }] };
  expect(formatFieldValue('slider', 50, { inputConfigs: { sliderConfig } })).toBe('50 %');
  expect(formatValue(0, 'slider')).toEqual({ formattedValue: '0', originalValue: 0 });
});
