export const card = {
  view: 'View card',
};
