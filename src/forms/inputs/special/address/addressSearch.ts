import type { LocationService } from '@/location/locationService';

export type AddressSearch = Pick<
  LocationService,
  'autocomplete' | 'getPlaceDetails' | 'generateSessionToken' | 'preprocessSuggestions'
>;
