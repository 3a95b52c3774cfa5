/**
 * The countries that a phone number may belong to.
 *
 * Several of them share a dial code. While somebody types, only the first digits after it can
 * tell them apart: a country that has such digits here owns the numbers that begin with them, and
 * all others belong to the main country of the code.
 */
import { COUNTRY_DIAL_CODES, SUPPORTED_COUNTRIES } from '@/core/countries/codes';
import { getCountryName } from '@/core/countries/countries';

export interface CountryData {
  /** In the language that was asked for. */
  readonly name: string;
  readonly iso2: string;
  /** Digits without "+". */
  readonly dialCode: string;
  /** Its place among the countries of its dial code: 0 for the main one. */
  readonly priority: number;
  /** The first digits behind the dial code that are this country's alone. */
  readonly areaCodes: readonly string[] | null;
  /** Before all numbers of a country that has a part of its neighbour's. */
  readonly nationalPrefix: string | null;
}

/** Without numbers of their own: nobody lives there, or another country's numbers are used. */
const WITHOUT_NUMBERS = ['AQ', 'BV', 'DG', 'EA', 'GS', 'IC', 'PN', 'TA', 'UM'];

/** All that share another country's dial code, in the order of their priority; some have no digits of their own. */
const AREA_CODES: Readonly<Partial<Record<string, string>>> = {
  CA:
    '204 226 236 249 250 263 289 306 343 354 365 367 368 382 387 403 416 418 428 431 437 438 450 584 468 474 506 514 ' +
    '519 548 579 581 587 604 613 639 647 672 683 705 709 742 778 780 782 807 819 825 867 873 902 905',
  DO: '809 829 849',
  PR: '787 939',
  JM: '876',
  AS: '684',
  AI: '264',
  AG: '268',
  BS: '242',
  BB: '246',
  BM: '441',
  VG: '284',
  KY: '345',
  DM: '767',
  GD: '473',
  GU: '671',
  MS: '664',
  MP: '670',
  KN: '869',
  LC: '758',
  VC: '784',
  SX: '721',
  TT: '868',
  TC: '649',
  VI: '340',
  KZ: '33 7',
  VA: '06698',
  GG: '1481 7781 7839 7911',
  IM: '1624 74576 7524 7924 7624',
  JE: '1534 7509 7700 7797 7829 7937',
  SJ: '79',
  CC: '89162',
  CX: '89164',
  EH: '5288 5289',
  YT: '269 639',
  BQ: '3 4 7',
  AX: '',
  BL: '',
  MF: '',
};

const areaCodesOf = (iso2: string): readonly string[] | null => AREA_CODES[iso2]?.match(/\d+/g) ?? null;

const priorityOf = (iso2: string): number =>
  Object.keys(AREA_CODES)
    .filter((other) => COUNTRY_DIAL_CODES[other] === COUNTRY_DIAL_CODES[iso2])
    .indexOf(iso2) + 1;

const PHONE_COUNTRIES = SUPPORTED_COUNTRIES.filter((code) => !WITHOUT_NUMBERS.includes(code));

/** In no particular order. */
export const getPhoneCountries = (language: string): CountryData[] =>
  PHONE_COUNTRIES.map((iso2) => ({
    iso2,
    name: getCountryName(iso2, language) ?? iso2,
    dialCode: COUNTRY_DIAL_CODES[iso2] ?? '',
    priority: priorityOf(iso2),
    areaCodes: areaCodesOf(iso2),
    nationalPrefix: iso2 === 'VA' ? '06' : null,
  }));

/**
 * The country of the first digits of an international number; nothing while they leave it open.
 * `preferred` stays where the digits allow it.
 */
export function countryOfDigits(digits: string, preferred?: string): string | undefined {
  const sharing = PHONE_COUNTRIES.filter((iso2) => digits.startsWith(COUNTRY_DIAL_CODES[iso2] ?? '-'));
  const [first] = sharing;
  const national = digits.slice(COUNTRY_DIAL_CODES[first ?? '']?.length);
  const owner = sharing.find((iso2) => areaCodesOf(iso2)?.some((code) => national.startsWith(code)));
  if (owner) return owner;
  const isOpen = (iso2: string) => areaCodesOf(iso2)?.some((code) => code.startsWith(national)) ?? true;
  if (preferred && sharing.includes(preferred) && isOpen(preferred)) return preferred;
  return sharing.find((iso2) => AREA_CODES[iso2] === undefined) ?? first;
}
