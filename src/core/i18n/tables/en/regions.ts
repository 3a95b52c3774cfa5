export const regions = {
  add: 'Add country',
  preferred: 'Nearby',
  other: 'All others',
  description: 'Discover shows news from brands in these countries.',
  current: 'Where you are',
  maxRegions: 'You can choose up to {{count}} countries. Remove one to add another.',
  searchHint: 'Search countries',
};
