export const regions = {
  add: 'Add country',
  preferred: 'Nearby',
  other: 'All others',
  description: 'Discover shows what brands in these countries have to tell.',
  current: 'Where you are',
  maxRegions: 'You can choose up to {{count}} countries. Remove one to add another.',
  searchHint: 'Search countries',
};
