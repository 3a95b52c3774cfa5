export const scan = {
  description: 'Point the camera at a code',
  failed: 'This code could not be opened. Please try again.',
  notForPaying: "You can't pay with this code.",
};
