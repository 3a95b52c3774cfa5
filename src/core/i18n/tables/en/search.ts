export const search = {
  placeholder: 'Search',
  noResults: 'Nothing to choose from yet',
  close: 'Close search',
  byPhoto: 'Search by photo',
};
