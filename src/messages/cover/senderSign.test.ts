import { hslToHex } from '@/shared/ui/theme/colors';
import { getFirstLetter, stringToColor } from './senderSign';

it.each([
  { name: '', color: '#007AFF', letter: '?' },
  { name: 'A', color: hslToHex(65, 0.65, 0.45), letter: 'A' },
  // Longer than a number of 32 bits has room for.
  { name: 'morrowbean roasters', color: expect.stringMatching(/^#[0-9a-f]{6}$/), letter: 'M' },
])('gives "$name" a colour and a letter', ({ name, color, letter }) => {
  expect([stringToColor(name), getFirstLetter(name)]).toEqual([color, letter]);
});
