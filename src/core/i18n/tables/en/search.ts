export const search = {
  placeholder: 'Search',
};
