export const place = {
  '24hr': 'Open 24 hours',
  hours: 'Opening hours',
};
