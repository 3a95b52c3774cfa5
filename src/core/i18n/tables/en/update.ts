export const update = {
  titleRequired: 'Update needed',
  forceMessage: 'Please update Orvik to version {{version}} to continue.',
  updateNow: 'Update now',
  recommended: {
    title: 'A new version is here',
    message: 'Orvik {{version}} is ready for you.',
    benefit: 'Faster, safer and with the latest fixes',
  },
  required: {
    message: 'Please update Orvik to version {{minVersion}} or later to continue.',
    updateApp: 'Update',
    generic: 'Please update Orvik to use this card.',
  },
};
