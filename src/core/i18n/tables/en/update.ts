export const update = {
  titleRequired: 'Update needed',
  required: {
    message: 'Please update Orvik to version {{minVersion}} or later to continue.',
    updateApp: 'Update',
  },
};
