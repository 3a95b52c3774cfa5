import { createContext, useContext } from 'react';
import { getPartyServices } from '@/core/services';
import type { LocationService } from '@/location/locationService';

export type AddressSearch = Pick<
  LocationService,
  'autocomplete' | 'getPlaceDetails' | 'generateSessionToken' | 'preprocessSuggestions'
>;

const AddressSearchContext = createContext<AddressSearch | null>(null);
/** For whoever searches in addresses of their own. */
export const AddressSearchProvider = AddressSearchContext.Provider;

/** Without a provider the signed-in mode's own. */
export const useAddressSearch = (): AddressSearch => {
  const provided = useContext(AddressSearchContext);
  return provided ?? getPartyServices().locationService;
};
