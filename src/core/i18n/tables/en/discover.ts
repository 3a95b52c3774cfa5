export const discover = {
  title: 'Discover',
  empty: 'Nothing here yet',
};
