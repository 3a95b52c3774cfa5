export const fulfill = {
  instructions: 'Special instructions',
};
