export const preference = {
  bioAuth: 'Unlock with fingerprint or face',
};
