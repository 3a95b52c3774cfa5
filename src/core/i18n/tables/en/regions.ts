export const regions = {
  add: 'Add region',
  preferred: 'Nearby',
  other: 'All others',
};
