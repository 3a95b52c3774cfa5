/** Places in groups that help to choose: how soon people are there, else what is open, and each other country for itself. */
import { useMemo, useState } from 'react';
import { resolveAddress } from '@/core/addresses/addresses';
import { getCountryName } from '@/core/countries/countries';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { getLanguage } from '@/core/locale/locale';
import { groupBy } from '@/core/util/groupBy';
import type { Place } from '@/data/records/places/place';
import type { Coordinates } from '@/location/types';
import { useMinute } from './detail/useMinute';
import { getOpeningStatus, STATUS } from './openingHours';
import { getPlaceCountry, isAbroad, measurePlaces, nearestFirst, type PlaceWithDistance } from './placeFacts';

export interface PlaceSection {
  readonly key: string;
  /** A name as it stands; nothing is written above a section without a title. */
  readonly title?: string;
  readonly titleKey?: TranslationKey;
  readonly titleParams?: Readonly<Record<string, string | number>>;
  readonly data: readonly PlaceWithDistance[];
}

/** Metres that are driven in so many minutes through a city. */
const BANDS = [
  { most: 3000, count: 10 },
  { most: 11_000, count: 20 },
  { most: 23_000, count: 30 },
] as const;
const FARTHEST_BAND = 23_000;

const UNKNOWN = { key: 'unknown', titleKey: 'places.sections.unknown' } as const;

function byCountry(places: readonly PlaceWithDistance[]): PlaceSection[] {
  return [...groupBy(places, ({ place }) => getPlaceCountry(place) ?? '')]
    .sort(([one], [other]) => one.localeCompare(other))
    .map(([country, data]) =>
      country ? { key: country, title: getCountryName(country, getLanguage()) ?? country, data } : { ...UNKNOWN, data },
    );
}

function byDistance(places: readonly PlaceWithDistance[]): { near: PlaceSection[]; unknown: PlaceSection[] } {
  const groups = groupBy(places, ({ distance }) =>
    distance === undefined ? UNKNOWN : (BANDS.find(({ most }) => distance <= most) ?? null),
  );
  const near = BANDS.flatMap((band): PlaceSection[] => {
    const data = groups.get(band);
    const { count } = band;
    return data ? [{ key: `in${count}`, titleKey: 'places.sections.in', titleParams: { count }, data }] : [];
  });
  const further = groups.get(null);
  if (further) {
    const distance = Math.max(1, Math.floor((further[0]?.distance ?? 0) / 1000));
    const titleParams = { distance, unit: 'km' };
    near.push({ key: 'further', titleKey: 'places.sections.further', titleParams, data: further });
  }
  const unknown = groups.get(UNKNOWN);
  return { near, unknown: unknown ? [{ ...UNKNOWN, data: unknown }] : [] };
}

function byStatus(places: readonly PlaceWithDistance[], now: number): PlaceSection[] {
  const checkDate = new Date(now);
  const groups = groupBy(places, ({ place }) => {
    const { status, isOpen } = getOpeningStatus(place, { checkDate });
    return isOpen ? STATUS.OPEN : status;
  });
  const sections = [
    { status: STATUS.OPEN, key: 'open', titleKey: 'places.filter.open' },
    { status: STATUS.CLOSED, key: 'closed', titleKey: 'places.filter.closed' },
    { status: STATUS.UNKNOWN, ...UNKNOWN },
  ] as const;
  return sections.flatMap(({ status, ...section }) => {
    const data = groups.get(status);
    return data ? [{ ...section, data }] : [];
  });
}

interface Surroundings {
  /** Without one all places stand in one section, in the order given. */
  readonly currentPosition?: Coordinates | null;
  readonly currentCountry?: string;
}

function buildSections(
  places: readonly PlaceWithDistance[],
  { currentPosition, currentCountry }: Surroundings,
  now: number,
): PlaceSection[] {
  if (!currentPosition) return [{ key: 'all', data: places }];
  const sorted = nearestFirst(places);
  const local = sorted.filter(({ place }) => !isAbroad(place, currentCountry));
  const abroad = byCountry(sorted.filter(({ place }) => isAbroad(place, currentCountry)));
  if (local.length === 0) return abroad;

  if ((local[0]?.distance ?? Number.POSITIVE_INFINITY) <= FARTHEST_BAND) {
    const { near, unknown } = byDistance(local);
    return [...near, ...abroad, ...unknown];
  }
  const countries = new Set(local.map(({ place }) => getPlaceCountry(place)).filter(Boolean));
  return [...(countries.size > 1 ? byCountry(local) : byStatus(local, now)), ...abroad];
}

interface SectionsOptions extends Surroundings {
  readonly places: readonly Place[];
  readonly groupByDistance?: boolean;
}

export function usePlaceSections({
  places,
  currentPosition = null,
  groupByDistance = true,
  currentCountry,
}: SectionsOptions): { sections: readonly PlaceSection[]; placesWithDistance: readonly PlaceWithDistance[] } {
  const now = useMinute();
  const placesWithDistance = useMemo(
    () => measurePlaces(places, currentPosition, currentCountry),
    [places, currentPosition, currentCountry],
  );
  const sections = useMemo(() => {
    const from = groupByDistance ? currentPosition : null;
    return buildSections(placesWithDistance, { currentPosition: from, currentCountry }, now);
  }, [placesWithDistance, groupByDistance, currentPosition, currentCountry, now]);
  return { sections, placesWithDistance };
}

/** An address that the person has typed has no line of its own. */
const isNamed = ({ name, brand, addressList: [address] }: Place, query: string): boolean =>
  [name, address?.formatted || resolveAddress(address).short, brand?.long, brand?.short].some((text) =>
    text?.toLowerCase().includes(query),
  );

/** Places without hours count as open: nobody knows better. */
const isMaybeOpen = (place: Place, now: number): boolean =>
  getOpeningStatus(place, { checkDate: new Date(now) }).status !== STATUS.CLOSED;

export function usePlaceFilter({ places }: { readonly places: readonly Place[] }) {
  const now = useMinute();
  const [searchQuery, setSearchQuery] = useState('');
  const [openOnly, setOpenOnly] = useState(false);
  const openPlaces = useMemo(() => places.filter((place) => isMaybeOpen(place, now)), [places, now]);
  const filteredPlaces = useMemo(() => {
    const query = searchQuery.trim().toLowerCase();
    const from = openOnly ? openPlaces : places;
    return query ? from.filter((place) => isNamed(place, query)) : from;
  }, [places, openPlaces, openOnly, searchQuery]);
  return {
    filteredPlaces,
    filterOptions: { searchQuery, openOnly },
    setSearchQuery,
    setOpenOnly,
    openCount: openPlaces.length,
  };
}
