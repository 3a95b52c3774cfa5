export const dialCode = {
  select: 'Country or region',
  searchHint: 'Search',
  noData: 'No countries to choose from',
};
