export const places = {
  openingHours: {
    title: 'Opening hours',
  },
};
