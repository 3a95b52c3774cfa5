/** The ways to pay that this phone has, for whoever looks after them. */
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { getField, getValue, objectsIn } from '@/core/util/objects';
import {
  getAppStoreUrls,
  getPaymentMethodIcon,
  getPaymentMethodName,
  REGIONAL_APP_METHODS,
  REGIONAL_INFO_METHODS,
} from '../paymentIcons';

export interface PhoneMethod {
  readonly type: string;
  readonly name: string;
  readonly icon: number;
  /** Two letters each, where the person is first; none where it pays everywhere. */
  readonly countries: readonly string[];
  /** Its app is still missing. */
  readonly isMissing: boolean;
}

const MOST_COUNTRIES = 5;

function getCountriesForMethod(type: string): readonly string[] {
  const entries = objectsIn(getValue(BASE_SETTINGS.Payments, `config.${type}`));
  const lists = entries.map((entry) => (getField(entry, 'countries', 'list') ?? []).map(String));
  if (lists.some(({ length }) => length === 0)) return [];
  return [...new Set(lists.flat())].sort().slice(0, MOST_COUNTRIES);
}

/** What pays everywhere, then what pays here, then where the person also is, then the rest. */
export function sortByRegionRelevance<Item extends Pick<PhoneMethod, 'countries'>>(
  items: readonly Item[],
  current: string | undefined,
  regions: readonly string[],
): Item[] {
  const tierOf = ({ countries }: Item): number => {
    if (countries.length === 0) return 0;
    if (current && countries.includes(current)) return 1;
    return regions.some((region) => countries.includes(region)) ? 2 : 3;
  };
  return [...items].sort((first, second) => tierOf(first) - tierOf(second));
}

interface Phone {
  readonly configured: readonly string[];
  readonly supported: readonly string[];
  readonly regions: readonly string[];
  readonly isInstalled: (type: string) => Promise<boolean>;
}

export async function listPhoneMethods({ configured, supported, regions, isInstalled }: Phone): Promise<PhoneMethod[]> {
  const isOffered = (type: string): boolean => configured.includes(type) && supported.includes(type);
  const isHere = (country: string): number => Number(country === regions[0]);
  const describe = (type: string, isMissing = false): PhoneMethod => ({
    type,
    name: getPaymentMethodName(type),
    icon: getPaymentMethodIcon(type),
    countries: [...getCountriesForMethod(type)].sort((first, second) => isHere(second) - isHere(first)),
    isMissing,
  });
  const apps = await Promise.all(
    REGIONAL_APP_METHODS.filter((type) => isOffered(type) && getAppStoreUrls(type)).map(async (type) =>
      describe(type, !(await isInstalled(type))),
    ),
  );
  const isNear = ({ countries }: PhoneMethod) =>
    countries.length === 0 || countries.some((one) => regions.includes(one));
  const known = REGIONAL_INFO_METHODS.filter(isOffered)
    .map((type) => describe(type))
    .filter(isNear);
  const wallets = ['applepay', 'googlepay'].filter(isOffered).map((type) => describe(type));
  return [...wallets, ...sortByRegionRelevance([...apps, ...known], regions[0], regions)];
}

export type Expiry = 'valid' | 'soon' | 'expired';

const SOON_MS = 30 * 24 * 60 * 60_000;

/** A card is good to the end of its last month. */
export function expiryOf(month: number, year: number, now = Date.now()): Expiry {
  const end = new Date(year, month, 1).getTime();
  if (now >= end) return 'expired';
  return end - now <= SOON_MS ? 'soon' : 'valid';
}
