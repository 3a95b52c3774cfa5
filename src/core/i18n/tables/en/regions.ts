export const regions = {
  add: 'Add region',
  preferred: 'Nearby',
  other: 'All others',
  description: 'Discover shows what brands in these countries have to tell.',
  current: 'Where you are',
  maxRegions: "That's all {{count}} places taken. Remove one to add another.",
  searchHint: 'Search countries',
};
