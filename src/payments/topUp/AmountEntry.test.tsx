import { fireEvent, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { globalI18nManager } from '@/core/i18n/manager';
import { draw } from '@/shared/ui/testing/draw';
import { AmountEntry } from './AmountEntry';

beforeAll(() => globalI18nManager.init());

/** As an amount with cents reads where the currency stands behind it. */
const write = (digits: string): string => `${(Number(digits || 0) / 100).toFixed(2)} kr`;

function Till() {
  const [digits, setDigits] = useState('');
  return (
    <AmountEntry
      label="Amount"
      amount={write(digits)}
      digits={digits}
      precision={2}
      mostDigits={5}
      onChange={setDigits}
    />
  );
}

const tap = (key: string) => () => fireEvent.press(screen.getByRole('button', { name: key }));
/** What a keyboard makes of the text. */
const type = (edit: (text: string) => string) => () => {
  const entry = screen.getByLabelText('Amount');
  fireEvent.changeText(entry, edit(entry.props.value));
};
const add = (digit: string) => type((text) => text + digit);
const cut = type((text) => text.slice(0, -1));

it.each([
  {
    how: 'by keys, whose zeros in front count for nothing',
    steps: [tap('00'), tap('1'), tap('2'), tap('00')],
    amount: '12.00',
  },
  { how: 'by keys, one too many', steps: [tap('9'), tap('00'), tap('00'), tap('00'), tap('0')], amount: '900.00' },
  { how: 'and taken back', steps: [tap('5'), tap('7'), tap('Delete'), tap('Delete'), tap('Delete')], amount: '0.00' },
  { how: 'on a keyboard', steps: [add('4'), add('8'), add('0')], amount: '4.80' },
  { how: 'with a decimal sign', steps: [add('7'), add(','), add('5')], amount: '7.50' },
  { how: 'with a decimal sign, and corrected', steps: [add('7'), add('.'), add('5'), cut, add('2')], amount: '7.20' },
  { how: 'elsewhere and pasted', steps: [add('4'), type(() => 'S$ 7.5')], amount: '7.50' },
  { how: 'quicker than it is drawn', steps: [add('4'), type(() => '0.0480 kr')], amount: '4.80' },
  { how: 'and deleted on a keyboard', steps: [add('4'), add('8'), cut], amount: '0.04' },
])('takes an amount that is typed $how', ({ steps, amount }) => {
  draw(<Till />);
  for (const step of steps) step();
  expect(screen.getByLabelText('Amount').props.value).toBe(`${amount} kr`);
});
