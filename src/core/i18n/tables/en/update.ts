export const update = {
  titleRequired: 'Update needed',
  required: {
    message: 'Please update Orvik to version {{minVersion}} or later to continue.',
    updateApp: 'Update',
    generic: 'Please update Orvik to use this card.',
  },
};
