export const legal = {
  terms: 'Terms and Conditions',
};
