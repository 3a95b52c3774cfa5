/** A town of three streets, for the gallery: "h" finds them all, "none" nothing, "fail" a failure. */
import type { AddressSearch } from '@/forms/inputs/special/address/addressSearch';

const STREETS = ['Harbour Lane', 'Hill Street', 'Hollow Court with a name that needs more than one line'];

export const PLAYED_ADDRESSES: AddressSearch = {
  async autocomplete(query) {
    if (query === 'fail') throw new Error('No network');
    return STREETS.filter((street) => street.toLowerCase().includes(query.toLowerCase())).map((street, index) => ({
      id: street,
      description: `${street}, Singapore`,
      provider: 'gallery',
      ...(index < 2 && { structuredFormatting: { mainText: street, secondaryText: 'Singapore' } }),
    }));
  },
  getPlaceDetails: async (street) => ({ street, house: '12', city: 'Singapore', country: 'SG', postCode: '098765' }),
  generateSessionToken: () => 'gallery',
  preprocessSuggestions: (suggestions) => [...suggestions],
};
