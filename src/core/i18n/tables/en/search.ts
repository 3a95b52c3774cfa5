export const search = {
  placeholder: 'Search',
  byPicture: 'Search with a picture',
};
