import { phoneFacts } from './phoneFacts';
import { PhoneInputEngine } from './phoneInputEngine';

const OPTIONS = { initialCountry: 'SG', language: 'en' };
const engineOf = (options: Partial<ConstructorParameters<typeof PhoneInputEngine>[0]> = {}) =>
  new PhoneInputEngine({ ...OPTIONS, ...options });
const codesOf = (engine: PhoneInputEngine, count = 3) =>
  engine
    .getCountries()
    .slice(0, count)
    .map(({ iso2 }) => iso2);

it.each([
  { options: { onlyCountries: ['sg', 'my'], excludeCountries: ['SG'] }, first: ['MY', 'SG'] },
  { options: { countryOrder: ['SG', 'MY'], excludeCountries: ['af'] }, first: ['SG', 'MY', 'AX'] },
  { options: { i18n: { sg: 'Aaland' } }, first: ['SG', 'AF', 'AX'] },
])('lists $first for $options', ({ options, first }) => {
  expect(codesOf(engineOf(options))).toEqual(first);
});

it('tells what a number from outside changes, and nothing when nothing does', async () => {
  const engine = engineOf({ loadUtils: async () => phoneFacts });
  const told: string[] = [];
  for (const event of ['initialized', 'countrychange', 'validation', 'input'] as const) {
    engine.on(event, () => told.push(event));
  }
  await engine.initialize();
  engine.setCountry('sg');
  engine.setNumber('+60123456789');
  expect(told).toEqual(['initialized', 'countrychange', 'validation', 'input']);
  expect(engine.getState()).toMatchObject({ country: 'MY', text: '012-345 6789' });
  expect([engine.getNumber(), engine.getNumber('INTERNATIONAL')]).toEqual(['+60123456789', '+60 12 345 6789']);
  engine.setNumber('+6012');
  expect(engine.getValidationError()).toBe('TOO_SHORT');
  engine.destroy();
  engine.setCountry('SG');
  expect(told).toHaveLength(6);
});

it.each([
  { type: 'MOBILE', placeholder: '8123 4567', isMobileValid: true },
  { type: 'FIXED_LINE', placeholder: '6123 4567', isMobileValid: false },
])('asks for numbers of the type $type', async ({ type, placeholder, isMobileValid }) => {
  const engine = engineOf({ placeholderNumberType: type, validationNumberTypes: [type] });
  await engine.loadUtils(async () => phoneFacts);
  expect(engine.getPlaceholder()).toBe(placeholder);
  engine.type('91234567');
  expect(engine.isValidNumber()).toBe(isMobileValid);
  engine.type('61234567');
  expect(engine.isValidNumber()).toBe(!isMobileValid);
});

it('goes on where its facts cannot be loaded, and where a listener fails', async () => {
  const engine = engineOf({ loadUtils: () => Promise.reject(new Error('No network')) });
  const listener = jest.fn();
  engine.on('initialized', () => {
    throw new Error('Broken');
  });
  engine.on('initialized', listener);
  engine.on('initialized', listener);
  await engine.initialize();
  expect(listener).toHaveBeenCalledTimes(1);
  engine.type('9123');
  expect(engine.getState().text).toBe('9123');
});
