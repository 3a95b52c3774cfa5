export const auth = {
  updateMobile: 'Change phone number',
};
