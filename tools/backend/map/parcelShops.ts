/** Answers a brand's question for corner shops that keep parcels: the nearest first, with metres. */
import { calculateDistance } from '@/location/types';
import type { Records } from '../records';

const MOST = 10;
const WITHIN_METRES = 10_000;

interface Shop {
  id: string;
  name: string;
  brand: { short: string; logo: { url: string } };
  addressList: readonly object[];
  geo: { coordinates: readonly [lng: number, lat: number] };
}

export function findParcelShops(records: Records, query: URLSearchParams): string {
  const brands: unknown = JSON.parse(query.get('brands') ?? '[]');
  const here = { lat: Number(query.get('lat')), lng: Number(query.get('lng')) };
  const shops = records.all('place').map(({ row }) => row as unknown as Shop);
  const cstores = shops
    .filter(({ brand }) => Array.isArray(brands) && brands.includes(brand?.short))
    .map(({ id, name, brand, addressList, geo }) => {
      const [lng, lat] = geo.coordinates;
      const distance = Math.round(calculateDistance(here, { lat, lng }));
      return { id, name, brand: { short: brand.short, logo: brand.logo.url }, addressList, geo, distance };
    })
    .filter(({ distance }) => distance < WITHIN_METRES)
    .sort((one, other) => one.distance - other.distance);
  return JSON.stringify({ cstores: cstores.slice(0, MOST) });
}
