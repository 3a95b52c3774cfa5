import examples from 'libphonenumber-js/examples.mobile.json';
import { getCountries, getExampleNumber } from 'libphonenumber-js/max';
import { getPhoneCountries } from '@/core/phone/phoneCountries';
import { entryOfValue, moveTo, type PhoneEntry, settle, typeAsIs, typeInto, valueOfEntry } from './phoneEntry';

const countries = getPhoneCountries('en').map(({ iso2 }) => iso2);
const mobiles = getCountries().flatMap((country) => getExampleNumber(country, examples) ?? []);

/** Key by key, at the end of what stands there. */
const type = (text: string, entry: PhoneEntry = { country: 'SG', text: '' }) =>
  [...text].reduce((before, key) => typeInto(before, before.text + key, countries), entry);
const erase = (entry: PhoneEntry) => typeInto(entry, entry.text.slice(0, -1), countries);

it('reports the same number of every country, typed, pasted, stored or corrected', () => {
  const wrong = mobiles.flatMap((number) => {
    const country = number.country ?? '';
    const home = { country, text: '' };
    const national = number.formatNational().replace(/\D/g, '');
    const withLastKeyTwice = type(national + national.slice(-1), home);
    const entries = {
      typed: type(national, home),
      typedWithoutPrefix: type(number.nationalNumber, home),
      typedElsewhere: type(number.number),
      pasted: typeInto(home, ` ${number.formatNational()} `, countries),
      pastedElsewhere: typeInto({ country: 'SG', text: '9' }, `(${number.formatInternational()})`, countries),
      stored: entryOfValue(number.number.slice(1), 'SG', countries),
      corrected: erase(withLastKeyTwice),
      left: settle(type(number.number.slice(1), home), countries),
    };
    return Object.entries(entries)
      .filter(([, entry]) => `+${valueOfEntry(entry)}` !== number.number)
      .map(([way, entry]) => `${country} ${way}: ${entry.text}`);
  });
  expect(mobiles.length).toBeGreaterThan(200);
  expect(wrong).toEqual([]);
});

it('can be emptied from its end in every country, whatever stands between the digits', () => {
  for (const number of mobiles) {
    let entry = entryOfValue(number.number.slice(1), 'SG', countries);
    for (let keys = 0; keys < 30 && entry.text; keys += 1) entry = erase(entry);
    expect(entry.text).toBe('');
    expect(valueOfEntry(entry)).toBe('');
  }
});

it('takes a 0 that belongs to no number, in every country', () => {
  for (const country of countries) {
    for (const digits of ['01', '02', '03', '04', '05', '06', '07', '08', '09']) {
      const { text } = type(digits, { country, text: '' });
      expect([country, text.replace(/\D/g, '')]).toEqual([country, digits]);
    }
  }
});

it('follows the country of a number that is not laid out', () => {
  expect(typeAsIs({ country: 'SG', text: '' }, '+60123', countries)).toEqual({ country: 'MY', text: '+60123' });
});

it.each([
  { typed: '91234567', shown: { country: 'SG', text: '9123 4567' }, value: '6591234567' },
  { typed: '+60', shown: { country: 'MY', text: '+60' }, value: '60' },
  { typed: '60', shown: { country: 'SG', text: '60' }, value: '6560' },
  { typed: '0060123456789', shown: { country: 'MY', text: '+60 12 345 6789' }, value: '60123456789' },
  { typed: '９１２３', shown: { country: 'SG', text: '9123' }, value: '659123' },
  { typed: 'abc', shown: { country: 'SG', text: '' }, value: '' },
])('shows $typed as $shown.text', ({ typed, shown, value }) => {
  const entry = type(typed);
  expect(entry).toEqual(shown);
  expect(valueOfEntry(entry)).toBe(value);
});

it('leaves the cursor alone while a digit in the middle is replaced, and lays out the number afterwards', () => {
  const without = typeInto({ country: 'SG', text: '9123 4567' }, '913 4567', countries);
  expect(without.text).toBe('913 4567');
  const corrected = typeInto(without, '9183 4567', countries);
  expect([corrected.text, valueOfEntry(corrected)]).toEqual(['9183 4567', '6591834567']);
  expect(settle({ country: 'SG', text: '91-834567' }, countries).text).toBe('9183 4567');
});

it('keeps a number in full whose country cannot be chosen', () => {
  const entry = entryOfValue('60123456789', 'SG', ['SG']);
  expect(entry).toEqual({ country: 'SG', text: '+60 12 345 6789' });
  expect(valueOfEntry(entry)).toBe('60123456789');
});

it('takes the digits along to another country', () => {
  expect(moveTo('MY', { country: 'SG', text: '9123 4567' }).country).toBe('MY');
  expect(valueOfEntry(moveTo('MY', type('+6591234567')))).toBe('6091234567');
});
