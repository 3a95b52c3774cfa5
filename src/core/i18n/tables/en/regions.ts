export const regions = {
  add: 'Add region',
};
