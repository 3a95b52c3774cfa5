/**
 * The number of one phone field: its country, what is typed, and what that means. It answers at once; only what few
 * fields ask for (`PhoneFacts`) is there after `loadUtils`.
 */
import type { PhoneNumber } from 'libphonenumber-js/max';
import { searchCountries } from '@/core/countries/countries';
import { logger } from '@/core/log/logger';
import { type CountryOptions, getCountryByIso2, processCountries } from '@/core/phone/countryList';
import { formatPhone, isOfType, type PhoneFormat } from '@/core/phone/mobileNumber';
import type { CountryData } from '@/core/phone/phoneCountries';
import { EventEmitter } from './emitter';
import {
  entryOfValue,
  mobileOf,
  moveTo,
  type PhoneEntry,
  readEntry,
  settle,
  typeAsIs,
  typeInto,
  valueOfEntry,
  writeExample,
} from './phoneEntry';
import type { PhoneFacts } from './phoneFacts';

type UtilsLoader = () => Promise<PhoneFacts | null | undefined>;

export interface PhoneEngineOptions extends CountryOptions {
  /** Two letters, which need not be on the list. */
  readonly initialCountry: string;
  /** A full number. */
  readonly initialValue?: string;
  /** Of the countries' names. */
  readonly language: string;
  readonly formatAsYouType?: boolean;
  readonly nationalMode?: boolean;
  readonly validationNumberTypes?: readonly string[];
  readonly placeholderNumberType?: string;
  /** Run by `initialize`. */
  readonly loadUtils?: UtilsLoader | null;
}

interface PhoneState extends PhoneEntry {
  readonly countries: readonly CountryData[];
  /** An example of the numbers that are asked for. */
  readonly placeholder: string;
}

interface PhoneEvents {
  initialized: object;
  /** Anything of `getState` is another one now. */
  state: PhoneState;
  countrychange: { readonly country: CountryData | null };
  /** The text was set from outside. */
  input: { readonly value: string; readonly isSetNumber: true };
  validation: { readonly isValid: boolean; readonly errorCode: string | null };
  'utils-loaded': { readonly utils: PhoneFacts };
}

const LIST_OPTIONS = ['onlyCountries', 'excludeCountries', 'countryOrder', 'i18n', 'language'] as const;
/** Those that can change while the field is there. */
export const OPTION_NAMES = [
  ...LIST_OPTIONS,
  'formatAsYouType',
  'nationalMode',
  'validationNumberTypes',
  'placeholderNumberType',
] as const;
const MOBILE = 'MOBILE';
const log = logger('PhoneInputEngine');

export class PhoneInputEngine extends EventEmitter<PhoneEvents> {
  isInitialized = false;
  private utils: PhoneFacts | null = null;
  private validationError: string | null = null;
  private state: PhoneState;

  constructor(private options: PhoneEngineOptions) {
    super();
    const countries = processCountries(options, options.language);
    const codes = countries.map(({ iso2 }) => iso2);
    const entry = entryOfValue(options.initialValue ?? '', options.initialCountry, codes);
    this.state = { ...entry, countries, placeholder: this.findPlaceholder(entry.country) };
  }

  async initialize(): Promise<void> {
    const { loadUtils } = this.options;
    try {
      if (loadUtils) await this.loadUtils(loadUtils);
    } catch (cause) {
      log.warn('Failed to load utils', {}, cause);
    }
    this.isInitialized = true;
    this.emit('initialized', {});
  }

  async loadUtils(load: UtilsLoader): Promise<void> {
    const utils = await load();
    if (!utils) throw new Error('Utils failed to load');
    this.utils = utils;
    this.change({ placeholder: this.findPlaceholder(this.state.country) });
    this.emit('utils-loaded', { utils });
  }

  isUtilsLoaded(): boolean {
    return this.utils !== null;
  }

  override destroy(): void {
    super.destroy();
    this.utils = null;
    this.isInitialized = false;
  }

  /** The same object until something changes. */
  readonly getState = (): PhoneState => this.state;
  readonly subscribe = (listener: () => void): (() => void) => this.on('state', listener);
  getOptions(): PhoneEngineOptions {
    return { ...this.options };
  }

  updateOptions(changed: Partial<PhoneEngineOptions>): void {
    const before = this.options;
    const options = { ...before, ...changed };
    const differs = (name: keyof PhoneEngineOptions) => options[name] !== before[name];
    if (!OPTION_NAMES.some(differs)) return;
    this.options = options;
    const countries = LIST_OPTIONS.some(differs) ? processCountries(options, options.language) : this.state.countries;
    this.change({ countries, placeholder: this.findPlaceholder(this.state.country) });
  }

  getCountries(): readonly CountryData[] {
    return this.state.countries;
  }

  getSelectedCountryData(): CountryData | null {
    return getCountryByIso2(this.state.countries, this.state.country);
  }

  /** Of the list, the best match first. */
  searchCountries(query: string): readonly CountryData[] {
    if (!query.trim()) return this.state.countries;
    return searchCountries(query, this.options.language).flatMap(
      (code) => getCountryByIso2(this.state.countries, code) ?? [],
    );
  }

  /** Takes the digits that are there along. */
  setCountry(code: string): void {
    const country = code.toUpperCase();
    if (country !== this.state.country) this.show(moveTo(country, this.state));
  }

  /** A number that somebody else knows, with its dial code. */
  setNumber(number: string): void {
    this.show(entryOfValue(number, this.state.country, this.codes()));
    this.validateCurrentNumber();
    this.emit('input', { value: this.state.text, isSetNumber: true });
  }

  /** Takes the country that a number names, and says whether it is another one. The text stays. */
  updateCountryFromNumber(number: string): boolean {
    const { country: before, text } = this.state;
    const { country } = entryOfValue(this.getFullNumber(number), before, this.codes());
    this.show({ country, text });
    return country !== before;
  }

  /** What the field holds after a key or a paste. */
  type(text: string): void {
    const { formatAsYouType = true } = this.options;
    this.show((formatAsYouType ? typeInto : typeAsIs)(this.state, text, this.codes()));
  }

  /** The person has left the field. */
  settle(): void {
    if (this.options.formatAsYouType !== false) this.show(settle(this.state, this.codes()));
  }

  /** Takes the text as it is. */
  setInputValue(text: string): void {
    this.show({ country: this.state.country, text });
  }

  getCurrentInputValue(): string {
    return this.state.text;
  }

  /** The text as it would stand there if it had been typed. */
  formatNumberAsYouType(): string {
    const { country, text } = this.state;
    return typeInto({ country, text: '' }, text, this.codes()).text;
  }

  /** Digits with the dial code, which is how numbers are stored; of another text as if it stood in the field. */
  getFullNumber(text = this.state.text): string {
    return valueOfEntry({ country: this.state.country, text });
  }

  /** "+6591234567"; what is not complete yet is given in full, too. */
  getNumber(format: PhoneFormat = 'E164'): string {
    const number = this.getFullNumber().replace(/^(?=\d)/, '+');
    return format === 'E164' ? number : formatPhone({ number }, format).formattedValue;
  }

  getNumberType(): string | null {
    return this.read()?.getType() ?? null;
  }

  getExtension(): string {
    return this.read()?.ext ?? '';
  }

  isPossibleNumber(): boolean {
    return this.read()?.isPossible() ?? false;
  }

  isValidNumber(): boolean {
    return isOfType(this.read(), this.options.validationNumberTypes ?? [MOBILE]);
  }

  getValidationError(): string | null {
    return this.validationError;
  }

  getPlaceholder(): string {
    return this.state.placeholder;
  }

  setPlaceholderNumberType(placeholderNumberType: string): void {
    this.updateOptions({ placeholderNumberType });
  }

  /** Tells how the number is; nothing is told before it is known why one is wrong. */
  validateCurrentNumber(): void {
    if (!this.utils) return;
    const isValid = this.isValidNumber();
    this.validationError = isValid ? null : this.utils.findFault(this.getNumber());
    this.emit('validation', { isValid, errorCode: this.validationError });
  }

  private read(): PhoneNumber | undefined {
    return readEntry(this.state);
  }

  private codes(): readonly string[] {
    return this.state.countries.map(({ iso2 }) => iso2);
  }

  private findPlaceholder(country: string): string {
    const { placeholderNumberType: type = MOBILE, nationalMode = true } = this.options;
    const example = type === MOBILE ? mobileOf(country) : this.utils?.findExample(country, type);
    return writeExample(example, nationalMode);
  }

  private show({ country, text }: PhoneEntry): void {
    const hasMoved = country !== this.state.country;
    this.change({ country, text, ...(hasMoved && { placeholder: this.findPlaceholder(country) }) });
    if (hasMoved) this.emit('countrychange', { country: this.getSelectedCountryData() });
  }

  private change(changed: Partial<PhoneState>): void {
    const names = Object.keys(changed) as Array<keyof PhoneState>;
    if (names.every((name) => changed[name] === this.state[name])) return;
    this.state = { ...this.state, ...changed };
    this.emit('state', this.state);
  }
}
