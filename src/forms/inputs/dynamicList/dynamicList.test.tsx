import { act, fireEvent, screen } from '@testing-library/react-native';
import { createRef, useState } from 'react';
import { globalI18nManager } from '@/core/i18n/manager';
import type { InputHandle, InputProps } from '@/forms/inputs/kit/contract';
import type { DynamicListConfig } from '@/forms/inputs/kit/inputConfigs';
import { OrvikInput } from '@/forms/inputs/OrvikInput';
import { draw } from '@/shared/ui/testing/draw';
import { clampRecoveryToStock, replaceGroup } from './instances';

beforeAll(() => globalI18nManager.init());

const input = createRef<InputHandle>();
function Owned(props: InputProps) {
  const [value, setValue] = useState(props.value);
  return <OrvikInput ref={input} {...props} value={value} onChange={setValue} />;
}
const show = (dynamicListConfig: DynamicListConfig, props: InputProps = {}) =>
  draw(<Owned type="dynamicList" {...props} inputConfigs={{ dynamicListConfig }} />);
const press = (name: string) => act(async () => void fireEvent.press(screen.getByText(name)));
const summary = () => input.current?.format().formattedValue;
const options = ['Ale', 'Bun'].map((label) => ({ value: label, label }));

it.each([
  ['once each, and not at all by a second press', { unique: true }, undefined, ['Ale', 'Bun', 'Ale'], 'Bun'],
  ['up to its limit, then one less', { unique: false, maxPerOption: 2 }, undefined, ['Ale', 'Ale', 'Ale'], 'Ale'],
  ['one in all, where the choice moves', {}, 1, ['Ale', 'Bun'], 'Bun'],
])('takes an option %s', async (_, config, maxLength, presses, chosen) => {
  show({ options, ...config }, { maxLength });
  for (const name of presses) await press(name);
  expect(summary()).toBe(chosen);
});

it('configures an option before it is added, one at a time, and edits it later', async () => {
  const nested = { fields: [{ key: 'size' }] };
  const answers = [[{ formValues: { size: 'L' } }], []];
  const onConfigureNested = jest.fn(async () => answers.shift() ?? null);
  show({ options: [{ ...options[0], nested }], onConfigureNested });
  const card = screen.getByRole('button');
  await act(async () => {
    fireEvent.press(screen.getByText('Ale'));
    fireEvent.press(screen.getByText('Ale'));
  });
  expect(onConfigureNested).toHaveBeenCalledTimes(1);
  expect(summary()).toBe('Ale (L)');
  // The same one, so that it still has the focus of whoever configured it.
  expect(screen.getByRole('button') === card).toBe(true);
  await press('Ale');
  expect(onConfigureNested).toHaveBeenLastCalledWith(
    expect.objectContaining({ existingConfig: { size: 'L' }, isEditMode: true }),
  );
  expect(input.current?.getValue()).toEqual([]);
});

it('takes away with the keyboard what a finger holds down', async () => {
  show({ options, unique: false });
  await press('Ale');
  await press('Ale');
  await press('Bun');
  const ale = screen.getByRole('checkbox', { name: /Ale/ });
  await act(async () => void fireEvent(ale, 'keyDown', { key: 'Delete', preventDefault: jest.fn() }));
  expect(summary()).toBe('Bun');
});

it('keeps the places of a changed group, and offers again only what is in stock', () => {
  const of = (id: string, size = 'L') => ({ id, option: 'Ale', config: { size } });
  const list = [of('1', 'S'), of('2'), of('3', 'S'), of('4')];
  const changed = replaceGroup(list, of('2'), [of('a', 'M'), of('b', 'M'), of('c', 'M')]);
  expect(changed.map(({ id }) => id)).toEqual(['1', '2', '3', '4', 'c']);
  expect(clampRecoveryToStock(list, [{ value: 'Ale', maxQuantity: 3 }], 2)).toHaveLength(2);
});
