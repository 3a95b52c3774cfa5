export const address = {
  floor: 'Floor',
};
